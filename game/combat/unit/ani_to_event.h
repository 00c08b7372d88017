// On a unit's figure: relays the hit moment of its attack clip to the unit, and knows what the attack looks and sounds
// like. Its values come from the figure's text, so no prefab is written for a creature: a path below
// "Prefabs/Role_Heroes/" or "Prefabs/Role_Troops/", or a plain name, that no template bears is answered with the figure
// that its last part names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "engine/store/template.h"

namespace ember {

class AniToEvent : public Component {
 public:
  // In the world, as the figure faces now.
  Vec3 AttackPoint() const;
  // For attacks with several shots: above the head, from the middle outwards.
  std::vector<Vec3> HeadPoints() const;
  // Of the top of its head, in the world.
  float Height() const;

  bool OnMessage(std::string_view name) override;

  EMBER_FIELDS(attackPrefab, atkClip, dieClip, heads, stopSendMsg, gameHallVfxSize)

  Template attackPrefab = nullptr;
  std::string atkClip, dieClip;
  int heads = 1;             // on display each of several shoots from a head point
  bool stopSendMsg = false;  // on display: there is no unit to tell
  float gameHallVfxSize = 0.7f;
};

}  // namespace ember
