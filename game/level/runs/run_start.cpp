// Every load of the level's scene starts the run from nothing: one row a mode says with what.
#include <algorithm>
#include <climits>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/card_type.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

constexpr int kFirstRunSkill = 101, kLastRunSkill = 200;

std::string FormationOfPlayer(int formationId) {
  const Rec<PlayerFormationData>* record = Player().GetFormationDatasDict().Find(formationId);
  return record && *record ? (*record)->formation : "";
}

void StartPlainly(TempDataSave& run, const Migong& level) {
  run.CalStartShopData(level);
  run.CalStartTeamData(kMainFormation);
  run.migongStone = level.StartCoin;
}

void StartWithFloors(TempDataSave& run, const Migong& level) {
  StartPlainly(run, level);
  Preferences::SetInt(PreferenceKey::kRevivalsUsed, 0);
  run.huanJinSequenceList = Split(level.LevelSequence, '|');
  run.WuJinSaveInitData();
  run.CurStratagemPoolId = TempDataSave::LoadPlayerStratagemPoolId();
}

void StartCampaign(TempDataSave& run, const Migong& level) {
  StartWithFloors(run, level);
  run.curHuanJinMonsList = {level.BossLib, level.BossSkill, level.BossMonster, std::to_string(level.BossMonsterNum)};
}

void StartGuardWar(TempDataSave& run, const Migong& level) {
  StartWithFloors(run, level);
  run.LevelSequences = CalWuJinLevelSeq(level.DiffcultId);
  LogMessage("{} # {}", level.DiffcultId, JoinInts(run.LevelSequences, '|'));
}

bool ResumeTower(TempDataSave& run) {
  if (Preferences::GetInt(PreferenceKey::SavedLevel(run.wanfa)) == 0) return false;
  try {
    run.GetLocalData();
    run.CalLoadFormation(run.heroCurFormations);
  } catch (const Failure& failure) {
    LogError("存档无法读取: {}", failure.what());
    ShowTips("存档无法读取");
    run.InitCleanData();
    return false;
  }
  run.huanJinMonSList.clear();
  run.huanJinSequenceList.clear();
  return true;
}

void StartTower(TempDataSave& run, const Migong& level) {
  if (ResumeTower(run)) return;
  run.CalStartTeamData(kMainFormation);
  run.migongStone = level.StartCoin;
  Preferences::SetInt(PreferenceKey::kRevivalsUsed, 0);
  run.towerSeed = RandomInt(0, INT_MAX);
  run.WuJinSaveInitData();
}

void StartEndlessField(TempDataSave& run, const Migong& level) {
  StartPlainly(run, level);
  run.endLessList = CalWuJinStr(level, run.wujinNandu);
}

void StartArenaAttack(TempDataSave& run, const Migong&) {
  run.CalStartTeamData(kArenaFormation);
  run.CalPvpEnemyFormation(run.pvpHeroDataList);
}

// All other modes start plainly.
constexpr struct ModeStart {
  int mode;
  void (*start)(TempDataSave& run, const Migong& level);
} kStarts[] = {
    {WanFaType::Normal, StartCampaign},        {WanFaType::HuanJin, StartTower},
    {WanFaType::WuJing, StartGuardWar},        {WanFaType::JiXieWuJing, StartEndlessField},
    {WanFaType::PvpZhanGuo, StartArenaAttack},
};

}  // namespace

void TempDataSave::WanfaSetData(Rec<Migong> level) {
  InitCleanData();
  LevelSequences = ParseYears(GetCardBattleRoundConfig(level)->LevelSequence);
  const ModeStart* own = std::ranges::find(kStarts, wanfa, &ModeStart::mode);
  (own == std::end(kStarts) ? StartPlainly : own->start)(*this, *level);
  Keep();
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
  for (int id = kFirstRunSkill; id <= kLastRunSkill; ++id) {
    if (Tables().GetSkillsLvid(id, 1)) allMigongSkillList.push_back(id);
  }
}

void TempDataSave::CalStartTeamData(int formationId) {
  try {
    heroCurFormations = CalInitFormation(FormationOfPlayer(formationId));
  } catch (const Failure& failure) {
    LogMessage("formation {}: {}", formationId, failure.what());
    throw RunRefused{Tables().GetLanguageByKey("NoFormation_error")};
  }
  heroStarSkills = GetLvLimitUseSkill(tempHeroDataList, playerEquipSkillDict);
  Preferences::SetInt(PreferenceKey::kBonusTroopsGiven, 0);
}

void TempDataSave::GoToPvpBattle(const FightInfo& opponent, int score) {
  pvpHeroDataList = opponent.heroList;
  pvpEnemyTroopList = opponent.troopsList;
  pvpFenShu = score;
  DefendPvpFormation = opponent.Formation3;
  AttackerPvpFormation = FormationOfPlayer(kArenaSnapshot);
  for (const Rec<PlayerHeroData>& hero : pvpHeroDataList) LogMessage("arena opponent: hero {}", hero->heroId);
}

}  // namespace ember
