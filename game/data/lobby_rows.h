// Rows of the tables of offers, missions, texts and constants.
#pragma once

#include <string>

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

  template <class V>
  void Fields(V& v) {
    v("ShopID", ShopID);
    v("Type", Type);
    v("Name", Name);
    v("Icon", Icon);
    v("Price", Price);
    v("Give", Give);
    v("DayGive", DayGive);
    v("Addinfo", Addinfo);
  }
};

// A step of one of the three funds.
struct Fundation {
  int Id = 0;
  int Type = 0;
  int Level = 0;            // what must be reached
  std::string lv0;          // the first tier's reward list
  int lv45 = 0, lv128 = 0;  // gems of the second and third tier

  template <class V>
  void Fields(V& v) {
    v("Id", Id);
    v("Type", Type);
    v("Level", Level);
    v("lv0", lv0);
    v("lv45", lv45);
    v("lv128", lv128);
  }
};

// A step of the welcome track.
struct RmbAward {
  int Id = 0;
  int Need = 0;
  std::string Give;   // a reward list
  std::string Troop;  // one further reward

  template <class V>
  void Fields(V& v) {
    v("Id", Id);
    v("Need", Need);
    v("Give", Give);
    v("Troop", Troop);
  }
};

// A day of the weekly sign-in.
struct LoginAward {
  int Day = 0;
  std::string Give;

  template <class V>
  void Fields(V& v) {
    v("Day", Day);
    v("Give", Give);
  }
};

// A day of a festival's sign-in.
struct Activity {
  int Day = 0;
  std::string Give;
  int Type = 0;

  template <class V>
  void Fields(V& v) {
    v("Day", Day);
    v("Give", Give);
    v("Type", Type);
  }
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

  template <class V>
  void Fields(V& v) {
    v("MissionID", MissionID);
    v("Day", Day);
    v("Name", Name);
    v("Type", Type);
    v("UseId", UseId);
    v("UseNum", UseNum);
    v("Reward", Reward);
    v("Liveness", Liveness);
  }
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

  template <class V>
  void Fields(V& v) {
    v("MissionID", MissionID);
    v("Level", Level);
    v("Name", Name);
    v("Type", Type);
    v("SubType", SubType);
    v("ChapterName", ChapterName);
    v("ChapterReward", ChapterReward);
    v("UseId", UseId);
    v("UseNum", UseNum);
    v("Reward", Reward);
  }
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

  template <class V>
  void Fields(V& v) {
    v("id", id);
    v("nextid", nextid);
    v("uiIndex", uiIndex);
    v("type", type);
    v("showTip", showTip);
    v("story1", story1);
    v("story2", story2);
    v("sound1", sound1);
    v("sound2", sound2);
    v("MissionType", MissionType);
    v("UseId", UseId);
    v("UseNum", UseNum);
    v("Reward", Reward);
  }
};

struct Portrait {
  int TouXiangId = 0;
  std::string Name;
  std::string Icon;
  int Price = 0;  // gems; -1 and -2 are prizes of rankings

  template <class V>
  void Fields(V& v) {
    v("TouXiangId", TouXiangId);
    v("Name", Name);
    v("Icon", Icon);
    v("Price", Price);
  }
};

// A constant of the game; `Detail` says what its values mean.
struct GlobalSet {
  int ID = 0;
  int Value1 = 0;
  std::string Value2;
  std::string Detail;

  template <class V>
  void Fields(V& v) {
    v("ID", ID);
    v("Value1", Value1);
    v("Value2", Value2);
    v("Detail", Detail);
  }
};

struct Language {
  std::string Keyid;
  std::string Zhcn, Zhtw, Eng;

  template <class V>
  void Fields(V& v) {
    v("Keyid", Keyid);
    v("Zhcn", Zhcn);
    v("Zhtw", Zhtw);
    v("Eng", Eng);
  }
};

// A word that no player's name may contain.
struct Pingbizi {
  std::string des;

  template <class V>
  void Fields(V& v) {
    v("des", des);
  }
};

// First and second parts of random names.
struct RandName {
  std::string Boyname1, Boyname2;
  std::string Girname1, Girname2;

  template <class V>
  void Fields(V& v) {
    v("Boyname1", Boyname1);
    v("Boyname2", Boyname2);
    v("Girname1", Girname1);
    v("Girname2", Girname2);
  }
};

}  // namespace ember
