// Each type of mission keeps "id+progress+state|..." in a one-event record. Progress never falls, and a state never
// goes back by itself.
#include <map>
#include <optional>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/mission_kinds.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// The defaults describe a mission that has no stored entry yet.
struct Progress {
  int id = 0;
  int done = 0;
  int state = kMissionOpen;

  // TryParseProgress reads this form back, so the order of the fields must stay the same in both.
  std::string Text() const { return JoinInts({id, done, state}, '+'); }
};

// "12+7+0" becomes mission 12 with progress 7, still open. Fields after the third are ignored; a
// missing or unreadable one makes the whole entry invalid.
std::optional<Progress> TryParseProgress(std::string_view entry) {
  const auto fields = Split(entry, '+');
  if (fields.size() < 3) return {};
  const auto id = TryParseInt(fields[0]), done = TryParseInt(fields[1]), state = TryParseInt(fields[2]);
  if (!id || !done || !state) return {};
  return Progress{*id, *done, *state};
}

// Without what is damaged, and without missions that the table no longer has.
std::vector<Progress> EntriesOf(const PlayerOneEventData& record) {
  std::vector<Progress> entries;
  for (const std::string& text : Split(record.EventStr, '|')) {
    const auto entry = TryParseProgress(text);
    // The "0" of an empty record has a single field and drops out here too. Callers rely on the
    // table check: ChangTaskOneEvent uses the row of each entry without testing it.
    if (entry && Tables().FindMissionData(entry->id)) entries.push_back(*entry);
  }
  return entries;
}

// Made and sent on first use.
Rec<PlayerOneEventData> RecordOf(PlayerDataController& player, int type) {
  const int id = type == kChapterMissions ? OneEventEnums::CommonTask
                 : type == kAchievements  ? OneEventEnums::AchievementTask
                                          : OneEventEnums::DeliayTask;
  // For chapter missions Extend is the current group, so a new record starts in group 1.
  if (!player.GetFindOneEventData(id)) player.CreateOneEvent(id, 1, "0");
  return player.GetFindOneEventData(id);
}

// An empty text would never be sent.
std::string RecordText(const std::vector<std::string>& entries) { return entries.empty() ? "0" : Join(entries, "|"); }

// After the last group of chapter missions, that one stays.
int CurrentGroup(PlayerDataController& player, int type) {
  if (type != kChapterMissions) return 1;
  const Rec<PlayerOneEventData> record = RecordOf(player, type);
  // The groups count from 1. A record without a valid one is put right and sent, even when the
  // caller only queries.
  if (record->Extend <= 0) {
    record->Extend = 1;
    player.SingerUpDatePlayerOneEventServerDict({record});
  }
  const auto& groups = Tables().MissionTypeDict(type);
  // The size serves as the number of the last group, which holds as long as the table numbers its
  // groups from 1 without gaps. With 5 groups, an Extend of 6 gives 5, while the record keeps its
  // 6.
  return groups.contains(record->Extend) ? record->Extend : static_cast<int>(groups.size());
}

}  // namespace

// One map serves all three types, so mission ids must be unique across them; of two equal ids the
// later type would win. Reading can create a missing record, and thereby send.
OrderedMap<int, std::string> PlayerDataController::missionsOneEvetStrDict() {
  OrderedMap<int, std::string> stored;
  for (const int type : {kDailyMissions, kChapterMissions, kAchievements}) {
    for (const Progress& entry : EntriesOf(*RecordOf(*this, type))) stored[entry.id] = entry.Text();
  }
  return stored;
}

// A complete or claimed mission keeps its state whatever the value, so a claimed reward cannot
// become claimable again. Otherwise the target decides: with a UseNum of 5, a value of 4 is open
// and 5 is complete.
int PlayerDataController::GetWanChengNum(int state, int value, const Mission& mission) {
  if (state == kMissionComplete || state == kMissionClaimed) return state;
  return value >= mission.UseNum ? kMissionComplete : kMissionOpen;
}

MissionEntries PlayerDataController::GetWanChengStrs(int state, int value, const Mission& mission, int storedProgress) {
  // The higher number wins, so a measure that drops, say from 7 to 5, still leaves 7. The state is
  // then judged by this number, not by the fresh value.
  const int done = std::max(value, storedProgress);
  const Progress now{mission.MissionID, done, GetWanChengNum(state, done, mission)};
  return {.display = JoinInts({now.id, now.done, mission.UseNum, now.state}, '+'), .stored = now.Text()};
}

MissionEntries PlayerDataController::RefureCommonTaskTypeOneEvet(const Mission& mission,
                                                                 const OrderedMap<int, std::string>& stored,
                                                                 int increment) {
  Progress before = TryParseProgress(ValueOrEmpty(stored, mission.MissionID)).value_or(Progress{});
  // For a counted mission MissionCompete gives 0, so this sum is what GetWanChengStrs keeps: 4
  // stored and 3 reported make 7. For a measured one the increment is ignored and the stored
  // progress is just the lower bound.
  if (IsCountedMission(mission.SubType)) before.done = ClampedSum(before.done, increment);
  const int value = MissionCompete(mission.SubType, TakesUseId(mission.SubType) ? ParseInt(mission.UseId) : 0);
  return GetWanChengStrs(before.state, value, mission, before.done);
}

std::vector<std::string> PlayerDataController::MissionListStr(int type, int subType, int increment, bool queryOnly) {
  // Taken before the record is rewritten below, since the new entries build on the old ones.
  const auto before = missionsOneEvetStrDict();
  std::vector<std::string> stored;
  std::map<int, std::vector<std::string>> byState;
  // The new text is built from the rows of the current group alone. Missions new to it enter with
  // their first progress, and entries of an earlier group leave the record.
  for (const auto& [id, mission] : Tables().GetFindNowTaskDataDict(type, CurrentGroup(*this, type))) {
    const auto entries = RefureCommonTaskTypeOneEvet(*mission, before, mission->SubType == subType ? increment : 0);
    stored.push_back(entries.stored);
    // The entry was just written by Progress::Text, so it can be parsed without a check.
    byState[TryParseProgress(entries.stored)->state].push_back(entries.display);
  }
  const Rec<PlayerOneEventData> record = RecordOf(*this, type);
  record->EventStr = RecordText(stored);
  // A query skips this sending, but the local record has been brought up to date all the same.
  if (!queryOnly) SingerUpDatePlayerOneEventServerDict({record});

  std::vector<std::string> shown;
  // GetWanChengNum yields no other states, so no mission is lost here. Within a state the order of
  // the table remains.
  for (const int state : {kMissionComplete, kMissionOpen, kMissionClaimed}) {
    shown.insert(shown.end(), byState[state].begin(), byState[state].end());
  }
  return shown;
}

// All three records are read before the first is rewritten, and they go out together. The new
// state is set as given, without regard to progress, and an id that is not stored changes no
// state.
void PlayerDataController::ChangTaskOneEvent(int missionId, int state) {
  constexpr int kTypes[] = {kChapterMissions, kAchievements, kDailyMissions};
  std::map<int, std::vector<std::string>> byType;
  for (const int type : kTypes) {
    for (Progress entry : EntriesOf(*RecordOf(*this, type))) {
      if (entry.id == missionId) entry.state = state;
      // Entries are filed by the type in the table, not by the record they came from.
      byType[Tables().FindMissionData(entry.id)->Type].push_back(entry.Text());
    }
  }
  Records<PlayerOneEventData> records;
  for (const int type : kTypes) {
    records.push_back(RecordOf(*this, type));
    records.back()->EventStr = RecordText(byType[type]);
  }
  SingerUpDatePlayerOneEventServerDict(records);
}

}  // namespace ember
