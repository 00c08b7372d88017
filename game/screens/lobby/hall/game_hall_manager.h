// The master of the scene GameHall: it shows the buildings that the player has unlocked, and on the ring his main
// formation at practice.
#pragma once

#include <string>
#include <vector>

#include "engine/store/template.h"
#include "game/combat/unit/ani_to_atk.h"
#include "game/core/singletons.h"

namespace ember {

class GameHallManager : public SingletonOne<GameHallManager>, public PracticeGround {
 public:
  // Both do nothing while the hall is not loaded.
  // Shows the buildings whose marks are set; one that is new rises in a cloud of dust.
  static void UpdateJianzhu();
  // Makes the army anew if the main formation has changed. Until that has arrived, it asks again twice a second.
  static void ShowXunLian();

  Ref<Object> FindClosetTarget(const Object& unit) const override;
  Ref<Object> RandTarget() override;

  void OnStart() override;
  void OnDisabled() override;

  EMBER_FIELDS(guyongbingying, tiejiangpu, Xunlianchang, yuanzheng, armyTranList, targetTranList)

  Ref<Object> guyongbingying, tiejiangpu, Xunlianchang, yuanzheng;  // camp, smithy, training ground, gate
  std::vector<Ref<Object>> armyTranList;    // the hero's position, then two for each troop; the second is the roomy one
  std::vector<Ref<Object>> targetTranList;  // the dummies
  std::vector<Ref<Object>> xunlianObjList;  // the units that are shown

 private:
  void ShowBuildings(bool newOnesRise) const;
  void ShowArmySoon();
  void ShowArmy();
  void ShowHero(int heroId);
  void ShowTroop(int troopId, size_t firstPosition);
  void SpawnTroop(Template model, Ref<Object> position, float size);
  // None for a model that is none.
  Ref<AniToAtk> SpawnUnit(Template model, Ref<Object> position, float size);

  std::string oldFormationStr;
  Dice dice_{static_cast<uint64_t>(Id())};
};

}  // namespace ember
