/*
 * Watches from a place on the map for the hero and reports his coming and going. While a fight is
 * on, Step adds up time and lets LookForHero measure the distance whenever the current wait is
 * over; each look also sets the next wait. The isOpen flag turns these repeated looks into single
 * events: the master hears of an arrival once, and a leave event is sent once when the hero is out
 * of reach again.
 */
#include "game/level/runs/migong_event.h"

#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"

namespace ember {
namespace {

const RegisterComponent<MiGongEvent> kRegistered("MiGongEvent");

constexpr float kReach = 2;
constexpr float kNear = 7;
constexpr float kFastHero = 8;
constexpr int kApartFromYears = 100;

float SecondsUntilNextLook(float distance, const StatusC& hero) {
  // Within 7 units the event looks ten times a second, so a hero who walks up is noticed promptly.
  // Farther off, a fast hero gets a shorter wait because he covers the distance sooner.
  if (distance <= kNear) return 0.1f;
  return hero.totalHData.Move > kFastHero ? 0.4f : 1;
}

}  // namespace

Rec<Migongzhanshi> DisplayOf(MiGongEventType kind) {
  const int id = static_cast<int>(kind);
  // Kind 3 is first looked up as row 103, and as row 3 only if that is missing.
  const Rec<Migongzhanshi> own = Tables().GetMigongZhanShiDataById(id + kApartFromYears);
  return own ? own : Tables().GetMigongZhanShiDataById(id);
}

void MiGongEvent::Step() {
  if (!Battle().IsFighting() || !Battle().playerStatus) return;
  if (tempTimeIndex > timeToCal) LookForHero();
  tempTimeIndex += Clock::Delta();
}

void MiGongEvent::LookForHero() {
  const StatusC& hero = *Battle().playerStatus;
  const float distance = glm::distance(EventObj()->Position(), hero.Position());
  tempTimeIndex = 0;
  timeToCal = SecondsUntilNextLook(distance, hero);
  if (distance >= kReach) {
    // The exchange clears the flag and tells whether it was set, so a hero who was never here
    // causes no leave event.
    if (std::exchange(isOpen, false)) SendEvent(UINotifEnum::LEAVE_GAME_FIGHT_EVENT);
  } else if (!isOpen && !Battle().isPlayerAiMove) {
    isOpen = true;
    if (!hero.flinch) PlayerComeIn();
  }
}

void MiGongEvent::PlayerComeIn() {
  // The marks are swapped only if both exist; the grey one then stays for later visits.
  if (randarObject && grayRandarObject) {
    randarObject->SetActive(false);
    grayRandarObject->SetActive(true);
  }
  // A story's event is in no register, and has no panel.
  if (onlyId != 0) Master().ShowEndEvent(onlyId, true);
}

}  // namespace ember
