// What passive skills on the board give to the whole side in a fight.
#include <algorithm>
#include <tuple>

#include "game/combat/battle_scene.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/unit_rows.h"
#include "game/data/wan_fa_type.h"
#include "game/level/cards/board.h"
#include "game/level/cards/card_effects.h"
#include "game/level/level_parts.h"
#include "game/level/units/troop_rules.h"

namespace ember {
namespace {

// Skills are recognised by their Icon, so these texts must match the skill table exactly.
constexpr std::string_view KnowledgeSkillIcon = "Xueshi";
constexpr int kKnowledgePerLevel = 2;

constexpr std::string_view MeleeHpSkillIcon = "JinZhanShengMing";
constexpr std::string_view RangedDamageSkillIcon = "YuanChengShangHai";
constexpr std::string_view RangedProtectionSkillIcon = "YuanChengFangHu";
constexpr std::string_view MeleeProtectionSkillIcon = "JinZhanFanghu";
constexpr std::string_view MagicProtectionSkillIcon = "MoFaFanghu";
constexpr std::string_view TroopMoveSkillIcon = "BuDuiYiSu";
constexpr std::string_view TroopRangeSkillIcon = "BuDuiSheCheng";
constexpr std::string_view TroopMagicStrikeSkillIcon = "BuDuiMoJi";

struct CampLeader {
  std::string_view icon;
  CampTeam camp;
};
// A camp may have more than one row, as Wangling does, and either leader counts.
constexpr CampLeader kCampLeaders[] = {
    {"RenZuLingXiu", CampTeam::Renzu},       {"SenLinLingXiu", CampTeam::Senlin},
    {"ShouZuLingXiu", CampTeam::Shouzu},     {"BingXueLingXiu", CampTeam::Bingxue},
    {"DiYuLingXiu", CampTeam::Diyu},         {"WangLingLingXiu", CampTeam::Wangling},
    {"heizhitongshuai", CampTeam::Wangling}, {"JiXieLingXiu", CampTeam::JiXie},
};
constexpr std::string_view kLeaderOfAll = "datongshuai";

bool IsLeaderSkillForCamp(std::string_view icon, CampTeam camp) {
  return std::ranges::any_of(kCampLeaders, [&](const CampLeader& leader) {
    // kLeaderOfAll serves the camps listed above; a camp without a row has no leader at all.
    return leader.camp == camp && (icon == leader.icon || icon == kLeaderOfAll);
  });
}

// Its `SkillFactor` names the troop.
bool IsTroopAttributeSkill(const Skills& skill) { return skill.ID > 700 && skill.ID < 800 && skill.SkillFactor > 0; }

// `best` may be none.
void KeepBetter(Rec<Skills>& best, const Rec<Skills>& other) {
  // The level decides before the base: level 3 with base 5 beats level 2 with base 9. On a tie the
  // one already held stays.
  if (!best || std::tie(other->Level, other->SkillBase) > std::tie(best->Level, best->SkillBase)) best = other;
}

int SumOf(const SkillBook& skills, auto counts) {
  int sum = 0;
  // A negative base adds nothing instead of lowering the sum.
  for (const auto& [id, skill] : skills) sum += counts(*skill) ? std::max(skill->SkillBase, 0) : 0;
  return sum;
}

Rec<Skills> GetUnitKnowledgeSkill(const StatusC& unit) {
  Rec<Skills> best;
  if (!unit.skillWindow) return best;
  for (const auto& [id, skill] : unit.skillWindow->beidongSkillDict) {
    if (skill->Icon == KnowledgeSkillIcon) KeepBetter(best, skill);
  }
  return best;
}

// Either may be none.
void ApplyKnowledgeBonus(Ref<StatusC> hero, const Rec<Skills>& skill) {
  if (!hero) return;
  // A base of 10 on a hero of level 5 gives 10 + 2 * 5 = 20. Without a skill it is 0, which takes
  // back an earlier bonus.
  const int bonus = skill ? std::max(0, skill->SkillBase + kKnowledgePerLevel * std::max(hero->myLevel, 1)) : 0;
  if (bonus == hero->LongTimeXueshiApAdd) return;
  // The sum may hold other gains, so only the difference goes in: from 20 to 26 it grows by 6, and
  // the new bonus is remembered for the next change.
  hero->LongTimeBeidongApAdd += bonus - std::exchange(hero->LongTimeXueshiApAdd, bonus);
  hero->CalculateStatus();
}

}  // namespace

// The GetBattle methods below read only this cache, so it has to be built again after skills or
// units change, before they are asked.
void SkillEffectManager::RefreshBattleUnitAttributeSkillCache() {
  battlePassives_.clear();
  for (const Ref<MyGrid>& cell : FilledCells()) {
    if (Board().IsEnemyGrid(cell)) continue;
    for (const Ref<StatusC>& unit : cell->Units) {
      if (!unit || unit->myTeam != BattleTeam::BlueTeam || unit->isBuild || !unit->skillWindow) continue;
      for (const auto& [id, skill] : unit->skillWindow->beidongSkillDict) CacheBattleUnitAttributeSkill(skill);
    }
  }
}

void SkillEffectManager::CacheBattleUnitAttributeSkill(const Rec<Skills>& skill) {
  // One entry for each skill id, so the same skill on several units counts once, at its best.
  KeepBetter(battlePassives_[skill->ID], skill);
}

int SkillEffectManager::GetBattleTroopAttributeAdd(int troopId) const {
  // Different skills for the same troop add up, and the troop's branch does not matter.
  return SumOf(battlePassives_, [&](const Skills& skill) {
    return IsTroopAttributeSkill(skill) && TroopIdWithoutBranch(skill.SkillFactor) == TroopIdWithoutBranch(troopId);
  });
}

int SkillEffectManager::GetBattleCampLeaderAdd(CampTeam camp) const {
  return SumOf(battlePassives_, [&](const Skills& skill) {
    // Skills for a single troop are left out, as they belong to GetBattleTroopAttributeAdd.
    return !IsTroopAttributeSkill(skill) && IsLeaderSkillForCamp(skill.Icon, camp);
  });
}

int SkillEffectManager::GetBattleTeamAttributeSkillAdd(std::string_view icon) const {
  int best = 0;
  for (const auto& [id, skill] : battlePassives_) {
    // The strongest counts alone: 5 and 8 give 8, not 13.
    if (skill->Icon == icon && !IsTroopAttributeSkill(*skill)) best = std::max(best, skill->SkillBase);
  }
  return best;
}

int SkillEffectManager::GetBattleMeleeHpAdd(float range) const {
  // A range of exactly kRangedAbove still counts as melee.
  return range > kRangedAbove ? 0 : GetBattleTeamAttributeSkillAdd(MeleeHpSkillIcon);
}
int SkillEffectManager::GetBattleRangedDamageAdd(float range) const {
  return range > kRangedAbove ? GetBattleTeamAttributeSkillAdd(RangedDamageSkillIcon) : 0;
}
int SkillEffectManager::GetBattleTroopRangeAdd(float range) const {
  return range > kRangedAbove ? GetBattleTeamAttributeSkillAdd(TroopRangeSkillIcon) : 0;
}
int SkillEffectManager::GetBattleRangedProtectionAdd() const {
  return GetBattleTeamAttributeSkillAdd(RangedProtectionSkillIcon);
}
int SkillEffectManager::GetBattleMeleeProtectionAdd() const {
  return GetBattleTeamAttributeSkillAdd(MeleeProtectionSkillIcon);
}
int SkillEffectManager::GetBattleMagicProtectionAdd() const {
  return GetBattleTeamAttributeSkillAdd(MagicProtectionSkillIcon);
}
int SkillEffectManager::GetBattleTroopMoveAdd() const { return GetBattleTeamAttributeSkillAdd(TroopMoveSkillIcon); }
int SkillEffectManager::GetBattleTroopMagicStrikeAdd() const {
  return GetBattleTeamAttributeSkillAdd(TroopMagicStrikeSkillIcon);
}

// Outside the arena the enemy is of neither side.
void SkillEffectManager::RegisterKnowledgeSkillUnit(StatusC& unit) {
  const bool isArena = PlayMode() == WanFaType::PvpZhanGuo;
  const bool isOpponent = unit.myTeam == BattleTeam::RedTeam || (isArena && unit.isPvpDefend);
  const Ref<StatusC> defender = defenders_.mainHero;
  attackers_.Register(unit, !isOpponent, Battle().playerStatus == Ref(unit));
  // A hero who defends displaces a main hero who does not; otherwise the first one registered
  // stays.
  defenders_.Register(unit, isOpponent && isArena, defender && !defender->isPvpDefend && unit.isPvpDefend);
}

void SkillEffectManager::KnowledgeSide::Register(StatusC& unit, bool belongs, bool displacesHero) {
  const Rec<Skills> skill = belongs ? GetUnitKnowledgeSkill(unit) : nullptr;
  // Erased in any case, so that a unit that has lost the skill or left the side no longer lends
  // it.
  bool hasChanged = sources.erase(unit) || skill;
  if (skill) sources[unit] = skill;

  const bool isMainHero = mainHero == Ref(unit);
  // The main hero goes when it no longer belongs; another hero takes the place when it is free or
  // may be displaced.
  if (isMainHero ? !belongs : belongs && unit.isHero && (!mainHero || displacesHero)) {
    // The one who leaves the place loses the bonus here, since the call at the end reaches only
    // the new one.
    ApplyKnowledgeBonus(std::exchange(mainHero, belongs ? Ref(unit) : Ref<StatusC>()), nullptr);
    hasChanged = true;
  }
  if (!hasChanged) return;

  Rec<Skills> best;
  for (const auto& [source, held] : sources) {
    if (source) KeepBetter(best, held);
  }
  // The best skill of anyone on the side helps the main hero alone, reckoned with that hero's
  // level.
  ApplyKnowledgeBonus(mainHero, best);
}

}  // namespace ember
