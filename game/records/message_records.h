// The player's records, as requests and replies carry them and as they are stored. The order of the fields is that of
// the stored form.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/rec.h"

namespace ember {

// Stored as plain numbers, so these must not be renumbered. Reading a mail adds 2: 1 becomes 3,
// and 2 becomes 4.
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

  // The visitor gets a name and a reference for each field, so it can read the field or fill it. A
  // member that is not listed here is invisible to it, and moving a line changes the order of the
  // stored form.
  template <class V>
  void Fields(V& v) {
    v("userid", userid);
    v("nickName", nickName);
    v("playerLevel", playerLevel);
    v("playerExp", playerExp);
    v("portrait", portrait);
    v("suiChong", suiChong);
    v("money", money);
    v("crystal", crystal);
    v("energy", energy);
    v("equipGoin", equipGoin);
    v("skillPoint", skillPoint);
    v("pveMaxLevel", pveMaxLevel);
    v("battleMoneyMaxLevel", battleMoneyMaxLevel);
    v("battleSkillMaxLevel", battleSkillMaxLevel);
    v("battleExpMaxLevel", battleExpMaxLevel);
    v("battleEquipMaxLevel", battleEquipMaxLevel);
    v("wujinShouhuMaxLevel", wujinShouhuMaxLevel);
    v("wujinPataMaxLevel", wujinPataMaxLevel);
    v("expGoin", expGoin);
  }
};

struct PlayerOneEventDataServer {
  // Numbers are kept as text too: a new day writes "0" into some records and the time, in digits,
  // into that of the tickets.
  std::string eventStr;
  int oneEventId = 0;  // a OneEventEnums value
  // Its use depends on the record: for RuchangjuanNum it counts tickets, and a new day sets that
  // of PlayerPVPData to 10.
  int extend = 0;

  template <class V>
  void Fields(V& v) {
    v("eventStr", eventStr);
    v("oneEventId", oneEventId);
    v("extend", extend);
  }
  // Record 13 holds the gift codes that were redeemed.
  bool IsSecret(std::string_view field) const { return oneEventId == 13 && field == "eventStr"; }
};

struct PlayerBuduiData {
  // This is the id of the first tier and stays the same when the troop reaches a new one; TierOf
  // leads from it to the row to show.
  int buduiId = 0;  // a troop, by its Creature id
  int buduiLevel = 0;
  // HasCardsToUpgrade compares this with the card price of the next level; an equal number is
  // enough.
  int buduiNum = 0;

  template <class V>
  void Fields(V& v) {
    v("buduiId", buduiId);
    v("buduiLevel", buduiLevel);
    v("buduiNum", buduiNum);
  }
};

struct PlayerMailData {
  std::string tittle;
  std::string content;
  std::string award;   // a reward list
  // Two mails made within the same second could not be told apart.
  int createtime = 0;  // seconds since 1970; it also identifies the mail
  // The default 0 is none of the states, so whoever makes a mail has to set one.
  int state = 0;       // a MailState

  template <class V>
  void Fields(V& v) {
    v("tittle", tittle);
    v("content", content);
    v("award", award);
    v("createtime", createtime);
    v("state", state);
  }
};

// There is no id for the single piece: two of the same itemid differ only in the other fields or
// in their place in a list.
struct PlayerItemData {
  int itemid = 0;
  int startlevel = 0;  // its stars
  int level = 0;
  std::string addInfo;  // its rolled attributes
  std::string skill;    // "id+level", or empty
  int lock = 0;         // 1 when locked

  template <class V>
  void Fields(V& v) {
    v("itemid", itemid);
    v("startlevel", startlevel);
    v("level", level);
    v("addInfo", addInfo);
    v("skill", skill);
    v("lock", lock);
  }
};

struct PlayerHeroData {
  // 0 means that the player does not own the hero: he then earns no slot, and no change to his
  // skills is stored.
  int heroId = 0;
  // The stars that SlotNeed asks for as needjinjie.
  int heroRank = 0;
  int heroLv = 0;
  int heroExp = 0;
  int atkup = 0;
  int defup = 0;
  int apup = 0;
  int mpup = 0;
  int upNum = 0;
  std::vector<Rec<PlayerItemData>> equipList;
  // An entry's position is the index of its slot, with the innate skills at the even ones. An id
  // of -1 marks a locked slot and 0 a free one. SettleSkillSlots looks at no more than nine
  // entries.
  std::string skills;  // a skill list

  template <class V>
  void Fields(V& v) {
    v("heroId", heroId);
    v("heroRank", heroRank);
    v("heroLv", heroLv);
    v("heroExp", heroExp);
    v("atkup", atkup);
    v("defup", defup);
    v("apup", apup);
    v("mpup", mpup);
    v("upNum", upNum);
    v("equipList", equipList);
    v("skills", skills);
  }
};

struct PlayerFormationData {
  int formationId = 0;  // 1 main, 2 arena, 3 the arena board's snapshot
  std::string formation;

  template <class V>
  void Fields(V& v) {
    v("formationId", formationId);
    v("formation", formation);
  }
};

struct PlayerSkillData {
  int skillId = 0;
  // When slots are settled, this level replaces the one written in the hero's skills, so a change
  // made only there does not last.
  int level = 0;

  template <class V>
  void Fields(V& v) {
    v("skillId", skillId);
    v("level", level);
  }
};

// One form serves the rows of four rankings and the player's own uploads to them, so a change to a
// field touches them all.
struct HighPlayerData {
  std::string playerName;
  int portraitId = 0;
  int levels = 0;
  int rankLv = 0;
  int64_t playerId = 0;
  std::string playerformation;

  template <class V>
  void Fields(V& v) {
    v("playerName", playerName);
    v("portraitId", portraitId);
    v("levels", levels);
    v("rankLv", rankLv);
    v("playerId", playerId);
    v("playerformation", playerformation);
  }
};

// The flat part that CaptiveData and PlayerPVPData share. It refers to no other record, so those
// two can nest without forming a circle.
struct PlayerPVPBaseData {
  int64_t userId = 0;
  std::string nickName;
  int portraitId = 0;
  int cityId = 0;
  int power = 0;
  int rank = 0;
  int rankLevel = 0;

  template <class V>
  void Fields(V& v) {
    v("userId", userId);
    v("nickName", nickName);
    v("portraitId", portraitId);
    v("cityId", cityId);
    v("power", power);
    v("rank", rank);
    v("rankLevel", rankLevel);
  }
};

struct CaptiveData {
  Rec<PlayerPVPBaseData> playerPVPInfo;
  int addGold = 0;
  int addExp = 0;
  int posId = 0;

  template <class V>
  void Fields(V& v) {
    v("playerPVPInfo", playerPVPInfo);
    v("addGold", addGold);
    v("addExp", addExp);
    v("posId", posId);
  }
};

struct PlayerPVPData {
  Rec<PlayerPVPBaseData> playerPVPInfo;
  // The chain ends here: a CaptiveData holds a PlayerPVPBaseData, which has no suzerain of its
  // own.
  Rec<CaptiveData> suzerain;
  int saveFormation = 0;

  template <class V>
  void Fields(V& v) {
    v("playerPVPInfo", playerPVPInfo);
    v("suzerain", suzerain);
    v("saveFormation", saveFormation);
  }
};

struct PlayerFightReportData {
  std::string tittle;
  std::string content;
  // The name of the player in it lies two records down, through pvpInfo and then playerPVPInfo,
  // and both start out empty.
  Rec<PlayerPVPData> pvpInfo;
  int createtime = 0;
  int state = 0;

  template <class V>
  void Fields(V& v) {
    v("tittle", tittle);
    v("content", content);
    v("pvpInfo", pvpInfo);
    v("createtime", createtime);
    v("state", state);
  }
};

struct PlayerFightData {
  int64_t userId = 0;
  // Heroes and troops have the same types as the player's own stored ones, so a change to those
  // records reaches this one too.
  std::vector<Rec<PlayerHeroData>> heroList;
  std::vector<Rec<PlayerBuduiData>> buduiList;
  std::string nickName;
  int power = 0;
  int rank = 0;
  std::string formation3;

  template <class V>
  void Fields(V& v) {
    v("userId", userId);
    v("heroList", heroList);
    v("buduiList", buduiList);
    v("nickName", nickName);
    v("power", power);
    v("rank", rank);
    v("formation3", formation3);
  }
};

}  // namespace ember
