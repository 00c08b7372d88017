// The nine families in which the player's records are stored, each as one text under its name. Names and order of the
// members are those of the stored form: changing them makes existing saves unreadable.
#pragma once

#include <optional>
#include <string_view>
#include <tuple>

#include "game/records/message_records.h"

namespace ember {

struct PlayerBaseInfo {
  static constexpr std::string_view kName = "PlayerBaseInfo";
  int64_t Userid = 0;
  std::optional<std::string> NickName;
  int PlayerLevel = 0;
  int PlayerExp = 0;
  int Portrait = 0;
  int Money = 0;
  int Crystal = 0;
  int EquipGoin = 0;
  int Energy = 0;
  int ExpGoin = 0;
  int SkillPoint = 0;
  int SuiChong = 0;
  int pveMaxLevel = 0;
  int BattleMoneyMaxLevel = 0;
  int BattleSkillMaxLevel = 0;
  int BattleExpMaxLevel = 0;
  int BattleEquipMaxLevel = 0;
  int WujinShouhuMaxLevel = 0;
  int WujinPataMaxLevel = 0;

  template <class V>
  void Fields(V& v) {
    v("Userid", Userid);
    v("NickName", NickName);
    v("PlayerLevel", PlayerLevel);
    v("PlayerExp", PlayerExp);
    v("Portrait", Portrait);
    v("Money", Money);
    v("Crystal", Crystal);
    v("EquipGoin", EquipGoin);
    v("Energy", Energy);
    v("ExpGoin", ExpGoin);
    v("SkillPoint", SkillPoint);
    v("SuiChong", SuiChong);
    v("pveMaxLevel", pveMaxLevel);
    v("BattleMoneyMaxLevel", BattleMoneyMaxLevel);
    v("BattleSkillMaxLevel", BattleSkillMaxLevel);
    v("BattleExpMaxLevel", BattleExpMaxLevel);
    v("BattleEquipMaxLevel", BattleEquipMaxLevel);
    v("WujinShouhuMaxLevel", WujinShouhuMaxLevel);
    v("WujinPataMaxLevel", WujinPataMaxLevel);
  }
};

struct PlayerOneEventInfo {
  static constexpr std::string_view kName = "PlayerOneEventInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerOneEventDataServer>> OneList;

  template <class V>
  void Fields(V& v) {
    v("PlayerId", PlayerId);
    v("OneList", OneList);
  }
};

struct PlayerFormationInfo {
  static constexpr std::string_view kName = "PlayerFormationInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerFormationData>> FormationList;

  template <class V>
  void Fields(V& v) {
    v("PlayerId", PlayerId);
    v("FormationList", FormationList);
  }
};

struct PlayerHeroInfo {
  static constexpr std::string_view kName = "PlayerHeroInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerHeroData>> HeroList;

  template <class V>
  void Fields(V& v) {
    v("PlayerId", PlayerId);
    v("HeroList", HeroList);
  }
};

struct PlayerItemInfo {
  static constexpr std::string_view kName = "PlayerItemInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerItemData>> ItemList;

  template <class V>
  void Fields(V& v) {
    v("PlayerId", PlayerId);
    v("ItemList", ItemList);
  }
};

struct PlayerMailInfo {
  static constexpr std::string_view kName = "PlayerMailInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerMailData>> MailList;

  template <class V>
  void Fields(V& v) {
    v("PlayerId", PlayerId);
    v("MailList", MailList);
  }
};

struct PlayerBuduiInfo {
  static constexpr std::string_view kName = "PlayerBuduiInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerBuduiData>> BuduiList;

  template <class V>
  void Fields(V& v) {
    v("PlayerId", PlayerId);
    v("BuduiList", BuduiList);
  }
};

struct PlayerSkillsInfo {
  static constexpr std::string_view kName = "PlayerSkillsInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerSkillData>> SkillList;

  template <class V>
  void Fields(V& v) {
    v("PlayerId", PlayerId);
    v("SkillList", SkillList);
  }
};

// The player's arena card. A change of portrait makes it too: the player has joined only when CityId is above 0.
struct PlayerPVPInfo {
  static constexpr std::string_view kName = "PlayerPVPInfo";
  int64_t UserId = 0;
  std::optional<std::string> NickName;
  int CityId = 0;
  int PortraitId = 0;
  int Power = 0;
  int Rank = 0;
  int RankLevel = 0;
  Rec<CaptiveData> SuzerainInfo;
  std::vector<Rec<CaptiveData>> CaptiveList;
  std::vector<Rec<PlayerPVPData>> NeighborList;
  int SaveFormation = 0;

  template <class V>
  void Fields(V& v) {
    v("UserId", UserId);
    v("NickName", NickName);
    v("CityId", CityId);
    v("PortraitId", PortraitId);
    v("Power", Power);
    v("Rank", Rank);
    v("RankLevel", RankLevel);
    v("SuzerainInfo", SuzerainInfo);
    v("CaptiveList", CaptiveList);
    v("NeighborList", NeighborList);
    v("SaveFormation", SaveFormation);
  }
};

using AllFamilies = std::tuple<PlayerBaseInfo, PlayerOneEventInfo, PlayerFormationInfo, PlayerHeroInfo, PlayerItemInfo,
                               PlayerMailInfo, PlayerBuduiInfo, PlayerSkillsInfo, PlayerPVPInfo>;

}  // namespace ember
