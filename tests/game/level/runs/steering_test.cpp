// The endless field, played with the keys.
#include <set>

#include "engine/base/random.h"
#include "engine/input/event.h"
#include "engine/time/clock.h"
#include "game/combat/ai/marcher.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/pickups/chest_reward.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_event.h"
#include "tests/game/level/runs/on_a_run.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"

namespace ember {
namespace {

// No enemy comes.
class Steering : public OnARun {
 protected:
  // The table is changed before the field starts, so that the level already begins with it.
  Steering() {
    Tables().GetMigongDataById(801)->DiffcultId = 0;
    StartField({801});
  }
};

// Walks along x first and then along z, holding each key for distance divided by speed. At a speed
// of 3, a way of -6 in x and 3 in z means A for two seconds and W for one. Both times are worked
// out before the first step, so a push on the way is not corrected.
void WalkTo(Vec3 place) {
  const Vec3 seconds = (place - Hero().Position()) / Hero().totalHData.Move;
  HoldKey(seconds.x > 0 ? Key::D : Key::A, std::abs(seconds.x));
  HoldKey(seconds.z > 0 ? Key::W : Key::S, std::abs(seconds.z));
}

// The three panels of the HUD close only by their button.
void CloseVisit() {
  if (!TapFirstOf({"CloseShopBtn"})) TapKey(Key::E);
}

// The way often leads through his own soldiers. A chest opens at a touch.
TEST_F(Steering, LeadsToEveryEventAndEOpensIt) {
  EXPECT_TRUE(CanSee("KeysHint"));
  for (const Ref<Object>& point : Master().castlePos) {
    WalkTo(point->Position());
    RunSeconds(1);
    const auto& chests = Map().allChestList;
    // Chests are found by exact position, as they stand right on their point.
    const auto chest =
        std::ranges::find(chests, point->Position(), [](const auto& one) { return one->Owner().Position(); });
    if (chest != chests.end()) {
      EXPECT_TRUE((*chest)->isOpen);
      continue;
    }
    ASSERT_TRUE(CanSee("fangwen_Button"));
    SCOPED_TRACE(Master().tempCurEvent->eventId);
    EXPECT_EQ(Master().tempCurEvent->EventObj()->Position(), point->Position());
    TapKey(Key::E);
    EXPECT_EQ(Clock::Scale(), 0);
    CloseVisit();
    // Must stop the test at once: with time still standing the hero could not walk to the next
    // point.
    ASSERT_EQ(Clock::Scale(), 1);
  }
}

// An enemy is put on the field to draw the hero away, with its own marching switched off so that
// it does not come to him. He must stay three seconds at the event all the same, and leave after E
// and a closed visit, or after R.
TEST_F(Steering, TheHeroWaitsAtAnEventUntilItIsVisitedOrHeMovesByHimself) {
  for (const Key key : {Key::E, Key::R}) {
    Master().ShowEndEvent(11, false);
    Master().SpawnSpecialPk(1001, 1);
    Enemies().at(0)->Owner().Get<Marcher>()->SetEnabled(false);
    WalkTo(Master().castlePos.at(0)->Position());
    RunSeconds(3);
    EXPECT_TRUE(CanSee("fangwen_Button"));
    TapKey(key);
    if (key == Key::E) CloseVisit();
    RunSeconds(3);
    EXPECT_FALSE(CanSee("fangwen_Button"));
  }
}

TEST_F(Steering, TheHeroStopsAtTheRimAndIsNotThrownBack) {
  Master().SitPlace(false, Hero().Owner(), {-27, 0, 0});
  Feed({.kind = EventKind::KeyDown, .key = Key::Left});
  RunSeconds(1);
  // Passes when the two seconds run out without the hero ever being more than 0.1 away from x =
  // -29. The key is never released, so he pushes against the rim all the time.
  EXPECT_FALSE(RunUntil([] { return std::abs(Hero().Position().x + 29) > 0.1f; }, 2));
}

// Aiming slows time down, placing troops and panels stop it, and a button speeds it up.
TEST_F(Steering, NoMixOfKeysAndButtonsLeavesTimeAtAWrongSpeed) {
  constexpr Key kKeys[] = {Key::Digit1, Key::Digit7, Key::Digit8, Key::K, Key::Q, Key::R, Key::W, Key::S};
  constexpr const char* kButtons[] = {"ParuseGame_Btn", "Speed1", "Speed2", "GiveupPanel/closeBtn"};
  // A fixed seed gives the same choices in each run, so a failure can be repeated.
  Dice dice(1);
  std::set<Key> held;
  std::string deeds;  // since time last ran plainly
  for (int turn = 0; turn < 3000; ++turn) {
    if (dice.Int(0, 5) == 0) {
      const char* button = kButtons[dice.Int(0, std::size(kButtons))];
      if (TapFirstOf({button})) deeds += fmt::format(" {}", button);
    } else {
      // The upper bound is never drawn, as the use for an index requires. While keys are held,
      // half of these turns take the lowest held one and so release it. Otherwise keys would pile
      // up and the checks for empty hands would seldom be reached.
      const Key key = held.empty() || dice.Int(0, 2) ? kKeys[dice.Int(0, std::size(kKeys))] : *held.begin();
      const bool wasHeld = held.erase(key);
      if (!wasHeld) held.insert(key);
      Feed({.kind = wasHeld ? EventKind::KeyUp : EventKind::KeyDown, .key = key});
      deeds += fmt::format(" {}{}", wasHeld ? '-' : '+', static_cast<char>(key));
    }
    RunFrames(2);
    // Without this most skill keys would soon do nothing but wait for their cooldowns.
    if (turn % 10 == 0) Battle().exActor->ResetAllCooldowns();
    const bool isPaused = Game().GamePause;
    // With keys held and no pause, aiming may rightly slow time, so there is no single speed to
    // compare with.
    if (!isPaused && !held.empty()) continue;
    ASSERT_EQ(Clock::Scale(), isPaused ? 0 : Battle().CurGameSpeed) << "after" << deeds;
    if (!held.empty()) continue;
    // With no key held a pause needs an open panel as its reason, and an open panel needs a pause.
    ASSERT_EQ(isPaused, CanSee("infopart") || CanSee("giveupPanel") || CanSee("GiveupPanel")) << "after" << deeds;
    if (!isPaused) deeds.clear();
  }
}

}  // namespace
}  // namespace ember
