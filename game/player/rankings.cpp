// A ranking holds the first hundred of its replies. The player's own entry is the listed one, or one beside the list.
#include "game/data/list_tools.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using Entries = Records<HighPlayerData>;
using EntriesById = OrderedMap<int64_t, Rec<HighPlayerData>>;

constexpr size_t kMostEntries = 100;
constexpr int kHighestGuardScore = 6000;
constexpr int kHighestTowerScore = 5800;
// Marks, in `rankLv`, an own entry that stands beside the list.
constexpr int kUnranked = -1;

// Room is tested before each entry. With 99 held and three new players, the first is added and the
// other two are dropped. A player who is listed already takes no further place, but once 100 are
// held his entry is not refreshed either.
void AddWhileThereIsRoom(EntriesById& ranking, const Entries& entries) {
  for (const Rec<HighPlayerData>& entry : entries) {
    if (ranking.size() >= kMostEntries) return;
    ranking[entry->playerId] = entry;
  }
}

// Clearing first lets players who have dropped out of the ranking disappear. The list is cut
// before it is merged, so a player repeated within the first hundred leaves the ranking shorter.
void ReplaceAll(EntriesById& ranking, Entries entries) {
  entries.resize(std::min(entries.size(), kMostEntries));
  ranking.clear();
  AddWhileThereIsRoom(ranking, entries);
}

// The ranking is keyed by player id, so the order of places is worked out anew at each call.
Entries ByPlace(const EntriesById& ranking) {
  return SortedBy(RecordsOf(ranking), [](const HighPlayerData& entry) { return entry.rankLv; });
}

Rec<HighPlayerData> NewEntry(const PlayerBaseData& base, int score) {
  return New(HighPlayerData{
      .playerName = base.nickName, .portraitId = base.portrait, .levels = score, .playerId = base.userid});
}

// `scoreEvent` is the one-event record that holds his best score.
Rec<HighPlayerData> OwnEntry(const PlayerDataController& player, const EntriesById& ranking, int scoreEvent) {
  // The listed record itself is handed out, not a copy, so what is later written to the own entry
  // shows in the ranking too.
  if (const auto* listed = ranking.Find(player.PlayerBaseData->userid)) return *listed;
  const auto best = player.GetFindOneEventData(scoreEvent);
  // Without a stored best score the entry starts at 0.
  const Rec<HighPlayerData> entry = NewEntry(*player.PlayerBaseData, best ? best->Extend : 0);
  entry->rankLv = kUnranked;
  return entry;
}

}  // namespace

Entries PlayerDataController::GetShouHuPlayerDataList() const { return ByPlace(guardRanking_); }

// Adds or replaces one entry without testing for room.
void PlayerDataController::SetHighPlayerDataDict(Rec<HighPlayerData> entry) { guardRanking_[entry->playerId] = entry; }

void PlayerDataController::SetHighPlayerDataListDict(const Entries& entries) {
  // Replies add to what is held; nothing is cleared. The own entry is looked up afterwards, so
  // that it can be the one this reply brought.
  AddWhileThereIsRoom(guardRanking_, entries);
  _highPlayerData = OwnEntry(*this, guardRanking_, OneEventEnums::ShouhuModelTongGuo);
}

void PlayerDataController::AddHighPlayerDataServer(int score, std::string formation) {
  // A score can come before the ranking has been loaded, so the own entry is made here if need be.
  if (!_highPlayerData) _highPlayerData = OwnEntry(*this, guardRanking_, OneEventEnums::ShouhuModelTongGuo);
  // A score of 6500 is stored and sent as 6000.
  _highPlayerData->levels = std::min(score, kHighestGuardScore);
  _highPlayerData->playerformation = std::move(formation);
  HighPlayerHelper::OnUpdateHighPlayerAsync(_highPlayerData);
}

Entries PlayerDataController::GetJiXieShouHuPlayerDataList() const { return ByPlace(machineRanking_); }

void PlayerDataController::SetJiXieHighPlayerDataListDict(const Entries& entries) {
  AddWhileThereIsRoom(machineRanking_, entries);
}

void PlayerDataController::AddJixieHighPlayerDataServer(int score, std::string formation) const {
  // Each score goes out in a fresh entry. The model keeps no own entry for this ranking, which is
  // why the method can be const.
  const Rec<HighPlayerData> entry = NewEntry(*PlayerBaseData, score);
  entry->playerformation = std::move(formation);
  HighPlayerHelper::OnUpdateJixieHighPlayerAsync(entry);
}

Entries PlayerDataController::GetPataPlayerDataList() const { return ByPlace(towerRanking_); }

void PlayerDataController::SetWujinpataHighPlayerDataListDict(const Entries& entries) {
  ReplaceAll(towerRanking_, entries);
  _wujinpatahighPlayerData = OwnEntry(*this, towerRanking_, OneEventEnums::WujinPataDate);
  // A listed entry brings its own name and portrait; those of the base record take precedence.
  _wujinpatahighPlayerData->playerName = PlayerBaseData->nickName;
  _wujinpatahighPlayerData->portraitId = PlayerBaseData->portrait;
}

void PlayerDataController::SetWujinpataFormation(std::string formation) {
  if (!_wujinpatahighPlayerData)
    _wujinpatahighPlayerData = OwnEntry(*this, towerRanking_, OneEventEnums::WujinPataDate);
  _wujinpatahighPlayerData->playerformation = std::move(formation);
}

void PlayerDataController::AddWujinpataDataServer(int score, std::string formation) {
  // This must come first: it creates the own entry when there is none, and the next line writes
  // through it.
  SetWujinpataFormation(std::move(formation));
  _wujinpatahighPlayerData->levels = std::min(score, kHighestTowerScore);
  WujinpataHelper::OnUpdateHighPlayerAsync(_wujinpatahighPlayerData);
}

Entries PlayerDataController::GetPVPPaihangbangDataList() const { return ByPlace(arenaRanking_); }

void PlayerDataController::SetPvpHighPlayerDataListDict(const Entries& entries) { ReplaceAll(arenaRanking_, entries); }

}  // namespace ember
