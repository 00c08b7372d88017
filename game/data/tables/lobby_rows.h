// Rows of the tables of offers, missions, texts and constants.
#pragma once

#include <string>

#include "engine/base/fields.h"

namespace ember {

struct Shop {
  int ShopID = 0;
  int Type = 0;  // its tab
  std::string Name;
  std::string Icon;
  std::string Price;
  std::string Give;  // an amount, or a reward list
  int DayGive = 0;
  std::string Addinfo;  // a creature id, or a piece's attributes and skill joined by "#"

  EMBER_FIELDS(ShopID, Type, Name, Icon, Price, Give, DayGive, Addinfo)
};

// A step of one of the three funds.
struct Fundation {
  int Id = 0;
  int Type = 0;
  int Level = 0;            // what must be reached
  std::string lv0;          // the first tier's reward list
  int lv45 = 0, lv128 = 0;  // gems of the second and third tier

  EMBER_FIELDS(Id, Type, Level, lv0, lv45, lv128)
};

// A step of the welcome track.
struct RmbAward {
  int Id = 0;
  int Need = 0;       // nobody reads it
  std::string Give;   // a reward list
  std::string Troop;  // one further reward

  EMBER_FIELDS(Id, Need, Give, Troop)
};

// A day of the weekly sign-in.
struct LoginAward {
  int Day = 0;
  std::string Give;

  EMBER_FIELDS(Day, Give)
};

// A day of a festival's sign-in.
struct Activity {
  int Day = 0;
  std::string Give;
  int Type = 0;

  EMBER_FIELDS(Day, Give, Type)
};

// A task of the first seven days.
struct ActivityStart {
  int MissionID = 0;
  int Day = 0;
  std::string Name;
  int Type = 0;  // what is measured, as Mission::SubType
  int UseId = 0;
  int UseNum = 0;
  std::string Reward;
  int Liveness = 0;  // points towards the chests

  EMBER_FIELDS(MissionID, Day, Name, Type, UseId, UseNum, Reward, Liveness)
};

struct Mission {
  int MissionID = 0;
  int Level = 0;  // its group within the type
  std::string Name;
  int Type = 0;                            // a MissionType
  int SubType = 0;                         // what is measured (mission_kinds.cpp)
  std::string ChapterName, ChapterReward;  // of the group, on its lowest id
  std::string UseId;                       // the measure's parameter
  int UseNum = 0;                          // the target
  std::string Reward;

  EMBER_FIELDS(MissionID, Level, Name, Type, SubType, ChapterName, ChapterReward, UseId, UseNum, Reward)
};

// A step of the guided quest.
struct MissionLeader {
  int id = 0, nextid = 0;
  int uiIndex = 0;  // the lobby's control at which it points
  int type = 0;     // 0 ends with a visit, 1 with its target
  std::string showTip;
  std::string story1, story2;  // spoken at its start and at its end
  std::string sound1, sound2;
  int MissionType = 0;  // what is measured, as Mission::SubType
  std::string UseId;
  int UseNum = 0;
  std::string Reward;

  EMBER_FIELDS(id, nextid, uiIndex, type, showTip, story1, story2, sound1, sound2, MissionType, UseId, UseNum, Reward)
};

struct Portrait {
  int TouXiangId = 0;
  std::string Name;
  std::string Icon;
  int Price = 0;  // gems; -1 and -2 are prizes of rankings

  EMBER_FIELDS(TouXiangId, Name, Icon, Price)
};

// A constant of the game; `Detail` says what its values mean.
struct GlobalSet {
  int ID = 0;
  int Value1 = 0;
  std::string Value2;
  std::string Detail;

  EMBER_FIELDS(ID, Value1, Value2, Detail)
};

struct Language {
  std::string Keyid;
  std::string Zhcn, Zhtw, Eng;  // only Zhcn is read

  EMBER_FIELDS(Keyid, Zhcn, Zhtw, Eng)
};

// A word that no player's name may contain.
struct Pingbizi {
  std::string des;

  EMBER_FIELDS(des)
};

// First and second parts of random names.
struct RandName {
  std::string Boyname1, Boyname2;
  std::string Girname1, Girname2;

  EMBER_FIELDS(Boyname1, Boyname2, Girname1, Girname2)
};

}  // namespace ember
