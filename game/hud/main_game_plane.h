// The top bar: year, gold and hearts, the buttons for pause, speed, meter and settings, and what hangs below it at both
// edges of the screen. A pause opens the window "GiveupPanel".
#pragma once

#include "engine/object/object.h"
#include "game/hud/migong_ui.h"

namespace ember {

class DamageStatisticPanel;
class HpStarsShow;
class SkillGroupUi;
class threeStarConditions;
class YearShowUi;

class MainGamePlane : public Component {
 public:
  static constexpr int kOrder = 30;  // after the hub

  // In the tower it shows the floor instead.
  void UpdateDayShow(int day);
  void UpdateHuanJinLevelShow(int level);
  void UpdateGoldShow(int gold);
  // The year and the strip of years.
  void SetYearProgressVisible(bool visible);

  void ParuseGame();
  void StartGame();
  bool IsPaused() const;
  void SwitchSpeed1() { SwitchSpeed(1); }
  void SwitchSpeed2() { SwitchSpeed(2); }
  void ToggleDamageStatisticPanel();
  void OpenSettingPanel();
  void OpenGiveupPanel();
  void CloseGiveupPanel();

  void OnCreated() override;
  void OnStart() override;

  EMBER_FIELDS(DayShow, GoldShow, StartGame_Btn, ParuseGame_Btn, Speed1, Speed2, DamageStatistics_Btn, hpShow,
               skillGroupUi, yearShowUi, threeStarConditions_, damageStatisticPanel, giveupPanelRoot)

  Ref<Label> DayShow;  // its plaque is shown and hidden with it
  Ref<Label> GoldShow;
  Ref<Button> StartGame_Btn, ParuseGame_Btn;
  Ref<Button> Speed1, Speed2;  // each is shown while the other speed runs
  Ref<Button> DamageStatistics_Btn;
  Ref<HpStarsShow> hpShow;
  Ref<SkillGroupUi> skillGroupUi;
  Ref<YearShowUi> yearShowUi;
  Ref<threeStarConditions> threeStarConditions_;
  Ref<DamageStatisticPanel> damageStatisticPanel;
  Ref<Object> giveupPanelRoot;

 private:
  void SwitchSpeed(int speed);
  void ShowSpeed();
  void ShowYearText(bool shown);
  void ShowPaused(bool paused);
  void BindGiveupPanelButtons();

  Ref<Object> giveupPanelInstance_;
};

}  // namespace ember
