// The player's records, as requests and replies carry them and as they are stored. The order of the fields is that of
// the stored form.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/rec.h"

namespace ember {

// What one request can add.
inline constexpr int kMostGoldAtOnce = 1500, kMostGemsAtOnce = 20;

enum MailState { kMailUnread = 1, kMailUnreadWithGift = 2, kMailRead = 3, kMailReadWithGift = 4 };

struct PlayerBaseDataServer {
  int64_t userid = 0;
  std::string nickName;
  int playerLevel = 0;
  int playerExp = 0;
  int portrait = 0;
  int suiChong = 0;  // the follower
  int money = 0;
  int crystal = 0;  // gems
  int energy = 0;
  int equipGoin = 0;  // equipment currency
  int skillPoint = 0;
  int pveMaxLevel = 0;  // the next campaign level to beat
  int battleMoneyMaxLevel = 0;
  int battleSkillMaxLevel = 0;
  int battleExpMaxLevel = 0;
  int battleEquipMaxLevel = 0;
  int wujinShouhuMaxLevel = 0;
  int wujinPataMaxLevel = 0;
  int expGoin = 0;  // experience for heroes

  EMBER_FIELDS(userid, nickName, playerLevel, playerExp, portrait, suiChong, money, crystal, energy, equipGoin,
               skillPoint, pveMaxLevel, battleMoneyMaxLevel, battleSkillMaxLevel, battleExpMaxLevel,
               battleEquipMaxLevel, wujinShouhuMaxLevel, wujinPataMaxLevel, expGoin)
};

struct PlayerOneEventDataServer {
  std::string eventStr;
  int oneEventId = 0;  // a OneEventEnums value
  int extend = 0;

  EMBER_FIELDS(eventStr, oneEventId, extend)
  // Record 13 holds the gift codes that were redeemed.
  bool IsSecret(std::string_view field) const { return oneEventId == 13 && field == "eventStr"; }
};

struct PlayerBuduiData {
  int buduiId = 0;  // a troop, by its Creature id
  int buduiLevel = 0;
  int buduiNum = 0;

  EMBER_FIELDS(buduiId, buduiLevel, buduiNum)
};

struct PlayerMailData {
  std::string tittle;
  std::string content;
  std::string award;   // a reward list
  int createtime = 0;  // seconds since 1970; it also identifies the mail
  int state = 0;       // a MailState

  bool IsUnread() const { return state == kMailUnread || state == kMailUnreadWithGift; }
  EMBER_FIELDS(tittle, content, award, createtime, state)
};

struct PlayerItemData {
  int itemid = 0;
  int startlevel = 0;  // its stars
  int level = 0;
  std::string addInfo;  // its rolled attributes
  std::string skill;    // "id+level", or empty
  int lock = 0;         // 1 when locked

  EMBER_FIELDS(itemid, startlevel, level, addInfo, skill, lock)
};

struct PlayerHeroData {
  int heroId = 0;
  int heroRank = 0;
  int heroLv = 0;
  int heroExp = 0;
  int atkup = 0;
  int defup = 0;
  int apup = 0;
  int mpup = 0;
  int upNum = 0;
  std::vector<Rec<PlayerItemData>> equipList;
  std::string skills;  // a skill list

  EMBER_FIELDS(heroId, heroRank, heroLv, heroExp, atkup, defup, apup, mpup, upNum, equipList, skills)
};

struct PlayerFormationData {
  int formationId = 0;  // 1 main, 2 arena, 3 the arena board's snapshot
  std::string formation;

  EMBER_FIELDS(formationId, formation)
};

struct PlayerSkillData {
  int skillId = 0;
  int level = 0;

  EMBER_FIELDS(skillId, level)
};

struct HighPlayerData {
  std::string playerName;
  int portraitId = 0;
  int levels = 0;
  int rankLv = 0;
  int64_t playerId = 0;
  std::string playerformation;

  EMBER_FIELDS(playerName, portraitId, levels, rankLv, playerId, playerformation)
};

struct PlayerPVPBaseData {
  int64_t userId = 0;
  std::string nickName;
  int portraitId = 0;
  int cityId = 0;
  int power = 0;
  int rank = 0;
  int rankLevel = 0;

  EMBER_FIELDS(userId, nickName, portraitId, cityId, power, rank, rankLevel)
};

struct CaptiveData {
  Rec<PlayerPVPBaseData> playerPVPInfo;
  int addGold = 0;
  int addExp = 0;
  int posId = 0;

  EMBER_FIELDS(playerPVPInfo, addGold, addExp, posId)
};

struct PlayerPVPData {
  Rec<PlayerPVPBaseData> playerPVPInfo;
  Rec<CaptiveData> suzerain;
  int saveFormation = 0;

  EMBER_FIELDS(playerPVPInfo, suzerain, saveFormation)
};

struct PlayerFightReportData {
  std::string tittle;
  std::string content;
  Rec<PlayerPVPData> pvpInfo;
  int createtime = 0;
  int state = 0;

  EMBER_FIELDS(tittle, content, pvpInfo, createtime, state)
};

struct PlayerFightData {
  int64_t userId = 0;
  std::vector<Rec<PlayerHeroData>> heroList;
  std::vector<Rec<PlayerBuduiData>> buduiList;
  std::string nickName;
  int power = 0;
  int rank = 0;
  std::string formation3;

  EMBER_FIELDS(userId, heroList, buduiList, nickName, power, rank, formation3)
};

}  // namespace ember
