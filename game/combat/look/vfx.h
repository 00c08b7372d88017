// The templates of skills and effects, and showing those that are only pictures.
#pragma once

#include <string_view>

#include "engine/store/template.h"

namespace ember {

class StatusC;

// "Prefabs/Skill/" and the name. None when there is no such template.
Template GetSkillPerfab(std::string_view name);

// Makes a template that is only a picture, and removes it after that time; with 0 the caller does. None for none, and
// while the level shows no pictures: no rule may depend on the result.
Ref<Object> ShowEffect(Template picture, const Placement& placement, float seconds = 0);
// As a child of `parent`, at this place of it.
Ref<Object> ShowEffectOn(Template picture, Object& parent, float seconds = 0, Vec3 localPosition = Vec3(0));
// For two seconds.
void ShowVfx(Object& parent, std::string_view name);
// Dust, and a soul in the colour of its side.
void ShowFalling(const StatusC& unit);
// Heals by a percent, with the picture "Heal" and no number.
void RecoverSelf(StatusC& unit, float percent);

}  // namespace ember
