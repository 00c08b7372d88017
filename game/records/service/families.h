// The nine families in which the player's records are stored, each as one text under its name. Names and order of the
// members are those of the stored form: changing them makes existing saves unreadable.
#pragma once

#include <optional>
#include <string_view>
#include <tuple>

#include "engine/base/fields.h"
#include "game/data/player_records.h"

namespace ember {

// A new number must be paired in kTwins of base_record.cpp too, or messages leave it out.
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
  // A new day lifts it to at least 6 before the daily grants are added.
  int Energy = 0;
  // Pays for hero levels. ChangeExpGoin reckons in 64 bits and clamps the result, so the sum with
  // a hero's own experience cannot overflow.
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

  EMBER_FIELDS(Userid, NickName, PlayerLevel, PlayerExp, Portrait, Money, Crystal, EquipGoin, Energy, ExpGoin,
               SkillPoint, SuiChong, pveMaxLevel, BattleMoneyMaxLevel, BattleSkillMaxLevel, BattleExpMaxLevel,
               BattleEquipMaxLevel, WujinShouhuMaxLevel, WujinPataMaxLevel)
};

// What eventStr and extend of a record hold depends on its oneEventId: for the tickets a refresh
// time and a count. A poll or an update refuses an empty list as bad data.
struct PlayerOneEventInfo {
  static constexpr std::string_view kName = "PlayerOneEventInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerOneEventDataServer>> OneList;

  EMBER_FIELDS(PlayerId, OneList)
};

struct PlayerFormationInfo {
  static constexpr std::string_view kName = "PlayerFormationInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerFormationData>> FormationList;

  EMBER_FIELDS(PlayerId, FormationList)
};

struct PlayerHeroInfo {
  static constexpr std::string_view kName = "PlayerHeroInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerHeroData>> HeroList;

  EMBER_FIELDS(PlayerId, HeroList)
};

// Some handlers load it only to see whether it can be read, before they change something whose
// pieces belong here.
struct PlayerItemInfo {
  static constexpr std::string_view kName = "PlayerItemInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerItemData>> ItemList;

  EMBER_FIELDS(PlayerId, ItemList)
};

// Mail is found by what it holds: a change of state goes by createtime, award and tittle, a
// deletion by createtime and state.
struct PlayerMailInfo {
  static constexpr std::string_view kName = "PlayerMailInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerMailData>> MailList;

  EMBER_FIELDS(PlayerId, MailList)
};

struct PlayerBuduiInfo {
  static constexpr std::string_view kName = "PlayerBuduiInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerBuduiData>> BuduiList;

  EMBER_FIELDS(PlayerId, BuduiList)
};

// ChangeOtherHuoBi loads it before it takes skill points, so that a damaged list refuses the
// request and the points are kept.
struct PlayerSkillsInfo {
  static constexpr std::string_view kName = "PlayerSkillsInfo";
  int64_t PlayerId = 0;
  std::vector<Rec<PlayerSkillData>> SkillList;

  EMBER_FIELDS(PlayerId, SkillList)
};

// The player's arena card. A change of portrait makes it too: the player has joined only when CityId is above 0.
struct PlayerPVPInfo {
  static constexpr std::string_view kName = "PlayerPVPInfo";
  int64_t UserId = 0;
  std::optional<std::string> NickName;
  int CityId = 0;
  // ChangeIcon sets it in the same draft as Portrait of the base record, so that both change
  // together.
  int PortraitId = 0;
  int Power = 0;
  int Rank = 0;
  int RankLevel = 0;
  Rec<CaptiveData> SuzerainInfo;
  std::vector<Rec<CaptiveData>> CaptiveList;
  std::vector<Rec<PlayerPVPData>> NeighborList;
  int SaveFormation = 0;

  EMBER_FIELDS(UserId, NickName, CityId, PortraitId, Power, Rank, RankLevel, SuzerainInfo, CaptiveList, NeighborList,
               SaveFormation)
};

using AllFamilies = std::tuple<PlayerBaseInfo, PlayerOneEventInfo, PlayerFormationInfo, PlayerHeroInfo, PlayerItemInfo,
                               PlayerMailInfo, PlayerBuduiInfo, PlayerSkillsInfo, PlayerPVPInfo>;

}  // namespace ember
