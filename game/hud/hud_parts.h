// Short ways to the widgets of a running level. Each throws outside a level.
#pragma once

namespace ember {

class BattleCardUI;
class ComonTip;
class MainGamePlane;
class MiGongUI;

MiGongUI& Hud();
MainGamePlane& TopBar();
BattleCardUI& Hand();
ComonTip& Tips();

void ShowHand(bool shown);
void HideInfoPanel();

}  // namespace ember
