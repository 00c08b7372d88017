// The requests about the player's own records, each below its reply.
#pragma once

#include <string_view>

#include "engine/base/fields.h"
#include "game/data/award_kinds.h"
#include "game/data/player_records.h"
#include "game/records/message_base.h"

namespace ember {

// Login

struct G2C_LoginGateGame : Response {
  Rec<PlayerBaseDataServer> playerBase;
  std::vector<Rec<PlayerOneEventDataServer>> oneEventList;
  std::vector<Rec<PlayerFormationData>> fromationList;
  // It is 64 bits wide, so unlike the int time that names a mail in an award request it does not
  // turn negative in 2038.
  int64_t serverTime = 0;
  bool isKuaTian = false;  // the login made the day refresh
};
// It has no members: the login sends no data of its own, and everything that differs between
// players is in the reply.
struct C2G_LoginGateGame : RequestFor<G2C_LoginGateGame, 137> {};

struct G2C_CreateRole : Response {
  Rec<PlayerBaseDataServer> playerBase;
  int64_t serverTime = 0;
};
struct C2G_CreateRole : RequestFor<G2C_CreateRole, 139> {
  Rec<PlayerBaseDataServer> playerBase;
  std::vector<Rec<PlayerOneEventDataServer>> oneEventList;
  // Each request here that has members lists all of them in EMBER_FIELDS, while no reply lists
  // any. A member added to a request belongs in its list too.
  EMBER_FIELDS(playerBase, oneEventList)
};

struct G2C_GetResTime : Response {
  Rec<PlayerBaseDataServer> playerBase;
  bool isKuaTian = false;         // the poll made the day refresh
  std::vector<int> weeklyResets;  // the one-event records whose score it has cleared
};
struct C2G_GetResTime : RequestFor<G2C_GetResTime, 181> {};

struct G2C_HeartBeat : Response {};
struct C2G_HeartBeat : RequestFor<G2C_HeartBeat, 201> {};

// Lists

struct G2C_GetHeroList : Response {
  std::vector<Rec<PlayerHeroData>> heroList;
};
struct C2G_GetHeroList : RequestFor<G2C_GetHeroList, 141> {};

struct G2C_UpdateHeroList : Response {};
struct C2G_UpdateHeroList : RequestFor<G2C_UpdateHeroList, 143> {
  std::vector<Rec<PlayerHeroData>> heroList;
  EMBER_FIELDS(heroList)
};

struct G2C_DelHeroList : Response {};
struct C2G_DelHeroList : RequestFor<G2C_DelHeroList, 145> {
  std::vector<Rec<PlayerHeroData>> heroList;
  EMBER_FIELDS(heroList)
};

struct G2C_GetFromationList : Response {
  std::vector<Rec<PlayerFormationData>> formationList;
};
struct C2G_GetFromationList : RequestFor<G2C_GetFromationList, 147> {};

struct G2C_UpdateFromationList : Response {};
struct C2G_UpdateFromationList : RequestFor<G2C_UpdateFromationList, 149> {
  std::vector<Rec<PlayerFormationData>> formationList;
  EMBER_FIELDS(formationList)
};

struct G2C_GetSkillList : Response {
  std::vector<Rec<PlayerSkillData>> skillList;
};
struct C2G_GetSkillList : RequestFor<G2C_GetSkillList, 151> {};

struct G2C_UpdateSkillList : Response {};
struct C2G_UpdateSkillList : RequestFor<G2C_UpdateSkillList, 153> {
  std::vector<Rec<PlayerSkillData>> skillList;
  EMBER_FIELDS(skillList)
};

struct G2C_GetBuduiList : Response {
  std::vector<Rec<PlayerBuduiData>> buduiList;
};
struct C2G_GetBuduiList : RequestFor<G2C_GetBuduiList, 155> {};

struct G2C_UpdateBuduiList : Response {};
struct C2G_UpdateBuduiList : RequestFor<G2C_UpdateBuduiList, 157> {
  std::vector<Rec<PlayerBuduiData>> buduiList;
  EMBER_FIELDS(buduiList)
};

struct G2C_GetItemList : Response {
  std::vector<Rec<PlayerItemData>> itemList;
};
struct C2G_GetItemList : RequestFor<G2C_GetItemList, 163> {};

struct G2C_UpdateItemOne : Response {};
struct C2G_UpdateItemOne : RequestFor<G2C_UpdateItemOne, 165> {
  // The piece as it is to be stored. It overwrites the stored piece that matches it as a whole, or
  // joins the bag when none does. An itemid below 1 is refused.
  Rec<PlayerItemData> itemInfo;
  // The addInfo before the change; with itemid and level it finds the stored piece. Empty means
  // that only the lock was switched: the service then compares with the piece as sent and prefers
  // one whose lock is the opposite.
  std::string oldAddInfo;
  EMBER_FIELDS(itemInfo, oldAddInfo)
};

struct G2C_UpdateItemList : Response {};
// This adds and never overwrites: the handler appends a new record for each piece without looking
// for an equal one, so sending the same list twice puts the pieces into the bag twice.
struct C2G_UpdateItemList : RequestFor<G2C_UpdateItemList, 167> {
  std::vector<Rec<PlayerItemData>> itemList;
  EMBER_FIELDS(itemList)
};

struct G2C_DelItemList : Response {
  // The balance after the sale. It is set only when isAddgold was sent; otherwise it stays 0 and
  // says nothing about the player's money.
  int playerMoney = 0;
};
struct C2G_DelItemList : RequestFor<G2C_DelItemList, 169> {
  // Each entry takes at most one stored piece out of the bag, so two equal pieces need two
  // entries. Among equal pieces the one with the same skill and lock goes first.
  std::vector<Rec<PlayerItemData>> itemList;
  bool isAddgold = false;   // the pieces are sold
  // The bag is then left alone. With isAddgold the request only adds money; with neither flag it
  // only removes the pieces.
  bool neverInBag = false;  // they are sold as they are won
  EMBER_FIELDS(itemList, isAddgold, neverInBag)
};

struct G2C_UpdateOneEvent : Response {};
struct C2G_UpdateOneEvent : RequestFor<G2C_UpdateOneEvent, 173> {
  std::vector<Rec<PlayerOneEventDataServer>> oneEventList;
  EMBER_FIELDS(oneEventList)
};

struct G2C_GetMailList : Response {
  std::vector<Rec<PlayerMailData>> mailList;
};
struct C2G_GetMailList : RequestFor<G2C_GetMailList, 175> {};

struct G2C_UpdateMail : Response {};
struct C2G_UpdateMail : RequestFor<G2C_UpdateMail, 177> {
  Rec<PlayerMailData> mail;
  EMBER_FIELDS(mail)
};

struct G2C_DelMail : Response {};
struct C2G_DelMail : RequestFor<G2C_DelMail, 179> {
  Rec<PlayerMailData> mail;
  EMBER_FIELDS(mail)
};

// The base record

struct TroopCards {
  int buduiId = 0;
  int count = 0;
};

struct G2C_GetAwardByConfig : Response {
  Rec<PlayerBaseDataServer> playerBase;
  std::vector<int> skillList;  // granted, in order
  // Filled only when clearing the first campaign level puts a troop into the main formation. It
  // then holds the whole list, including formations that did not change; empty means that the
  // award touched none.
  std::vector<Rec<PlayerFormationData>> formationList;
  std::vector<TroopCards> troopCards;  // granted, in order
  // True exactly when troopCards has entries.
  bool troopsGranted = false;
  // It says only that heroes were granted, not which; unlike skills and troops they are not listed
  // in this reply.
  bool heroesGranted = false;
};
struct C2G_GetAwardByConfig : RequestFor<G2C_GetAwardByConfig, 183> {
  // It picks the rule, and with it the meaning of the two numbers below.
  ConfigGetAward type{};
  // For Sign it is the position in the list of days, for ShopAward the fund track, for
  // PassDadiAward the damage, and for many other kinds the id of a table row.
  int awardId = 0;
  // A choice within the kind. For Renwu, 1 grants the mission's reward and 2 the chapter's; for
  // PveTonguan, 1 adds the three-star reward and -1 marks a sweep; for ShopAward it is the step,
  // counted from 0.
  int oherID = 0;
  EMBER_FIELDS(type, awardId, oherID)
};

struct G2C_AddGoldOrGem : Response {
  Rec<PlayerBaseDataServer> playerBase;
};
struct C2G_AddGoldOrGem : RequestFor<G2C_AddGoldOrGem, 185> {
  int goldNum = 0;
  int gemNum = 0;
  EMBER_FIELDS(goldNum, gemNum)
};

struct G2C_ChangeExpGoin : Response {
  Rec<PlayerBaseDataServer> playerBase;
  int upHeroLv = 0;
  int upHeroExp = 0;
};
struct C2G_ChangeExpGoin : RequestFor<G2C_ChangeExpGoin, 187> {
  int type = 0;
  int nowHeroLv = 0;
  int nowHeroExp = 0;
  EMBER_FIELDS(type, nowHeroLv, nowHeroExp)
};

struct G2C_ChangeOtherHuoBi : Response {
  Rec<PlayerBaseDataServer> playerBase;
};
struct C2G_ChangeOtherHuoBi : RequestFor<G2C_ChangeOtherHuoBi, 189> {
  int skillPoint = 0;
  int energy = 0;
  EMBER_FIELDS(skillPoint, energy)
};

struct G2C_ChangeIcon : Response {
  Rec<PlayerBaseDataServer> playerBase;
};
struct C2G_ChangeIcon : RequestFor<G2C_ChangeIcon, 191> {
  int portrait = 0;
  int suiChong = 0;
  EMBER_FIELDS(portrait, suiChong)
};

struct G2C_UpdatePlayerBaseData : Response {};
struct C2G_UpdatePlayerBaseData : RequestFor<G2C_UpdatePlayerBaseData, 193> {
  Rec<PlayerBaseDataServer> playerBase;
  EMBER_FIELDS(playerBase)
};

struct G2C_GetExchange : Response {
  std::string award;
  std::string exchangeCode;
  Rec<PlayerBaseDataServer> playerBase;
};
struct C2G_GetExchange : RequestFor<G2C_GetExchange, 195> {
  // IsSecret knows this member by its name as text. Renaming it here and in EMBER_FIELDS without
  // changing that text would end its treatment as a secret.
  std::string exchangeCode;
  EMBER_FIELDS(exchangeCode)
  bool IsSecret(std::string_view field) const { return field == "exchangeCode"; }
};

}  // namespace ember
