// What an award request asks for. Each comment says what the request's two numbers mean: `awardId`; `oherID`.
#pragma once

namespace ember {

enum class ConfigGetAward {
  Gem100 = 1,              // the price of resetting a hero's attribute points
  Renwu = 2,               // mission; 1 its reward, 2 its chapter reward
  BuduiCost = 3,           // troop to upgrade
  Sign = 4,                // day of the sign-in, from 0
  HuodongTongguan = 5,     // has no rule
  Mail = 6,                // the mail's createtime
  OTherTonguan = 7,        // dungeon level
  ChouTroop = 8,           // draw type 1 to 3; 1 gold, 2 gems
  EquipFix = 9,            // GlobalSet row 1009 or 1010; locked attributes, or the new star level
  PveTonguan = 10,         // campaign level; 1 with three stars, -1 a sweep
  ShouhuTonguan = 11,      // has no rule
  GlobaSet = 12,           // GlobalSet row of a price; 1 gold, 2 gems
  HeroUp = 13,             // hero; 0 to buy it, else its new rank
  BuyKing = 14,            // portrait
  UnlockSkill = 15,        // has no rule
  ShenyuanTongguan = 16,   // tower level; floors reached, -1 or -2 for all
  WujinShouhu = 17,        // guard level; waves reached, -1 or -2 for all
  XunlianchangAward = 18,  // what the training ground has gathered
  ShopAward = 19,          // fund track 1 to 3 or 301 to 306; step, from 0
  BuyEnery = 20,           // energy for gems
  ShopBuy = 21,            // Shop row
  MissionLeader = 22,      // guided mission
  PveKNTonguan = 23,       // hard campaign level; 1 with three stars
  RMBAward = 24,           // RmbAward row
  GuoQingAward = 25,       // day of the national-day sign-in, from 0
  PassDadiAward = 26,      // a count, paid in gems by bands
  ChunjieAward = 27,       // day of the spring-festival sign-in, from 0
  HuodongRenwu = 28,       // ActivityStart mission with 1, else liveness tier, from 0
};

}  // namespace ember
