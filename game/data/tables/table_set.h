// The tables as they are kept. Maps are walked in the order of their file.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/tables/all_config_controller.h"

namespace ember {

struct TableSet {
  RowsById<GlobalSet> globalSetDict;
  Rows<Pingbizi> PingbiziDataList;
  OrderedMap<std::string, Rec<Language>> languageDataDict;
  Rows<RandName> randomNames;
  RowsById<Creature> allBaseCreatureDataDict;
  RowsById<CreatureUp> CreatureUpDict;
  RowsById<EXP> EXPDict;
  RowsById<PlayerEXP> PlayerEXPDict;
  RowsById<Item> ItemDict;
  RowsById<EquipRand> EquipRandDict;
  RowsById<BoxReward> BoxDict;
  RowsById<EquipShop> EquipShopDict;
  RowsById<Portrait> PortraitDict;
  RowsById<Shop> ShopDict;
  RowsById<Fundation> FundationDict;
  RowsById<RmbAward> RmbAwardDict;
  RowGroups<Skills> SkillListDict;
  RowsById<Mission> MissionDict;
  OrderedMap<int, OrderedMap<int, RowsById<Mission>>> MissionTypeLevelIDDict;
  RowsById<MissionLeader> MissionLeaderDict;
  RowsById<LoginAward> LoginAwardDict;
  RowGroups<Activity> ActivityListDict;
  RowsById<ActivityStart> ActivityStartDict;
  RowsById<Migong> MigongDict;
  RowsById<Migongzhanshi> MigongzhanshiDict;
  RowsById<Entourage> EntourageDict;
  RowsById<SkillGroup> SkillGroupDict;
  RowGroups<BattleWuJinPaTa> BattleWuJinPaTaDict;
  RowsById<XunLianChang> XunLianChangDict;
  RowsById<Stratagem> StratagemDict;
  RowsById<RougeEvent> RougeEventDict;
  RowGroups<RougeEvent> RougeEventPools;
};

// In the order in which they are loaded.
std::vector<std::string_view> TableNames();
// The file that this build reads for a table: below content/, or absolute for one that the build has made.
std::string TableFile(std::string_view name);

// For the look-ups that take their row for granted.
template <class Key, class Value>
const Value& RowOrThrow(const OrderedMap<Key, Value>& map, const Key& key, std::string_view table) {
  if (const Value* value = map.Find(key)) return *value;
  throw MissingRow(table, fmt::format("{}", key));
}

}  // namespace ember
