// The client's copy of the player's records. Replies fill it; screens read it, change a record in place and hand it to
// an operation that sends. Those store first, then start a request without waiting, and never undo the change. Records
// are shared: whoever holds one sees later changes.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/date.h"
#include "engine/base/ordered_map.h"
#include "game/core/locator.h"
#include "game/data/model_records.h"
#include "game/data/tables/equip_add_type.h"

namespace ember {

struct Mission;

template <class Record>
using Records = std::vector<Rec<Record>>;
template <class Record>
using RecordsById = OrderedMap<int, Rec<Record>>;

inline constexpr size_t kBagLimit = 50;

enum MissionType { kChapterMissions = 1, kAchievements = 2, kDailyMissions = 3 };
enum MissionState { kMissionOpen = 0, kMissionComplete = 1, kMissionClaimed = 2 };

struct MissionEntries {
  std::string display;  // "id+progress+target+state"
  std::string stored;   // "id+progress+state"
};

class PlayerDataController : public IFController {
 public:
  Rec<ember::PlayerBaseData> PlayerBaseData;     // none until login
  Rec<HighPlayerData> _highPlayerData;           // the player's own entry of the guard war; none until it is needed
  Rec<HighPlayerData> _wujinpatahighPlayerData;  // and of the tower
  Rec<PlayerPVPData> _PlayerPvpData;
  std::string ServerToken, ServerAddress;
  int64_t LoginTime = 0;

  // The game's clock: the service's time at login plus the steady seconds since.

  // Sets LoginTime, and notes the moment.
  void StartClock(int64_t serverTime);
  int NowServerTime() const;
  // In the device's zone, without summer time.
  Date GetNowDateTime() const;

  // One-event records

  RecordsById<PlayerOneEventData>& GetOneEventData() { return oneEvents_; }
  Rec<PlayerOneEventData> GetFindOneEventData(int id) const;
  void SetSingOneEventDataDict(Rec<PlayerOneEventData> record);
  // Also gives the two lists of three-star marks an entry for every level.
  void SetOneEventDataIoacl(const Records<PlayerOneEventData>& records);
  // These two send. A record with an empty text never reaches the service.
  void SingerUpDatePlayerOneEventServerDict(const Records<PlayerOneEventData>& records);
  void CreateOneEvent(int id, int extend, std::string text);

  bool CheckExchanged(std::string_view code) const;
  // Sends.
  void AddExchanged(const std::string& code);
  // Asks the service to redeem it.
  void CheckExchangeCode(std::string code) const;
  // Spends one attempt of a daily mode, and sends.
  void huodongkouchishu(int index);

  // Heroes (army.cpp)

  RecordsById<PlayerHeroData>& GetIPlayerHeroDict() { return heroes_; }
  // For a hero that is not owned: an empty record, whose heroId is 0.
  Rec<PlayerHeroData> GetPlayerHeroDataByID(int heroId) const;
  // The one of the highest level, or none.
  Rec<PlayerHeroData> PlayerMaxHeroData() const;
  int GetHeroMaxlevel() const { return PlayerBaseData->PlayerLevel; }
  // How many have at least the quality that the mission names.
  int HuoDeHeroQualityNum(const Mission& mission) const;
  // Those whom the tables lack are left out, and stay in the store; the same holds for troops.
  void SetIPlayerHeroDict(const Records<PlayerHeroData>& heroes);
  void ChangePlayerHeroData(Rec<PlayerHeroData> hero);
  // An owned hero stays as he is.
  Rec<PlayerHeroData> CreatePlayerHeroData(int heroId, int rank, int level, int upNum, std::string skills);
  // These four send.
  void AddPlayerHeroDatasServer(const Records<PlayerHeroData>& heroes);
  Rec<PlayerHeroData> GetExpPlayerHeroData(Rec<PlayerHeroData> hero, int experience);
  Rec<PlayerHeroData> ExpHeroUp(Rec<PlayerHeroData> hero);
  void ChangerPlayerSkillStr(Rec<PlayerHeroData> hero, int index, int skillId, int level);

  // Opens the level-up popup if this experience, or with 0 that of the reward list, would raise the player's level.
  void ShowPlayerLevelUPByAward(std::string_view rewards, int experience = 0) const;

  // Troops, skill books and bonds (army.cpp)

  RecordsById<PlayerBuduiData>& GetPlayerBuduiDict() { return troops_; }
  // For a troop that is not owned: a record of level 1, whose buduiId is 0.
  Rec<PlayerBuduiData> GeBuduiDataById(int troopId) const;
  void SetPlayerBuduiDataServerDict(const Records<PlayerBuduiData>& troops);
  // Whoever holds a replaced record sees the new values too.
  void UpDataLocalPlayerBuduiDataList(const Records<PlayerBuduiData>& troops);
  // Sends.
  void UpDataServerPlayerBuduiDataList(const Records<PlayerBuduiData>& troops);

  RecordsById<PlayerSkillData>& GetPlayerSkillBookDataList() { return skillBooks_; }
  void SetChangerPlayerSkillBookDataDict(const Records<PlayerSkillData>& books);
  // Those that no hero carries, the best first.
  Records<PlayerSkillData> GetPlayerSkillBookDataOutHave() const;
  // The bonds that the player may use, by their DoSkill.
  std::vector<int> GetUnlockSkillList() const;

  // The bag (bag.cpp). Each piece that is handed in stands for exactly one, however many equal ones there are.

  // Replaces the bag. Pieces without a row in the tables are left out, and stay in the store.
  void GetServerPlayerItemData(Records<PlayerItemData> items);
  // Sorted for showing.
  Records<PlayerItemData> ReturePlayerItemList() const;
  bool isMaxPlayItemData() const;
  void UpDatePlayerItemDataLoacl(Rec<PlayerItemData> item) { bag_.push_back(std::move(item)); }
  // These three send. After lock, star-up or re-roll of the bag's record; `oldAddInfo` is empty unless that changed.
  void UpDataServerPlayerItemDataOne(Rec<PlayerItemData> item, std::string oldAddInfo);
  // New pieces, and those that a hero takes off.
  void UpDataServerPlayerItemDataList(const Records<PlayerItemData>& items);
  // `neverInBag`: won pieces that are sold at once.
  void DeleteChangPlayerItemData(bool sell, const Records<PlayerItemData>& items, bool neverInBag = false);

  // Formations (formations.cpp), by FormationId. Whatever ends in "Server" sends, and so does the default.

  RecordsById<PlayerFormationData>& GetFormationDatasDict() { return formations_; }
  void AddFormationDataDict(Rec<PlayerFormationData> formation);
  void SavePlayerFormationDict(const Records<PlayerFormationData>& formations);
  void CreateFormationData(int formationId, std::string text);
  void AddPlayerFormationDataServer(const Records<PlayerFormationData>& formations) const;
  void AddFormationDataPlayerHeroServer(int slot, int formationId, int heroId);
  void AddFormationDataTroopsServer(int slot, int formationId, int troopId);
  void AddFormationDataSkillGroupServer(int slot, int formationId, int skillGroupId);
  void SetDefaultFormationData();
  Records<PlayerHeroData> GetPlayerHeroWithoutFormationList(int formationId) const;
  bool IsChangFormationDatasHero(const PlayerHeroData& hero) const;
  // The heroes of whom that is not true.
  Records<PlayerHeroData> GetPlayerHeroDataJueXingList() const;
  // The troops that may fill this slot, sorted for showing.
  Records<PlayerBuduiData> GetCanUpBuduiList(int formationId, int slot) const;

  // Missions (missions.cpp, mission_kinds.cpp)

  // Brings the current group of a MissionType up to date, counting `increment` for those of this sub-type (-1: none).
  // Gives the display entries: complete, then open, then claimed. Sends unless `queryOnly`.
  std::vector<std::string> MissionListStr(int type, int subType, int increment, bool queryOnly);
  // Sets a mission's state, and sends.
  void ChangTaskOneEvent(int missionId, int state);
  // The stored entries by mission id.
  OrderedMap<int, std::string> missionsOneEvetStrDict();
  MissionEntries RefureCommonTaskTypeOneEvet(const Mission& mission, const OrderedMap<int, std::string>& stored,
                                             int increment);
  static MissionEntries GetWanChengStrs(int state, int value, const Mission& mission, int storedProgress);
  static int GetWanChengNum(int state, int value, const Mission& mission);
  // How far the player has come in a sub-type; 0 for those that are counted. The target has no meaning.
  int MissionCompete(int subType, int useId, int target = 0);
  // Opens the screen where missions of this sub-type are done.
  void RefureCommonTaskTypeOneEvet(int subType, int useId) const;

  // Power (power.cpp)

  // A stat at a level, with added points and the factor of a rank.
  static float SetCretureSingleCalculatedValue(float base, float growth, float level, float points, int rank);
  // What the worn pieces give of one attribute.
  static float SetPlayerHeroEquipDataNumType(const Records<PlayerItemData>& equipment, EquipAddType type);
  float CalculateHeroPower(const PlayerHeroData& hero) const;
  // Of a formation string, and of a snapshot of the arena board.
  int CalculatePlayerPVPPower(std::string_view formation) const;
  int NewCalculatePlayerPVPPower(std::string_view snapshot) const;
  // For a player who joins the arena; his main formation becomes that of the arena. Sends nothing.
  Rec<PlayerPVPData> CrateNewPlayerPvpData();

  // Mail, arena and rankings (rankings.cpp). A ranking is listed by rising place.

  Records<PlayerMailData>& GetPlayerMailList() { return mail_; }
  void SavePlayerMailDict(Records<PlayerMailData> mail) { mail_ = std::move(mail); }
  Records<PlayerFightReportData>& GetPlayerFightReportList() { return fightReports_; }
  void SavePlayerFightReportDict(Records<PlayerFightReportData> reports) { fightReports_ = std::move(reports); }
  Records<CaptiveData>& GetCaptiveList() { return captives_; }
  void SetCaptiveList(Records<CaptiveData> captives) { captives_ = std::move(captives); }
  Records<PlayerPVPData>& GetNeighborList() { return neighbours_; }
  void SetNeighborList(Records<PlayerPVPData> neighbours) { neighbours_ = std::move(neighbours); }
  OrderedMap<int64_t, Rec<FightInfo>>& GetLocalPlayerFightDataDict() { return opponents_; }

  // Guard war
  Records<HighPlayerData> GetShouHuPlayerDataList() const;
  void SetHighPlayerDataDict(Rec<HighPlayerData> entry);
  void SetHighPlayerDataListDict(const Records<HighPlayerData>& entries);
  void AddHighPlayerDataServer(int score, std::string formation);
  // Mechanical guard war
  Records<HighPlayerData> GetJiXieShouHuPlayerDataList() const;
  void SetJiXieHighPlayerDataListDict(const Records<HighPlayerData>& entries);
  void AddJixieHighPlayerDataServer(int score, std::string formation) const;
  // Endless tower
  Records<HighPlayerData> GetPataPlayerDataList() const;
  void SetWujinpataHighPlayerDataListDict(const Records<HighPlayerData>& entries);
  void AddWujinpataDataServer(int score, std::string formation);
  void SetWujinpataFormation(std::string formation);
  // Arena
  Records<HighPlayerData> GetPVPPaihangbangDataList() const;
  void SetPvpHighPlayerDataListDict(const Records<HighPlayerData>& entries);

 private:
  using Ranking = OrderedMap<int64_t, Rec<HighPlayerData>>;

  RecordsById<PlayerOneEventData> oneEvents_;
  RecordsById<PlayerHeroData> heroes_;
  RecordsById<PlayerBuduiData> troops_;
  RecordsById<PlayerSkillData> skillBooks_;
  RecordsById<PlayerFormationData> formations_;
  Records<PlayerItemData> bag_;
  Records<PlayerMailData> mail_;
  Records<PlayerFightReportData> fightReports_;
  Records<CaptiveData> captives_;
  Records<PlayerPVPData> neighbours_;
  OrderedMap<int64_t, Rec<FightInfo>> opponents_;
  Ranking guardRanking_, machineRanking_, towerRanking_, arenaRanking_;
};
using IPlayerDataController = PlayerDataController;

inline IPlayerDataController& Player() { return Service<IPlayerDataController>(); }

}  // namespace ember
