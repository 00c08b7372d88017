// Who steps when in a frame of a fight. Effects end first, so a unit that is freed acts in the same frame; all units
// have decided before any shot lands.
#pragma once

namespace ember {

inline constexpr int kBattleSceneOrder = 100;
inline constexpr int kEffectsOrder = 110;
inline constexpr int kStatusOrder = 120;
inline constexpr int kSkillsOrder = 130;
inline constexpr int kDecidingOrder = 140;
inline constexpr int kShotsOrder = 150;  // field objects too

}  // namespace ember
