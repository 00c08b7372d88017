// An editor changes one slot of a formation string and leaves the other parts as they are written. Old saves hold
// strings without the third part, the bonds.
#include <tuple>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/data/global_set_type_num.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

// Positions of the parts between the "|" signs; kParts is their number.
enum Part { kHeroes, kTroops, kBonds, kParts };
constexpr size_t kHeroSlots = 3;
constexpr const char* kEmptySlots = "0+0+0";

std::string FirstBonds() { return Tables().GetGlobalByID(globalSetTypeNum::FirstSkillGroups)->Value2; }

// Brings the text to exactly three parts: missing ones become "0+0+0", and what follows the third
// is cut off. A part that is present but empty stays empty.
std::vector<std::string> PartsOf(std::string_view formation) {
  std::vector<std::string> parts = Split(formation, '|');
  parts.resize(kParts, kEmptySlots);
  return parts;
}

void Place(std::vector<std::string>& slots, int slot, int id) {
  // A slot outside the list is ignored, so callers that want a longer list must extend it first.
  if (slot >= 0 && slot < std::ssize(slots)) slots[slot] = std::to_string(id);
}

std::string ChangerFormationHeroStr(int slot, std::string_view formation, int heroId) {
  std::vector<std::string> parts = Split(formation, '|');
  // Missing parts are left empty here, not filled with zeros as PartsOf does, so that missing
  // bonds can be told apart below and get the first bonds. Hero 102 in slot 1 of "101" gives
  // "101+102+0|0+0+0|" and then those bonds.
  parts.resize(kParts);
  std::vector<std::string> heroes = Split(parts[kHeroes], '+');
  heroes.resize(std::max(heroes.size(), kHeroSlots));
  // Must come before the joining, as slots added by the resize are empty and would leave gaps
  // between the "+" signs.
  std::ranges::replace(heroes, "", "0");
  Place(heroes, slot, heroId);
  parts[kHeroes] = Join(heroes, "+");
  if (parts[kTroops].empty()) parts[kTroops] = kEmptySlots;
  if (parts[kBonds].empty()) parts[kBonds] = FirstBonds();
  return Join(parts, "|");
}

std::string ChangerFormationTroopsStr(int slot, std::string_view formation, int troopId) {
  std::vector<std::string> parts = PartsOf(formation);
  std::vector<std::string> troops = Split(parts[kTroops].empty() ? kEmptySlots : parts[kTroops], '+');
  // The troop list grows to reach the slot: troop 7 in slot 4 of "0+0+0" gives "0+0+0+0+7". A
  // negative slot neither extends the list nor changes an entry.
  if (slot >= std::ssize(troops)) troops.resize(slot + 1, "0");
  Place(troops, slot, troopId);
  // Empty entries go only after the placing, so the slot is counted with them still in the list.
  std::erase(troops, "");
  // Writes each entry anew as a plain number; what cannot be read becomes 0.
  for (std::string& troop : troops) troop = std::to_string(TryParseInt(troop).value_or(0));
  parts[kTroops] = Join(troops, "+");
  return Join(parts, "|");
}

std::string ChangerFormationSkillGroupStr(int slot, std::string_view formation, int skillGroupId) {
  std::vector<std::string> parts = PartsOf(formation);
  std::vector<std::string> bonds = Split(parts[kBonds], '+');
  // Bond slots are not extended, so a slot beyond those in the text changes nothing.
  Place(bonds, slot, skillGroupId);
  parts[kBonds] = Join(bonds, "+");
  return Join(parts, "|");
}

void Rewrite(PlayerFormationData& record, std::string text) {
  // The old text is logged before it is replaced, and the new one before it is moved away.
  LogMessage("Formation{}", record.formation);
  LogMessage("{}", text);
  record.formation = std::move(text);
}

// The arena card shows the power of the arena formation, so it goes first.
void SendWithPower(PlayerDataController& player, const Rec<PlayerFormationData>& record) {
  if (record->formationId == kArenaFormation && player._PlayerPvpData) {
    // The power is worked out from the text in the record, so callers must store the new text
    // before they call this. Without arena data the step is skipped, and the formation is still
    // sent.
    player._PlayerPvpData->playerPVPInfo->power = player.CalculatePlayerPVPPower(record->formation);
    PlayerPvpHelper::OnSetPlayerPvpFormationAsync(1);
  }
  player.AddPlayerFormationDataServer({record});
}

}  // namespace

void PlayerDataController::AddFormationDataDict(Rec<PlayerFormationData> formation) {
  // A record already held under this id is replaced.
  formations_[formation->formationId] = formation;
}

void PlayerDataController::SavePlayerFormationDict(const Records<PlayerFormationData>& formations) {
  for (const Rec<PlayerFormationData>& formation : formations) AddFormationDataDict(formation);
}

void PlayerDataController::CreateFormationData(int formationId, std::string text) {
  // Creates the record in the model only; nothing is sent.
  AddFormationDataDict(New(PlayerFormationData{formationId, std::move(text)}));
}

void PlayerDataController::AddPlayerFormationDataServer(const Records<PlayerFormationData>& formations) const {
  PlayerFormationHelper::OnUpdateFormationAsync(formations);
}

void PlayerDataController::AddFormationDataPlayerHeroServer(int slot, int formationId, int heroId) {
  // The formation must already be in the model, since at() throws for an unknown id. The other
  // editors rely on the same.
  const Rec<PlayerFormationData> record = formations_.at(formationId);
  record->formation = ChangerFormationHeroStr(slot, record->formation, heroId);
  SendWithPower(*this, record);
}

void PlayerDataController::AddFormationDataTroopsServer(int slot, int formationId, int troopId) {
  const Rec<PlayerFormationData> record = formations_.at(formationId);
  LogMessage("index{},FormationDataIndex{},troopsID{}", slot, formationId, troopId);
  Rewrite(*record, ChangerFormationTroopsStr(slot, record->formation, troopId));
  SendWithPower(*this, record);
}

void PlayerDataController::AddFormationDataSkillGroupServer(int slot, int formationId, int skillGroupId) {
  const Rec<PlayerFormationData> record = formations_.at(formationId);
  LogMessage("index{},FormationDataIndex{},SkillGroupID{}", slot, formationId, skillGroupId);
  Rewrite(*record, ChangerFormationSkillGroupStr(slot, record->formation, skillGroupId));
  // A change of bonds is sent directly and leaves the arena power as it was.
  AddPlayerFormationDataServer({record});
}

void PlayerDataController::SetDefaultFormationData() {
  const Rec<PlayerFormationData> record = formations_.at(kMainFormation);
  // Hero 101 takes the first slot, and all troop slots are empty. The main formation must have
  // been created or loaded before.
  record->formation = "101+0+0|0+0+0|" + FirstBonds();
  AddPlayerFormationDataServer({record});
}

Records<PlayerHeroData> PlayerDataController::GetPlayerHeroWithoutFormationList(int formationId) const {
  const std::vector<int> placed = ParseFormation(formations_.at(formationId)->formation).heroes;
  return RecordsWhere(heroes_, [&](const PlayerHeroData& hero) {
    // Records with hero id 0 are left out, as they stand for no hero.
    return hero.heroId != 0 && std::ranges::count(placed, hero.heroId) == 0;
  });
}

Records<PlayerBuduiData> PlayerDataController::GetCanUpBuduiList(int formationId, int slot) const {
  std::vector<int> elsewhere = ParseFormation(formations_.at(formationId)->formation).troops;
  // The slot being filled does not count as taken, so its present troop stays in the choice. With
  // troops 5, 6 and 7 and slot 0, troop 5 is offered, but 6 and 7 are not.
  if (slot >= 0 && slot < std::ssize(elsewhere)) elsewhere.erase(elsewhere.begin() + slot);
  const auto isFree = [&](const PlayerBuduiData& troop) { return std::ranges::count(elsewhere, troop.buduiId) == 0; };
  return SortedBy(RecordsWhere(troops_, isFree), [](const PlayerBuduiData& troop) {
    const Rec<Creature> row = Tables().GetBaseCreatureDataByID(troop.buduiId);
    // Highest Leader first, then lowest level, then highest quality. The row is used unchecked, so
    // each troop needs one in the table.
    return std::tuple(-row->Leader, troop.buduiLevel, -row->Quality);
  });
}

// Of an older form of the stored text: "heroId+a+b;heroId+a+b".
bool PlayerDataController::IsChangFormationDatasHero(const PlayerHeroData& hero) const {
  for (const auto& [id, record] : formations_) {
    for (const std::string& entry : Split(record->formation, ';')) {
      // An entry that does not start with a number gives an empty optional, which equals no hero
      // id.
      if (TryParseInt(Split(entry, '+').front()) == hero.heroId) return true;
    }
  }
  return false;
}

// Looks through all stored formations, whereas GetPlayerHeroWithoutFormationList looks at one.
Records<PlayerHeroData> PlayerDataController::GetPlayerHeroDataJueXingList() const {
  Records<PlayerHeroData> free;
  for (const auto& [id, hero] : heroes_) {
    if (!IsChangFormationDatasHero(*hero)) free.push_back(hero);
  }
  return free;
}

}  // namespace ember
