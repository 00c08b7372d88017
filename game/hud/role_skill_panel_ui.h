// What stands on a cell of the board: a unit's values and skills, or a building's effect. It opens only while cards are
// played, by a tap on the board; a tap that picks nothing closes it.
#pragma once

#include <optional>

#include "engine/object/object.h"
#include "game/core/singletons.h"

namespace ember {

class Building;
class Button;
class Image;
class Label;
class MyGrid;
class ScrollView;
class StatusC;

class RoleSkillPanelUi : public SingletonOne<RoleSkillPanelUi> {
 public:
  // A unit or a building with its cell, or only a cell.
  struct Target {
    Ref<MyGrid> cell;
    Ref<StatusC> unit;
    Ref<Building> building;
  };

  // None in a scene without the panel.
  static Ref<RoleSkillPanelUi> EnsureExists() { return Instance; }

  // Picking (role_skill_panel_picking.cpp).
  static bool HasShowableContent(Ref<MyGrid> cell);
  static Ref<MyGrid> FindGridForUnit(Ref<StatusC> unit);
  // The nearest unit or building under the pointer, else the nearest cell that holds one.
  static std::optional<Target> TryPickShowableTarget();
  void TryHandleWorldClick();
  void SuppressWorldClickThisFrame();

  bool CanOpenUnitPanel() const;
  void SetCardUsagePhaseActive(bool active);
  // These three do nothing unless it can open.
  void ShowForUnit(Ref<StatusC> unit, Ref<MyGrid> cell);
  void ShowForBuilding(Ref<Building> building, Ref<MyGrid> cell);
  void ShowForGrid(Ref<MyGrid> cell);
  bool IsShowingGrid(Ref<MyGrid> cell) const;
  void ForceShowPanel();
  void Hide();

  // The skills' texts unroll beside it.
  void OnSkillBtnClick();
  void OnUpBtnClick() { ScrollSkillText(1); }
  void OnDownBtnClick() { ScrollSkillText(-1); }
  // One step: up for a delta above 0, else down.
  void ScrollSkillText(float delta);

  EMBER_FIELDS(roleIcon, roleImg, dotGroup, skillBtn, skillPanel, skillScroll, sheetScroll, upBtn, downBtn, nameText,
               roleNumText, shuxingText, desText, skillDescText)

  Ref<Image> roleIcon, roleImg;  // the portrait, and the mark of its kind
  Ref<Object> dotGroup;          // each child has a lit one, "liang"
  Ref<Button> skillBtn, upBtn, downBtn;
  Ref<Object> skillPanel;
  Ref<ScrollView> skillScroll, sheetScroll;
  Ref<Label> nameText, roleNumText, shuxingText, desText, skillDescText;

 private:
  void OnAwake() override;
  void Open(const Target& target);
  void OpenAt(Ref<MyGrid> cell);
  void ShowUnitWidgets(bool shown);
  void BindUnit(const StatusC& unit, Ref<MyGrid> cell);
  void BindBuilding(Building& building);

  Ref<MyGrid> currentGrid_;
  Ref<Object> pressedWidget_;  // on which the last press began
  bool cardUsagePhaseActive_ = false;
  int suppressWorldClickFrame_ = -1;
};

}  // namespace ember
