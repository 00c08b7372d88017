#include "game/screens/login/save_copies.h"

#include "engine/store/preferences.h"
#include "game/combat/battle_scene.h"
#include "game/core/time_helper.h"

namespace ember {
namespace {

constexpr float kSecondsBetweenCopies = 180;
constexpr float kSecondsToAskAgain = 5;  // in a fight, whose frames have enough to do

}  // namespace

void KeepCopiesOfSave() {
  const bool isFighting = Battle().IsFighting();
  if (!isFighting) Preferences::KeepCopy();
  TimeHelper::Invoke(&KeepCopiesOfSave, isFighting ? kSecondsToAskAgain : kSecondsBetweenCopies);
}

}  // namespace ember
