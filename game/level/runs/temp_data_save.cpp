/*
 * Answers questions about the run's current and next floor and its troops' evolutions, and picks
 * the level row that supplies years and enemies.
 */
#include "game/level/runs/temp_data_save.h"

#include "engine/object/types.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

const RegisterComponent<TempDataSave> kRegistered("TempDataSave");

constexpr std::string_view kBossFloor = "51";

}  // namespace

Rec<Migong> TempDataSave::GetCardBattleRoundConfig(Rec<Migong> level) {
  if (!level || !IsDungeonMode(level->LevelType)) return level;
  // Both lists must be filled. If either is empty, the whole row of the first campaign level is
  // used, not just the list that is lacking.
  const bool hasItsOwn = !IsEmptyList(level->LevelSequence) && !IsEmptyList(level->TroopLib);
  return hasItsOwn ? level : Tables().GetMigongDataById(kFirstCampaignLevel);
}

std::string TempDataSave::GetCurHuanJinInfo() const {
  const bool isListed = migongFloor >= 0 && migongFloor < std::ssize(huanJinSequenceList);
  return isListed ? huanJinSequenceList[migongFloor] : "";
}

bool TempDataSave::CheckIsBossLevel() const { return GetCurHuanJinInfo() == kBossFloor; }

bool TempDataSave::CheckNextIsBoss() const {
  const int next = migongFloor + 1;
  if (next >= std::ssize(huanJinSequenceList)) return false;
  // The last floor counts as a boss whatever it holds: of ten floors, floor 8 gives true.
  return next + 1 == std::ssize(huanJinSequenceList) || huanJinSequenceList.at(next) == kBossFloor;
}

int TempDataSave::GetJinHuaNum(int baseTroopId) const {
  const int* evolutions = jinhuaDict.Find(baseTroopId);
  return evolutions ? *evolutions : 0;
}

}  // namespace ember
