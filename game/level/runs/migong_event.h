// Something on a map that the hero can visit. It sits on a child of the event's object, and tells the master when the
// hero comes within reach; the farther away he is, the more seldom it looks.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/rec.h"
#include "engine/object/object.h"
#include "game/data/tables/level_rows.h"
#include "game/level/runs/migong_event_type.h"

namespace ember {

class MiGongEvent : public Component {
 public:
  MiGongEventType Kind() const { return static_cast<MiGongEventType>(eventId); }
  Ref<Object> EventObj() const { return Owner().Parent(); }
  bool IsHeroThere() const { return isOpen; }

  void Step() override;

  EMBER_FIELDS(randarObject, grayRandarObject)

  int eventId = 0;  // its kind
  int childId = 0;  // of a story event
  int onlyId = 0;   // in the unit factory's register

  std::vector<int> tempDateList;   // its offer: skills, troops, or the troops of a duel
  std::vector<int> tempDateList2;  // the numbers of those last
  int skillRefreshTimes = 0;       // how often a new offer was paid for
  bool isFirstFree = false;        // the free upgrade has been used

  // Of an elite's challenge: reward list, description, and creature, count and strength.
  std::string rewardStr, pkDetailStr;
  std::vector<std::string> pkMonsStr;

  Ref<Object> randarObject, grayRandarObject;  // its marks on the minimap, before and after the first visit

 private:
  void LookForHero();
  void PlayerComeIn();

  float timeToCal = 1;
  float tempTimeIndex = 0;
  bool isOpen = false;  // the hero is within reach
};

// By the name of its template: "SkillShop". Throws for a name that none has.
MiGongEventType EventKindNamed(std::string_view name);

// Title, text, picture and sound: the row of its number, or the one 100 above it where a kind of year has the number.
Rec<Migongzhanshi> DisplayOf(MiGongEventType kind);

}  // namespace ember
