// Who comes this year. The formation is drawn once, so the preview shows what is then fought.
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kHarderEachStep = 0.1f;  // of the difficulty that is chosen for a nightmare

// None outside the tower.
Rec<Migong> TowerLevel() {
  if (!IsTower()) return {};
  const Rec<Migong> level = ThisLevel();
  if (level && !Trim(level->TroopLib).empty()) return level;
  LogError("[UnitManager] 幻境缺少 Migong 或 TroopLib 配置：{}", Battle().Run().migongId);
  return {};
}

bool IsEnemy(const UnitManager::HuanJinEnemy& enemy) {
  // The two kinds read troopData differently. A boss has a text like "2001+1.5" there, and the
  // difficulty inside it must be positive while the field is not looked at; other enemies need a
  // troop text and a positive field.
  if (!enemy.isBoss) return enemy.difficulty > 0 && !Trim(enemy.troopData).empty();
  const std::optional<BossEntry> boss = ParseBossEntry(enemy.troopData);
  return boss && boss->difficulty > 0;
}

}  // namespace

bool UnitManager::EnsureBattleConfigLoaded() {
  const Rec<Migong> level = ThisLevel();
  if (!level) {
    LogError("[UnitManager] 找不到迷宫配置：{}", Battle().Run().migongId);
    return false;
  }
  const GameManager& cards = Game();
  if (PlayMode() == WanFaType::PvpZhanGuo) {
    if (!cards.HasPvpDefenderFormation) LogError("[UnitManager] PVP 防守方阵容尚未还原，不能开始战斗。");
    return cards.HasPvpDefenderFormation;
  }
  if (IsTower()) return cards.IsHuanJinEnemyBattleActive && IsEnemy(currentHuanJinEnemy);
  // Built once and then kept, so the troops of later years are already settled in the first. An
  // empty library is tried again at the next call.
  if (TroopLib.troops.empty()) {
    const int years = std::ssize(ThisRun().LevelSequences);
    TroopLib = PlayMode() == WanFaType::WuJing
                   ? CurWuJinMonsStr(*level)
                   : CurMonsStr(TempDataSave::GetCardBattleRoundConfig(level)->TroopLib, years);
  }
  return true;
}

float UnitManager::GetCurrentEnemyDifficulty() const {
  return EnemyDifficulty(TroopLib, YearIndex(), ThisLevel()->Difficult, ThisRun().GetZhuXianNanDu());
}

float UnitManager::StrengthAt(float difficulty) const {
  const int chosen = ThisRun().huanjinNandu + ThisRun().wujinNandu;
  // With a difficulty of 2 and three chosen steps the result is 2 * 1.3 = 2.6. A 0 is replaced by
  // the year's difficulty first, so the steps count there too.
  return (difficulty != 0 ? difficulty : GetCurrentEnemyDifficulty()) * (1 + kHarderEachStep * chosen);
}

bool UnitManager::PrepareEnemyFormationForCurrentRound() {
  // The order matters: PrepareYear reads the level and the library that EnsureBattleConfigLoaded
  // has checked or built. An empty formation counts as failure here, although PrepareYear keeps it
  // as prepared.
  return PlayMode() != WanFaType::PvpZhanGuo && EnsureBattleConfigLoaded() && PrepareYear() &&
         !preparedEnemyFormation.empty();
}

// False for a year that the level does not have, or has no troops for.
bool UnitManager::PrepareYear() {
  const int year = YearIndex();
  // A prepared year is kept as it is, since building it again would shuffle the cells anew. After
  // a reset no year compares equal, so a failed attempt is made again.
  if (preparedYear_ == year) return true;
  preparedYear_.reset();
  preparedEnemyFormation.clear();

  const std::vector<int>& kinds = ThisRun().LevelSequences;
  const Rec<Migong> level = ThisLevel();
  const bool isTower = IsTower();
  if (!isTower && (year < 0 || year >= std::ssize(kinds))) return false;
  preparedIsBoss_ = isTower ? currentHuanJinEnemy.isBoss : kinds[year] == kBossYear;
  if (isTower) {
    preparedEnemyFormation = BuildTowerFormation();
  } else if (preparedIsBoss_) {
    preparedEnemyFormation = BuildBossFormation(level->BossLib, level->BossMonster, level->BossSkill);
  } else if (year < std::ssize(TroopLib.troops)) {
    // The 0 leaves the difficulty open until the unit is spawned or a replacement rule fills it
    // in.
    preparedEnemyFormation = BuildEnemyFormation(TroopLib.troops[year], 0);
  } else {
    LogError("[UnitManager] TroopLib 不包含 {}.", year + 1);
    return false;
  }
  // Must be set before ApplyPromises, which does nothing while the prepared year is not the
  // current one.
  preparedYear_ = year;
  ApplyPromises();
  return true;
}

EnemyFormation UnitManager::BuildTowerFormation() const {
  const HuanJinEnemy& enemy = currentHuanJinEnemy;
  const Rec<Migong> level = ThisLevel();
  // A tower boss comes from the floor's enemy, but his escort and skills come from the level.
  return enemy.isBoss ? BuildBossFormation(enemy.troopData, level->BossMonster, level->BossSkill)
                      : BuildEnemyFormation(enemy.troopData, enemy.difficulty);
}

// They wait until this year's formation is prepared.
void UnitManager::ApplyPromises() {
  if (preparedYear_ != YearIndex()) return;
  const float difficulty = GetCurrentEnemyDifficulty();
  // Both lists are emptied as they are read, so each promise works once. preparedIsBoss_ stays
  // false when a boss joins, so a second boss rule in such a year adds another boss rather than
  // replacing the first.
  for (const auto& rule : std::exchange(nextEnemyFormationReplacements_, {})) {
    ApplyReplacement(preparedEnemyFormation, rule, difficulty);
  }
  for (const NextEnemyBossRule& rule : std::exchange(nextEnemyBossRules_, {})) {
    preparedIsBoss_ ? ReplaceBoss(preparedEnemyFormation, rule)
                    : AddBoss(preparedEnemyFormation, rule, difficulty, ThisLevel()->BossSkill);
  }
}

bool UnitManager::AddNextEnemyFormationReplacement(std::vector<int> unitIdIncrements, float strengthMultiplier) {
  // An empty list is refused because ApplyReplacement draws an index from it.
  if (unitIdIncrements.empty() || strengthMultiplier <= 0) return false;
  nextEnemyFormationReplacements_.push_back({std::move(unitIdIncrements), strengthMultiplier});
  ApplyPromises();
  return true;
}

bool UnitManager::AddNextEnemyBossRule(int bossId, float strengthMultiplier) {
  // The creature is looked up here, as ReplaceBoss and AddBoss take the id without a check.
  if (strengthMultiplier <= 0 || !Tables().GetBaseCreatureDataByID(bossId)) return false;
  nextEnemyBossRules_.push_back({bossId, strengthMultiplier});
  ApplyPromises();
  return true;
}

void UnitManager::RefreshEnemyPreview() {
  const bool isShown = !IsTower() && PrepareEnemyFormationForCurrentRound();
  View().PreviewEnemies(isShown ? preparedEnemyFormation : EnemyFormation());
}

std::optional<float> UnitManager::TryGetHuanJinEnemyDifficulty(int layer) const {
  const Rec<Migong> level = TowerLevel();
  const auto config = level ? TowerEnemyConfigOf(*level, layer) : std::nullopt;
  return config ? std::optional(config->difficulty) : std::nullopt;
}

std::optional<UnitManager::HuanJinEnemy> UnitManager::TryCreateHuanJinEnemyTroopData(int layer) const {
  const Rec<Migong> level = TowerLevel();
  const auto config = level ? TowerEnemyConfigOf(*level, layer) : std::nullopt;
  const auto troops = config ? DrawTowerTroops(*level, layer, config->monsterLevel) : std::nullopt;
  if (!troops) return std::nullopt;
  // Nothing is stored, and each call draws new troops; an enemy becomes current through
  // SetHuanJinEnemyBattleData.
  return HuanJinEnemy{*troops, config->difficulty};
}

bool UnitManager::SetHuanJinEnemyBattleData(std::string troopData, float difficulty, bool isElite, bool isBoss) {
  HuanJinEnemy enemy{std::move(troopData), difficulty, isElite && !isBoss, isBoss};
  if (!IsEnemy(enemy)) return false;
  currentHuanJinEnemy = std::move(enemy);
  // Without this, a new floor under the same year index would meet the former formation, as
  // PrepareYear keeps a year it has prepared.
  preparedEnemyFormation.clear();
  preparedYear_.reset();
  return true;
}

}  // namespace ember
