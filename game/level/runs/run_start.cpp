// Every load of the level's scene starts the run from nothing, by the operation that the rules of its mode name.
#include <climits>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/card_type.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

constexpr int kLastRunPool = 3;  // the fourth holds masks

// A missing record and a null one both give an empty text, so the caller has to deal with a player
// who has no such formation.
std::string FormationOfPlayer(int formationId) {
  const Rec<PlayerFormationData>* record = Player().GetFormationDatasDict().Find(formationId);
  return record && *record ? (*record)->formation : "";
}

}  // namespace

// Cleaning comes first because the starts set only the fields they need. The years are read before
// the start runs, so that a mode can replace them, as StartGuardWar does. Keep comes last, so that
// GoBackToKept returns to a finished start.
void TempDataSave::WanfaSetData(Rec<Migong> level) {
  InitCleanData();
  LevelSequences = ParseYears(GetCardBattleRoundConfig(level)->LevelSequence);
  const ModeRules& rules = RulesOfMode(wanfa);
  isBossTrial = rules.clock == LevelClock::Kind::BossTrial;
  (this->*rules.start)(*level);
  Keep();
}

void TempDataSave::StartPlainly(const Migong& level) {
  CalStartShopData(level);
  CalStartTeamData(kMainFormation);
  migongStone = level.StartCoin;
}

void TempDataSave::StartWithFloors(const Migong& level) {
  StartPlainly(level);
  Preferences::SetInt(PreferenceKey::kRevivalsUsed, 0);
  huanJinSequenceList = Split(level.LevelSequence, '|');
  // Saved last, so that the save already holds the skills on offer, the team, the gold and the
  // floors.
  WuJinSaveInitData();
}

void TempDataSave::StartCampaign(const Migong& level) {
  StartWithFloors(level);
  // This can follow the save because no row of kSavedValues holds the list.
  curHuanJinMonsList = {level.BossLib, level.BossSkill, level.BossMonster, std::to_string(level.BossMonsterNum)};
}

void TempDataSave::StartGuardWar(const Migong& level) {
  StartWithFloors(level);
  // Replaces the years that WanfaSetData took from the level's table row with newly drawn ones.
  LevelSequences = CalWuJinLevelSeq(level.DiffcultId);
  LogMessage("{} # {}", level.DiffcultId, JoinInts(LevelSequences, '|'));
}

// A resumed run returns at once, which leaves its gold, its seed and the count of used revivals
// alone. A fresh run draws its seed before the save, so that a later resume makes the same floors.
void TempDataSave::StartTower(const Migong& level) {
  if (ResumeTower()) return;
  CalStartTeamData(kMainFormation);
  migongStone = level.StartCoin;
  Preferences::SetInt(PreferenceKey::kRevivalsUsed, 0);
  towerSeed = RandomInt(0, INT_MAX);
  WuJinSaveInitData();
}

bool TempDataSave::ResumeTower() {
  if (Preferences::GetInt(PreferenceKey::SavedLevel(wanfa)) == 0) return false;
  try {
    GetLocalData();
    // The save holds the formation as text but not the hero records, so they are taken again from
    // the player.
    CalLoadFormation(heroCurFormations);
  } catch (const Failure& failure) {
    LogError("存档无法读取: {}", failure.what());
    ShowTips("存档无法读取");
    // GetLocalData may have filled some fields before it failed, and StartTower goes on with a
    // fresh run in this same object.
    InitCleanData();
    return false;
  }
  // With both lists empty, GetCurHuanJinInfo gives an empty text and CheckNextIsBoss gives false
  // on each floor.
  huanJinMonSList.clear();
  huanJinSequenceList.clear();
  return true;
}

void TempDataSave::StartEndlessField(const Migong& level) {
  StartPlainly(level);
  endLessList = CalWuJinStr(level, wujinNandu);
}

// Needs the heroes that GoToPvpBattle stored. They lie outside the parts that InitCleanData
// resets, so they are still there.
void TempDataSave::StartArenaAttack(const Migong&) {
  CalStartTeamData(kArenaFormation);
  CalPvpEnemyFormation(pvpHeroDataList);
}

void TempDataSave::InitCleanData() {
  static_cast<RunGains&>(*this) = {};
  static_cast<RunProgress&>(*this) = {};
}

void TempDataSave::CalStartShopData(const Migong& level) {
  firstSkillList = ParseInts(level.FirstSklillLib, ':');
  ResetAllMigongSkillList();
}

void TempDataSave::ResetAllMigongSkillList() {
  allMigongSkillList.clear();
  for (const auto& [id, levels] : Tables().GetSkillIDList()) {
    // The first row of a skill decides for all its levels. Pools 1 to 3 are taken; 0 and 4 are
    // left out.
    if (const int pool = levels.front()->PoolKind; pool > 0 && pool <= kLastRunPool) allMigongSkillList.push_back(id);
  }
}

// CalInitFormation must run first, since it takes the heroes whose skills are listed below. The
// log gets the cause of a failure, while the player gets the text from the language table.
void TempDataSave::CalStartTeamData(int formationId) {
  try {
    heroCurFormations = CalInitFormation(FormationOfPlayer(formationId));
  } catch (const Failure& failure) {
    LogMessage("formation {}: {}", formationId, failure.what());
    throw RunRefused{Tables().GetLanguageByKey("NoFormation_error")};
  }
  HeroOwnSkillDic = ParseSkillRows(GetLvLimitUseSkill(tempHeroDataList, playerEquipSkillDict));
  Preferences::SetInt(PreferenceKey::kBonusTroopsGiven, 0);
}

void TempDataSave::GoToPvpBattle(const FightInfo& opponent, int score) {
  pvpHeroDataList = opponent.heroList;
  pvpEnemyTroopList = opponent.troopsList;
  pvpFenShu = score;
  DefendPvpFormation = opponent.Formation3;
  // The player's side comes from the snapshot record, while StartArenaAttack builds the team from
  // kArenaFormation.
  AttackerPvpFormation = FormationOfPlayer(kArenaSnapshot);
  for (const Rec<PlayerHeroData>& hero : pvpHeroDataList) LogMessage("arena opponent: hero {}", hero->heroId);
}

}  // namespace ember
