// Short ways to the other parts of a running level, for the files of this folder. Each throws outside a level.
#pragma once

#include <string_view>

#include "engine/object/object.h"

namespace ember {

class BattleCardUI;
class ComonTip;
class MainGamePlane;
class MiGongUI;
class UnitManager;

int PlayMode();
bool IsTower();
UnitManager& Armies();
MiGongUI& Hud();
MainGamePlane& TopBar();
BattleCardUI& Hand();
ComonTip& Tips();

void ShowHand(bool shown);
void HideInfoPanel();

// How high texts begin.
inline constexpr float kOverCell = 0.5f, kOverBuilding = 1;
// Both rise in yellow. The year's texts of one object are stacked.
void ShowBoardText(Object& object, float height, std::string_view text);
void ShowYearText(Object& object, float height, std::string_view text);
// One of VfxCreater's.
void ShowBoardEffect(const char* name, Object& object);
// Dust, where something is set down.
void ShowLanding(const Object& cell);

}  // namespace ember
