// Each table is one JSON file and one row of kTables, which says how its rows are kept. A table is built aside and
// stored whole, so a broken file leaves the old one, which at the start is empty.
#include "engine/base/build.h"
#include "engine/base/log.h"
#include "engine/store/assets.h"
#include "engine/store/json.h"
#include "game/core/build_settings.h"
#include "game/data/list_tools.h"
#include "game/data/tables/table_set.h"

namespace ember {
namespace {

template <class Row, class Key>
OrderedMap<Key, Rec<Row>> ByKey(const Rows<Row>& rows, Key Row::* key) {
  OrderedMap<Key, Rec<Row>> map;
  for (const Rec<Row>& row : rows) {
    // Each earlier row has added one key, so the map's size + 1 is the place of the row that
    // repeats one: with ids 1, 2, 2 the message names row 3. The failure rejects the whole table.
    if (map.contains(*row.*key)) Fail("row {}: the key {} stands twice", map.size() + 1, *row.*key);
    map[*row.*key] = row;
  }
  return map;
}

// The unnamed parameter is there so that Row can be deduced from the key's member pointer, which
// spares Keyed and Grouped a further template argument.
template <class Row, class Field>
Rows<Row> ReadRowsWith(Field Row::*, std::string_view text) {
  return ReadTable<Row>(text);
}

// Map and key are template arguments so that each instance is a plain function that fits
// TableRule::keep. The new map is finished before the assignment, so a failure while reading
// leaves the old one in place.
template <auto map, auto key>
void Keyed(TableSet& tables, std::string_view text) {
  tables.*map = ByKey(ReadRowsWith(key, text), key);
}

// Here a key may repeat: Skills keeps the levels of one skill as rows under the same ID.
template <auto map, auto key>
void Grouped(TableSet& tables, std::string_view text) {
  tables.*map = GroupedBy(ReadRowsWith(key, text), key);
}

template <class Row, Rows<Row> TableSet::* list>
void Listed(TableSet& tables, std::string_view text) {
  tables.*list = ReadTable<Row>(text);
}

void KeepMissions(TableSet& tables, std::string_view text) {
  Keyed<&TableSet::MissionDict, &Mission::MissionID>(tables, text);
  // Cleared only after the table was taken, so a broken file leaves both indexes as they were.
  // Without it, groups that a reload no longer has would stay.
  tables.MissionTypeLevelIDDict.clear();
  for (const auto& [type, ofType] : GroupedBy(RecordsOf(tables.MissionDict), &Mission::Type)) {
    for (const auto& [level, group] : GroupedBy(ofType, &Mission::Level)) {
      // Sorted by id because FindLevelFirstTaskData takes the group's first mission, and the
      // lowest id carries the chapter's name and reward.
      const auto sorted = SortedBy(group, [](const Mission& mission) { return mission.MissionID; });
      tables.MissionTypeLevelIDDict[type][level] = ByKey(sorted, &Mission::MissionID);
    }
  }
}

void KeepEvents(TableSet& tables, std::string_view text) {
  Keyed<&TableSet::RougeEventDict, &RougeEvent::StaId>(tables, text);
  // Grouped from the map just stored, so both hold the same events.
  tables.RougeEventPools = GroupedBy(RecordsOf(tables.RougeEventDict), &RougeEvent::PoolId);
}

struct TableRule {
  std::string_view name;
  void (*keep)(TableSet&, std::string_view text);
  bool hasSteamTwin = false;  // cmake/tables.cmake makes it
};

// Each rule writes only its own table's members, so the rows may stand in any order. The names are
// literals, so views of them stay valid after a loop over the rules has ended.
constexpr TableRule kTables[] = {
    {"GlobalSet", Keyed<&TableSet::globalSetDict, &GlobalSet::ID>},
    {"Pingbizi", Listed<Pingbizi, &TableSet::PingbiziDataList>},
    {"Language", Keyed<&TableSet::languageDataDict, &Language::Keyid>},
    {"RandName", Listed<RandName, &TableSet::randomNames>},
    {"Creature", Keyed<&TableSet::allBaseCreatureDataDict, &Creature::ID>},
    {"CreatureUp", Keyed<&TableSet::CreatureUpDict, &CreatureUp::UpId>},
    {"EXP", Keyed<&TableSet::EXPDict, &EXP::Level>},
    {"PlayerEXP", Keyed<&TableSet::PlayerEXPDict, &PlayerEXP::Level>},
    {"Item", Keyed<&TableSet::ItemDict, &Item::ID>},
    {"EquipRand", Keyed<&TableSet::EquipRandDict, &EquipRand::RandId>},
    {"BoxReward", Keyed<&TableSet::BoxDict, &BoxReward::BoxId>},
    {"EquipShop", Keyed<&TableSet::EquipShopDict, &EquipShop::ShopId>},
    {"Portrait", Keyed<&TableSet::PortraitDict, &Portrait::TouXiangId>},
    {"Shop", Keyed<&TableSet::ShopDict, &Shop::ShopID>},
    {"Fundation", Keyed<&TableSet::FundationDict, &Fundation::Id>},
    {"RmbAward", Keyed<&TableSet::RmbAwardDict, &RmbAward::Id>},
    {"Skills", Grouped<&TableSet::SkillListDict, &Skills::ID>},
    {"Mission", KeepMissions, true},
    {"MissionLeader", Keyed<&TableSet::MissionLeaderDict, &MissionLeader::id>},
    {"LoginAward", Keyed<&TableSet::LoginAwardDict, &LoginAward::Day>},
    {"Activity", Grouped<&TableSet::ActivityListDict, &Activity::Type>},
    {"ActivityStart", Keyed<&TableSet::ActivityStartDict, &ActivityStart::MissionID>},
    {"Migong", Keyed<&TableSet::MigongDict, &Migong::MiGongID>, true},
    {"Migongzhanshi", Keyed<&TableSet::MigongzhanshiDict, &Migongzhanshi::ShijianID>},
    {"Entourage", Keyed<&TableSet::EntourageDict, &Entourage::SuiChongId>},
    {"SkillGroup", Keyed<&TableSet::SkillGroupDict, &SkillGroup::ID>},
    {"BattleWuJinPaTa", Grouped<&TableSet::BattleWuJinPaTaDict, &BattleWuJinPaTa::WuJinID>, true},
    {"XunLianChang", Keyed<&TableSet::XunLianChangDict, &XunLianChang::PveId>},
    {"Stratagem", Keyed<&TableSet::StratagemDict, &Stratagem::StaId>},
    {"RougeEvent", KeepEvents},
};

const TableRule& RuleOf(std::string_view name) {
  for (const TableRule& rule : kTables) {
    if (rule.name == name) return rule;
  }
  Fail("there is no table {}", name);
}

}  // namespace

std::vector<std::string_view> TableNames() {
  std::vector<std::string_view> names;
  for (const TableRule& rule : kTables) names.push_back(rule.name);
  return names;
}

std::string TableFile(std::string_view name) {
  // On Steam, Mission comes from tables/Mission-steam.json in MadeFolder.
  if (RuleOf(name).hasSteamTwin && IsSteam()) return MadeFolder() / fmt::format("tables/{}-steam.json", name);
  return fmt::format("tables/{}.json", name);
}

// Starting with an empty set lets look-ups run before any table has arrived: they miss their row
// instead of following a null pointer.
AllConfigController::AllConfigController() : tables_(std::make_unique<TableSet>()) {}
AllConfigController::~AllConfigController() = default;

void AllConfigController::Init() {
  for (const TableRule& rule : kTables) rule.name == "Stratagem" ? LoadStratagem() : Load(rule.name);
}

void AllConfigController::LoadStratagem() {
  LogMessage("Stratagem");
  Load("Stratagem");
}
void AllConfigController::LoadRougeEvent() { Load("RougeEvent"); }

void AllConfigController::Load(std::string_view name) {
  // Raised before the request, so that a callback that runs at once cannot bring the count below
  // zero.
  ++loading_;
  // The callback keeps this and a view of the name, so the controller and the name's characters
  // must outlive the request.
  LoadText(TableFile(name), [this, name](std::optional<std::string> text) {
    // Comes before the check so that an unreadable file also counts as finished.
    --loading_;
    if (!text) return LogError("table {}: {} cannot be read", name, TableFile(name));
    TakeTable(name, *text);
  });
}

void AllConfigController::TakeTable(std::string_view name, std::string_view text) {
  // Stands outside Guarded, so an unknown name fails towards the caller, while a broken text is
  // dealt with under the table's name.
  const TableRule& rule = RuleOf(name);
  Guarded(fmt::format("table {}", name), [&] { rule.keep(*tables_, text); });
}

}  // namespace ember
