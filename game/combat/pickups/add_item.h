// A pickup: it hops out, flies to the hero, and when he touches it adds its reward to those of the run. Equipment for
// which the bag has no room drops to the ground again, and waits there.
#pragma once

#include <string>

#include "engine/draw/sprite.h"
#include "engine/space/collider.h"
#include "game/combat/pickups/reward_entry.h"

namespace ember {

struct PlayerItemData;

// The finds of a run, wherever they lie. A piece is none when the tables cannot make one.
Rec<PlayerItemData> DrawFoundPiece();
bool HasRoomForFoundPiece();
// Of coins or crystals: about this amount, and more for a hero who knows economy.
int DrawFoundAmount(int amount);

class AddItemC : public Component, public ContactListener {
 public:
  static constexpr float kUsualFlySpeed = 30;

  // At the end of the level the hero has at once whatever is still on its way to him.
  static void TakeAll();

  // A faster one also sets off sooner.
  void SetRewardStart(const PickupEntry& entry, float flySpeed);
  // In place of the hop that it makes by itself.
  void Toss(Vec3 velocity) { velocity_ = velocity; }

  void OnStart() override;
  void Step() override;
  void OnContact(Collider& other) override;

  EMBER_FIELDS(qaShowList, shadowObj)

  PickupType itemID = PickupType::Stones;
  int itemNum = 1;
  std::string textPopup;
  Rec<PlayerItemData> equipData;
  int rewardTroopId = 0;
  bool full = false;  // the last touch found the bag full

  Ref<Object> qaShowList;  // its children are the glows of the qualities
  Ref<Object> shadowObj;
  Ref<Object> worldSpaceUi;

 private:
  struct Look {
    int quality = 1;
    float glowSize = 0.2f;
    Sprite icon = nullptr;
    float iconSize = 0.8f;
  };
  Look Fill(const PickupEntry& entry);
  Look FillWithEquipment();
  Look FillWithCurrency(int amount);
  void Show(const Look& look);

  void Fall();
  void Take();
  bool AddItemToPlayer();
  void DestoryArward();

  Ref<Object> hero_;
  Vec3 velocity_{0};
  float flySpeed_ = kUsualFlySpeed;
  float uptime_ = 0.5f;  // left of its rise after a refusal
  bool isGoToHero_ = false;
  bool isGet_ = false;
};

}  // namespace ember
