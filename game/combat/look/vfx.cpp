/*
 * Builds pictures from templates found by path. The other helpers that show something go through
 * ShowEffect, which returns an empty reference when there is nothing to show, so a caller must
 * test the result before use.
 */
#include "game/combat/look/vfx.h"

#include <string>

#include "engine/time/delayed.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"

namespace ember {

// FindTemplate remembers hits and misses alike.
Template GetSkillPerfab(std::string_view name) { return FindTemplate(std::string("Prefabs/Skill/").append(name)); }

Ref<Object> ShowEffect(Template picture, const Placement& placement, float seconds) {
  if (!picture || !Battle().showsPictures) return {};
  const Ref<Object> shown = Instantiate(picture, placement);
  if (shown && seconds > 0) DestroyAfter(*shown, seconds);
  return shown;
}

Ref<Object> ShowEffectOn(Template picture, Object& parent, float seconds, Vec3 localPosition) {
  // The local offset becomes a world position here, because the placement carries it beside the
  // parent; zero means the parent's own origin.
  return ShowEffect(picture, {parent, parent.ToWorld(localPosition)}, seconds);
}

void ShowVfx(Object& parent, std::string_view name) { ShowEffectOn(GetSkillPerfab(name), parent, 2); }

void ShowFalling(const StatusC& unit) {
  const char* picture = unit.myTeam == BattleTeam::BlueTeam ? "Prefabs/Look/Falling.blue" : "Prefabs/Look/Falling.red";
  ShowEffect(FindTemplate(picture), {.position = unit.Position()}, 1);
}

void RecoverSelf(StatusC& unit, float percent) {
  // The healing stands apart from the picture, so it also works where pictures are off.
  unit.HealPercent(percent, false);
  ShowVfx(unit.Owner(), "Heal");
}

}  // namespace ember
