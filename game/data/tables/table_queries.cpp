// Look-ups by id go through a map. Those by another column walk their table: none of them runs in every frame.
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/list_tools.h"
#include "game/data/rewards.h"
#include "game/data/tables/table_set.h"
#include "game/data/text_forms.h"
#include "game/data/wan_fa_type.h"

namespace ember {
namespace {

// GetLanguageByKey reads its text through this pointer, so the language is chosen here alone.
constexpr auto kLanguageColumn = &Language::Zhcn;

// Camps below it are the heroes', those above it the races and fixed objects.
constexpr int kHeroCampBound = 10;
// By the last digit of a troop's id.
constexpr int kMonsterPoolOfKind[] = {8, 1, 2, 2, 3, 4, 5, 6, 7, 8};
// The highest number in the list above; GetMonsPollDict creates the pools from 1 to this, so the
// two must change together.
constexpr int kMonsterPools = 8;

// Both members start as kNoUpgrade, so an empty {} is the answer for an upgrade that does not
// exist.
struct UpgradeCost {
  int cards = kNoUpgrade;
  int gold = kNoUpgrade;
};

// The row comes from level and pool, the pair of columns from quality: quality 2 reads NeedNum1
// and NeedCoin1, quality 5 reads NeedNum4 and NeedCoin4. A missing row or any other quality is
// logged and costs kNoUpgrade.
UpgradeCost CostOf(const AllConfigController& tables, int quality, int level, int pool) {
  const Rec<CreatureUp> row = tables.GetCreatureUpData(level, pool);
  if (!row) {
    LogError("CreatureUp找不到Level = {}  Pool = {}", level, pool);
    return {};
  }
  switch (quality) {
    case 2: return {row->NeedNum1, row->NeedCoin1};
    case 3: return {row->NeedNum2, row->NeedCoin2};
    case 4: return {row->NeedNum3, row->NeedCoin3};
    case 5: return {row->NeedNum4, row->NeedCoin4};
    default: LogError("CreatureUp找不到pinzhi = {}", quality); return {};
  }
}

std::string SummonStatsText(const Creature& creature) {
  const std::string stats = fmt::format("（命{}）（攻{}）（防{}）", creature.HP, creature.Atk, creature.Def);
  return creature.Ap == 0 ? stats : fmt::format("{}（法{}）", stats, creature.Ap);
}

// Each gain is cut to a whole number on its own: an attack of 45 with a factor of 0.5 reads 22.
// Health is left out, unlike in the text of a summoned creature.
std::string GainedStatsText(const Creature& creature, float factor) {
  const auto gain = [&](int stat) { return Truncate(static_cast<float>(stat) * factor); };
  const std::string stats = fmt::format("（攻+{}）（防+{}）", gain(creature.Atk), gain(creature.Def));
  return creature.Ap == 0 ? stats : fmt::format("{}（法强+{}）", stats, gain(creature.Ap));
}

// Serves int columns that are not the table's key. It walks the whole table and gives an empty
// list when nothing matches.
template <class Row>
Rows<Row> RowsWith(const RowsById<Row>& table, int Row::* column, int value) {
  return RecordsWhere(table, [&](const Row& row) { return row.*column == value; });
}

}  // namespace

// The key may be a phrase instead of an id: "of type 7" makes "table Mission has no row of type
// 7".
MissingRow::MissingRow(std::string_view table, std::string_view key)
    : Failure(fmt::format("table {} has no row {}", table, key)) {}

// Texts and constants

Rec<GlobalSet> AllConfigController::GetGlobalByID(int id) const {
  // Throws for an unknown id, so callers may use the row without testing it.
  return RowOrThrow(tables_->globalSetDict, id, "GlobalSet");
}

// The reference points into the table's row, so copy the text if it must outlast a reload of
// Language.
const std::string& AllConfigController::GetLanguageByKey(std::string_view key) const {
  return *RowOrThrow(tables_->languageDataDict, std::string(key), "Language").*kLanguageColumn;
}

// True means that the name is allowed, that is, it contains none of the words. Only the name is
// put in lower case, so a word in the table must be in lower case itself to match.
bool AllConfigController::IsPingbizi(std::string_view nowValue) const {
  const std::string name = Lower(nowValue);
  return std::ranges::none_of(tables_->PingbiziDataList, [&](const Rec<Pingbizi>& word) {
    // An empty word is part of any text and would forbid all names, so it is passed over.
    return !word->des.empty() && Contains(name, word->des);
  });
}

// Heroes, troops and followers

Rec<Creature> AllConfigController::GetBaseCreatureDataByID(int creatureID) const {
  return ValueOrEmpty(tables_->allBaseCreatureDataDict, creatureID);
}

// Both this and the troop lists compare strictly with kHeroCampBound, so a creature of camp 10 is
// in neither.
Rows<Creature> AllConfigController::GetHeroDataList() const {
  return RecordsWhere(tables_->allBaseCreatureDataDict,
                      [](const Creature& row) { return row.Camp < kHeroCampBound && row.IsUse == 1; });
}

// Does not look at IsUse, so creatures that GetHeroDataList leaves out can appear here. Without
// isOnlyMonster heroes are included.
Rows<Creature> AllConfigController::GetBaseCreatureDataListByQuality(int Quality, bool isOnlyMonster) const {
  return RecordsWhere(tables_->allBaseCreatureDataDict, [&](const Creature& row) {
    return row.Quality == Quality && (!isOnlyMonster || row.Camp > kHeroCampBound);
  });
}

// Lowest quality first, whether or not IsUse is set.
Rows<Creature> AllConfigController::GetTroopsCreatureList() const {
  const auto isTroop = [](const Creature& row) { return row.Camp > kHeroCampBound; };
  return SortedBy(RecordsWhere(tables_->allBaseCreatureDataDict, isTroop),
                  [](const Creature& row) { return row.Quality; });
}

// Types 1 to 3 pick that GachaPool and any other type takes all of them. A GachaPool of 0 keeps a
// troop out in both cases.
Rows<Creature> AllConfigController::GetTroopsDataList(int type) const {
  const bool anyPool = type < 1 || type > 3;
  const Rows<Creature> troops = RecordsWhere(tables_->allBaseCreatureDataDict, [&](const Creature& row) {
    return row.ID > 1000 && row.IsUse == 1 && row.GachaPool > 0 && (anyPool || row.GachaPool == type);
  });
  if (type == 0) LogMessage("{}", troops.size());
  return troops;
}

// Sorts the ids from 1001 to 7999 that are in use and have BuDuiLv 0 into pools by their last
// digit: 1205 goes to pool 4, while 1202 and 1203 share pool 2.
OrderedMap<int, std::vector<int>> AllConfigController::GetMonsPollDict() const {
  OrderedMap<int, std::vector<int>> pools;
  // Creating the pools first keeps those without a troop in the result, as empty lists.
  for (int pool = 1; pool <= kMonsterPools; ++pool) pools[pool] = {};
  for (const auto& [id, row] : tables_->allBaseCreatureDataDict) {
    if (row->BuDuiLv == 0 && row->IsUse == 1 && id > 1000 && id < 8000)
      pools[kMonsterPoolOfKind[id % 10]].push_back(id);
  }
  return pools;
}

// Levels up to 3 keep the base id, 4 to 6 add 100 and 7 upwards add 200, so 1205 at level 5
// becomes 1305. Whether such a creature exists is not checked here.
int AllConfigController::GetTrueTroopidByBaseID(int creatureID, int level) const {
  const int tier = level >= 7 ? 2 : level >= 4 ? 1 : 0;
  return creatureID + 100 * tier;
}

// The map's key is UpId, so the pair of level and pool has to be searched for. The result is empty
// if no row has both.
Rec<CreatureUp> AllConfigController::GetCreatureUpData(int level, int pool) const {
  return FirstOf(RecordsWhere(tables_->CreatureUpDict,
                              [&](const CreatureUp& row) { return row.Level == level && row.Pool == pool; }));
}

// Gives kNoUpgrade where CostOf finds no cost. GetTroopsUpGold makes the same search again, so
// asking for both logs a missing row twice.
int AllConfigController::GetTroopsUpNum(int pinzhi, int rank, int pool) const {
  return CostOf(*this, pinzhi, rank, pool).cards;
}

int AllConfigController::GetTroopsUpGold(int pinzhi, int rank, int pool) const {
  return CostOf(*this, pinzhi, rank, pool).gold;
}

// Levels below 1 read the row of level 1, while a level beyond the table gives an empty Rec.
Rec<EXP> AllConfigController::GetExpLv(int expLv) const { return ValueOrEmpty(tables_->EXPDict, std::max(expLv, 1)); }

Rows<EXP> AllConfigController::GetEXPList() const { return RecordsOf(tables_->EXPDict); }

Rec<PlayerEXP> AllConfigController::GetPlayerExpByLv(int expLv) const {
  return ValueOrEmpty(tables_->PlayerEXPDict, std::max(expLv, 1));
}

Rows<PlayerEXP> AllConfigController::GetPlayerEXPList() const { return RecordsOf(tables_->PlayerEXPDict); }

const RowsById<Portrait>& AllConfigController::GetAllPortraitData() const { return tables_->PortraitDict; }

Rec<Portrait> AllConfigController::GetPortrait(int portraitID) const {
  return ValueOrEmpty(tables_->PortraitDict, portraitID);
}

const RowsById<Entourage>& AllConfigController::GetAllEntourageData() const { return tables_->EntourageDict; }

Rec<Entourage> AllConfigController::GetEntourage(int entourageID) const {
  return ValueOrEmpty(tables_->EntourageDict, entourageID);
}

// Skills and bonds

Rec<Skills> AllConfigController::GetSkillsLvid(int skillID, int skillLv) const {
  const Rows<Skills>& levels = GetSkillIDList(skillID);
  if (levels.empty()) return {};
  // The level is used as a place in the list, so the rows of a skill must stand in the order of
  // their levels. Out of range levels take the nearest end: 9 of 5 reads the fifth, 0 the first.
  return levels[std::clamp(skillLv, 1, static_cast<int>(levels.size())) - 1];
}

// An unknown skill gives an empty list. The reference points into the table, so do not keep it
// over a reload of Skills.
const Rows<Skills>& AllConfigController::GetSkillIDList(int skillID) const {
  return ValueOrEmpty(tables_->SkillListDict, skillID);
}

const RowGroups<Skills>& AllConfigController::GetSkillIDList() const { return tables_->SkillListDict; }

// Skill 568 summons the creature and lists its own stats; 301 to 349 transform into it and list
// the gains, scaled by addFactor. Any other skill, or an unknown creature, gives an empty text.
std::string AllConfigController::GetBianShenDetail(int skillid, int creatureId, float addFactor) const {
  const bool summons = skillid == 568, transforms = skillid >= 301 && skillid <= 349;
  const Rec<Creature> creature = GetBaseCreatureDataByID(creatureId);
  if (!creature || !(summons || transforms)) return "";
  std::string text = summons ? SummonStatsText(*creature) : GainedStatsText(*creature, addFactor);
  // Adds "|name" and the level for each skill of the creature. A skill without rows is left out,
  // and the level is the one in the creature's list.
  for (const auto& [id, level] : ParseSkillSlots(creature->Skill)) {
    if (const Rec<Skills> skill = GetSkillsLvid(id, level)) text += fmt::format("|{}{}", skill->Name, level);
  }
  return text;
}

// A bond whose SkillChild is "101+102" is listed under its own ID with 101 and 102.
OrderedMap<int, std::vector<int>> AllConfigController::GetSkillGroupDictList() const {
  OrderedMap<int, std::vector<int>> children;
  for (const auto& [id, bond] : tables_->SkillGroupDict) children[id] = ParseInts(bond->SkillChild, '+');
  return children;
}

Rows<SkillGroup> AllConfigController::GetSkillGroupList() const {
  // The minus sign puts the highest quality first.
  return SortedBy(RecordsOf(tables_->SkillGroupDict), [](const SkillGroup& bond) { return -bond.Quality; });
}

// Takes the bond's own ID and throws if there is none. GetSkillGroupDataByDoSkill searches by the
// DoSkill column instead and then gives an empty Rec.
Rec<SkillGroup> AllConfigController::GetSkillGroupData(int skillId) const {
  return RowOrThrow(tables_->SkillGroupDict, skillId, "SkillGroup");
}

Rec<SkillGroup> AllConfigController::GetSkillGroupDataByDoSkill(int doSkillId) const {
  return FirstOf(RowsWith(tables_->SkillGroupDict, &SkillGroup::DoSkill, doSkillId));
}

// Levels and runs

Rec<Migong> AllConfigController::GetMigongDataById(int migondId) const {
  return ValueOrEmpty(tables_->MigongDict, migondId);
}

// If several rows share chapter and place, the last one counts. No match gives an empty Rec.
Rec<Migong> AllConfigController::GetMigongByCHapterId(int ChaptersId, int difId) const {
  return LastOf(RecordsWhere(
      tables_->MigongDict, [&](const Migong& row) { return row.ChaptersId == ChaptersId && row.DiffcultId == difId; }));
}

Rec<Migong> AllConfigController::GetBattleOtherByType(int type, int difId) const {
  return LastOf(RecordsWhere(tables_->MigongDict,
                             [&](const Migong& row) { return row.LevelType == type && row.DiffcultId == difId; }));
}

// This is the highest chapter number and not a count of different ones: chapters 1, 2 and 4 give
// 4. RollSkill divides by it to measure progress.
int AllConfigController::GetMigongZhangjieCount() const {
  int chapters = 0;
  for (const auto& [id, level] : tables_->MigongDict) {
    if (level->LevelType == WanFaType::Normal) chapters = std::max(chapters, level->ChaptersId);
  }
  return chapters;
}

// Chapter 0 would count the levels outside the campaign, since they carry that number.
int AllConfigController::GetZhangjieLevelNum(int ChaptersId) const {
  return static_cast<int>(RowsWith(tables_->MigongDict, &Migong::ChaptersId, ChaptersId).size());
}

// The stage reward is multiplied by nowlevel, so an amount of 50 at level 3 becomes 150. An
// unknown level gives an empty text.
std::string AllConfigController::GetHuanJingOrShouhuAwardByLevel(int migongid, int nowlevel) const {
  const Rec<Migong> level = GetMigongDataById(migongid);
  if (!level) return "";
  return RewardListText(Multiplied(RewardsOf(*level, kStageReward), nowlevel));
}

// Finds the first level from pveMaxLevel on whose first-clear rewards end with a skill or a troop,
// and gives that reward with the level's id. Only the last entry of a list is looked at, and
// without a match the result is an empty text and 0.
std::pair<std::string, int> AllConfigController::GetDropTipsStr(int pveMaxLevel) const {
  for (const auto& [id, level] : tables_->MigongDict) {
    if (id < pveMaxLevel) continue;
    const RewardEntry last = LastOf(RewardsOf(*level, kFirstClearReward));
    if (last.type == RewardType::Skill || last.type == RewardType::Troop) return {RewardListText({last}), id};
  }
  return {"", 0};
}

const Rows<BattleWuJinPaTa>& AllConfigController::GetWuJinPaTaById(int wuJinId) const {
  return ValueOrEmpty(tables_->BattleWuJinPaTaDict, wuJinId);
}

Rec<Migongzhanshi> AllConfigController::GetMigongZhanShiDataById(int id) const {
  return ValueOrEmpty(tables_->MigongzhanshiDict, id);
}

// The empty Rec for an unknown id matters: GetEquipLevelByPveLevel uses it to step over gaps
// between ids.
Rec<XunLianChang> AllConfigController::GetXunlianchangDataByID(int id) const {
  return ValueOrEmpty(tables_->XunLianChangDict, id);
}

Rec<Stratagem> AllConfigController::GetStratagem(int id) const { return ValueOrEmpty(tables_->StratagemDict, id); }

Rows<Stratagem> AllConfigController::GetStratagemsByPoolId(int PoolId) const {
  return RowsWith(tables_->StratagemDict, &Stratagem::PoolId, PoolId);
}

// Groups the whole table anew at each call, unlike GetRougeEventPools, which hands out pools made
// at loading. Keep the result when several pools are needed.
RowGroups<Stratagem> AllConfigController::GetStratagemsPoolDicByPoolId() const {
  return GroupedBy(RecordsOf(tables_->StratagemDict), &Stratagem::PoolId);
}

Rows<RougeEvent> AllConfigController::GetRougeEventsByPoolId(int poolId) const {
  return ValueOrEmpty(tables_->RougeEventPools, poolId);
}

const RowGroups<RougeEvent>& AllConfigController::GetRougeEventPools() const { return tables_->RougeEventPools; }

// Missions and offers

const OrderedMap<int, RowsById<Mission>>& AllConfigController::MissionTypeDict(int taskType) const {
  // A type without missions throws, while GetFindNowTaskDataDict answers an unknown group within a
  // known type with an empty map.
  if (const auto* groups = tables_->MissionTypeLevelIDDict.Find(taskType)) return *groups;
  throw MissingRow("Mission", fmt::format("of type {}", taskType));
}

const RowsById<Mission>& AllConfigController::GetFindNowTaskDataDict(int taskType, int taskLevel) const {
  return ValueOrEmpty(MissionTypeDict(taskType), taskLevel);
}

// The first is the one with the lowest id, because KeepMissions sorts each group; that row also
// carries the group's chapter name and reward. An empty group gives an empty Rec.
Rec<Mission> AllConfigController::FindLevelFirstTaskData(int taskType, int levelTask) const {
  return FirstOf(RecordsOf(GetFindNowTaskDataDict(taskType, levelTask)));
}

Rec<Mission> AllConfigController::FindMissionData(int taskID) const {
  return ValueOrEmpty(tables_->MissionDict, taskID);
}

Rec<MissionLeader> AllConfigController::GetMissionLeaderDataByID(int missionID) const {
  return ValueOrEmpty(tables_->MissionLeaderDict, missionID);
}

// The parameter is compared with Day and not with the row's Type, so 3 gives the tasks of the
// third day.
Rows<ActivityStart> AllConfigController::ActivityStartList(int type) const {
  return RowsWith(tables_->ActivityStartDict, &ActivityStart::Day, type);
}

Rec<ActivityStart> AllConfigController::GetActivityStartById(int id) const {
  return ValueOrEmpty(tables_->ActivityStartDict, id);
}

const Rows<Activity>& AllConfigController::ActivityList(int type) const {
  return ValueOrEmpty(tables_->ActivityListDict, type);
}

Rows<LoginAward> AllConfigController::GetLoginAwardDayList() const { return RecordsOf(tables_->LoginAwardDict); }

Rows<RmbAward> AllConfigController::GetRMBAwardDayList() const { return RecordsOf(tables_->RmbAwardDict); }

Rows<Fundation> AllConfigController::GetFundationDict(int type) const {
  return RowsWith(tables_->FundationDict, &Fundation::Type, type);
}

Rec<Shop> AllConfigController::GetShopDataById(int shopid) const { return ValueOrEmpty(tables_->ShopDict, shopid); }

Rows<Shop> AllConfigController::GetShopDataByType(int shoptype) const {
  return RowsWith(tables_->ShopDict, &Shop::Type, shoptype);
}

const RowsById<BoxReward>& AllConfigController::GetBoxDataDic() const { return tables_->BoxDict; }

}  // namespace ember
