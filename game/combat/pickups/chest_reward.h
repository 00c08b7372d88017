// A treasure chest. It opens once, when the hero touches it or the level ends, and throws out three or four pickups.
#pragma once

#include <string>

#include "engine/base/fields.h"
#include "engine/draw/figure/animator.h"
#include "engine/space/collider.h"
#include "engine/store/template.h"

namespace ember {

// Chests and pickups know a hero by the name of his object.
bool IsHeroObject(const Object& object);

class ChestReward : public Component, public ContactListener {
 public:
  // At the end of the level: its pickups hurry.
  void CleanOpenChest(const Object& opener);

  void OnContact(Collider& other) override;

  EMBER_FIELDS(rewardStr, itemPrefab, animator, VfxObj, shutObject, openObject, randarObject, grayRandarObject)

  std::string rewardStr;
  bool isOpen = false;

  Template itemPrefab = nullptr;
  Ref<Animator> animator;  // disabled until it opens
  Ref<Object> VfxObj;
  Ref<Object> shutObject, openObject;          // its two pictures
  Ref<Object> randarObject, grayRandarObject;  // its two marks on the small map

 private:
  void Open(const Object& opener, float flySpeed);
};

}  // namespace ember
