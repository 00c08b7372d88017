// The thirty tables of content/tables/: look-ups, lists, draws and the making of equipment. Rows are shared with every
// other reader. A look-up gives none for a row that is missing, and a list is empty, except where it is said to throw.
// Lists are in the order of the table. A reference to a list or map lasts until its table is loaded again.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/base/rec.h"
#include "game/core/locator.h"
#include "game/data/tables/item_rows.h"
#include "game/data/tables/level_rows.h"
#include "game/data/tables/lobby_rows.h"
#include "game/data/tables/unit_rows.h"

namespace ember {

struct PlayerItemData;
struct TableSet;

template <class Row>
using Rows = std::vector<Rec<Row>>;
template <class Row>
using RowsById = OrderedMap<int, Rec<Row>>;
template <class Row>
using RowGroups = OrderedMap<int, Rows<Row>>;

// What the look-ups throw that take their row for granted. It names table and key.
class MissingRow : public Failure {
 public:
  MissingRow(std::string_view table, std::string_view key);
};

// The price of an upgrade that does not exist.
inline constexpr int kNoUpgrade = 9'999'999;
inline constexpr int kLevelsPerChapter = 6;

class AllConfigController : public IFController {
 public:
  AllConfigController();
  ~AllConfigController() override;

  // Loading (table_loading.cpp). Until a table has arrived it is empty.

  void Init();
  // Whether the load of every table has ended, well or badly.
  bool HasLoaded() const { return loading_ == 0; }
  void LoadStratagem();
  void LoadRougeEvent();
  // Replaces a table by the rows of this JSON text. A broken text is logged and changes nothing.
  void TakeTable(std::string_view name, std::string_view text);
  // For whoever walks whole tables (table_set.h).
  const TableSet& All() const { return *tables_; }

  // Texts and constants. These throw, apart from IsPingbizi.

  Rec<GlobalSet> GetGlobalByID(int id) const;
  const std::string& GetLanguageByKey(std::string_view key) const;
  std::string GetRandomName() const;
  // True for a name that holds NO blocked word.
  bool IsPingbizi(std::string_view nowValue) const;

  // Heroes, troops and followers

  Rec<Creature> GetBaseCreatureDataByID(int creatureID) const;
  Rows<Creature> GetHeroDataList() const;
  Rows<Creature> GetBaseCreatureDataListByQuality(int Quality, bool isOnlyMonster) const;
  // By rising quality.
  Rows<Creature> GetTroopsCreatureList() const;
  // Those that can be recruited from pool 1, 2 or 3; any other `type` means all pools.
  Rows<Creature> GetTroopsDataList(int type) const;
  // The ids of the monsters in pools 1 to 8.
  OrderedMap<int, std::vector<int>> GetMonsPollDict() const;
  // The id of the tier that a troop has at this level.
  int GetTrueTroopidByBaseID(int creatureID, int level) const;
  Rec<CreatureUp> GetCreatureUpData(int level, int pool) const;
  // Cards and gold that take a troop of quality `pinzhi` from level `rank` to the next, or kNoUpgrade.
  int GetTroopsUpNum(int pinzhi, int rank, int pool) const;
  int GetTroopsUpGold(int pinzhi, int rank, int pool) const;
  Rec<EXP> GetExpLv(int expLv) const;
  Rows<EXP> GetEXPList() const;
  Rec<PlayerEXP> GetPlayerExpByLv(int expLv) const;
  Rows<PlayerEXP> GetPlayerEXPList() const;
  const RowsById<Portrait>& GetAllPortraitData() const;
  Rec<Portrait> GetPortrait(int portraitID) const;
  const RowsById<Entourage>& GetAllEntourageData() const;
  Rec<Entourage> GetEntourage(int entourageID) const;

  // Skills and bonds

  // A level outside the skill's reads as its first or last.
  Rec<Skills> GetSkillsLvid(int skillID, int skillLv) const;
  // The levels of one skill, and of all.
  const Rows<Skills>& GetSkillIDList(int skillID) const;
  const RowGroups<Skills>& GetSkillIDList() const;
  // What a transformation into this creature brings; empty for other skills.
  std::string GetBianShenDetail(int skillid, int creatureId, float addFactor) const;
  // The children of each bond.
  OrderedMap<int, std::vector<int>> GetSkillGroupDictList() const;
  // By falling quality.
  Rows<SkillGroup> GetSkillGroupList() const;
  // By the bond's own id. Throws.
  Rec<SkillGroup> GetSkillGroupData(int skillId) const;
  Rec<SkillGroup> GetSkillGroupDataByDoSkill(int doSkillId) const;

  // Levels and runs

  Rec<Migong> GetMigongDataById(int migondId) const;
  Rec<Migong> GetMigongByCHapterId(int ChaptersId, int difId) const;
  Rec<Migong> GetBattleOtherByType(int type, int difId) const;
  // The number of chapters, and of levels in one.
  int GetMigongZhangjieCount() const;
  int GetZhangjieLevelNum(int ChaptersId) const;
  // The reward list of tower or guard war for so many floors or waves.
  std::string GetHuanJingOrShouhuAwardByLevel(int migongid, int nowlevel) const;
  // The next first win that brings a troop or skill: its reward entry and its level, or "" and 0.
  std::pair<std::string, int> GetDropTipsStr(int pveMaxLevel) const;
  const Rows<BattleWuJinPaTa>& GetWuJinPaTaById(int wuJinId) const;
  Rec<Migongzhanshi> GetMigongZhanShiDataById(int id) const;
  Rec<XunLianChang> GetXunlianchangDataByID(int id) const;
  Rec<Stratagem> GetStratagem(int id) const;
  Rows<Stratagem> GetStratagemsByPoolId(int PoolId) const;
  RowGroups<Stratagem> GetStratagemsPoolDicByPoolId() const;
  Rows<RougeEvent> GetRougeEventsByPoolId(int poolId) const;
  const RowGroups<RougeEvent>& GetRougeEventPools() const;

  // Missions and offers

  // By group, then by rising id. These three throw for a type without missions.
  const OrderedMap<int, RowsById<Mission>>& MissionTypeDict(int taskType) const;
  const RowsById<Mission>& GetFindNowTaskDataDict(int taskType, int taskLevel) const;
  Rec<Mission> FindLevelFirstTaskData(int taskType, int levelTask) const;
  Rec<Mission> FindMissionData(int taskID) const;
  Rec<MissionLeader> GetMissionLeaderDataByID(int missionID) const;
  // The tasks of one day.
  Rows<ActivityStart> ActivityStartList(int type) const;
  Rec<ActivityStart> GetActivityStartById(int id) const;
  const Rows<Activity>& ActivityList(int type) const;
  Rows<LoginAward> GetLoginAwardDayList() const;
  Rows<RmbAward> GetRMBAwardDayList() const;
  Rows<Fundation> GetFundationDict(int type) const;
  Rec<Shop> GetShopDataById(int shopid) const;
  Rows<Shop> GetShopDataByType(int shoptype) const;

  // Draws (draws.cpp)

  // A level-1 skill of pool `type`, 0 for any. With `notmaxskill` one that the player lacks, else one that he can still
  // raise. When there is none: an empty row, whose ID is 0.
  Rec<Skills> GetSkillCardsDataByQuality(int type, bool notmaxskill) const;
  // A troop of pool `type` by its weight; of quality `qutybuy` if that is above 0. `num` has no meaning.
  Rec<Creature> GetBuduiDataByQuality(int num, int type, int qutybuy) const;
  // Even picks; the last two among the creatures 201 to 499. None when nothing fits.
  Rec<Skills> GetSkillCardsDataQualityProbability(int level, int num, int qutybuy) const;
  Rec<Creature> GetBuduiDataByQuality(int qutybuy) const;
  Rec<Creature> GetBuduiDataByPersent(int Persent) const;

  // Items and equipment (equipment.cpp). An attribute id without row throws.

  Rec<Item> GetItemDataDictByID(int id) const;
  const RowsById<Item>& GetItemDataDict() const;
  const RowsById<BoxReward>& GetBoxDataDic() const;
  Rec<BoxReward> GetBoxDataById(int boxid) const;
  // The row of the highest smithy level not above this one, else the lowest.
  Rec<EquipShop> GetEquipShopByShopLv(int shopLv) const;
  Rec<EquipRand> getEquipRandDataByid(int randid) const;
  Rec<EquipRand> getEquipRandDataByType(EquipAddType type) const;
  // The value that an attribute has on a piece of this level and these stars.
  float getEquipRandData(int randid, int lv, int star) const;
  // The strength score of attribute ids joined by "+".
  int GetEquipQiangdu(std::string_view addinfo, int lv, int starLv, std::string_view equipSkill) const;
  // Rolls a piece's `addInfo`, keeping the locked attributes.
  std::string getequipRandAdd(const Item& itemdata, int lv, int starLv, const std::vector<int>& locklist,
                              std::string_view equipSkill) const;
  // A new piece for slot `buwei`, stored nowhere. None, and logged, when the tables lack the box or such an item.
  Rec<PlayerItemData> CreateOneEquipByBox(int boxid, int buwei, int lv) const;
  // The level of a piece that drops; `kunnan` is 1 on hard.
  int GetEquipLevelByPveLevel(int kunnan, int nowmigongid, int huanjingnandu) const;

 private:
  void Load(std::string_view name);

  std::unique_ptr<TableSet> tables_;
  int loading_ = 0;
};
using IAllConfigController = AllConfigController;

inline IAllConfigController& Tables() { return Service<IAllConfigController>(); }

}  // namespace ember
