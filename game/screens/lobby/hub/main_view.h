// The hub: the lobby's lowest screen, over the hall. Every show works out anew from the player model what it offers
// (main_view.cpp); its buttons send the other screens' events (hub_buttons.cpp) or open a panel of its own
// (hub_panels.cpp).
#pragma once

#include "game/data/player/player_data_controller.h"
#include "game/framework/screen.h"
#include "game/screens/lobby/guide_marks.h"
#include "game/screens/lobby/hub/main_panel_view.h"

namespace ember {

// The next campaign level to beat: 11 is the first level of the first chapter.
inline int CampaignLevel() { return Player().PlayerBaseData->pveMaxLevel; }

class MainView : public BaseUIView<MainPanelView> {
 public:
  void OnShow() override;
  // The resources, the player's strip and the mission leader's.
  void UpdateUIData();
  // The red dots and the goal's mark. Makes the records of sign-in and first day where they are missing.
  void UpdateTipsData();
  // Opens the screen to which a step of the tutorial leads.
  static void newPlayerGuideSelectEvent(int GuideStep);
  // Resets the formations, once on a device and whenever the main one lacks its bonds. It would empty the troop slots
  // that role creation fills, so nothing calls it.
  static void InitFormation();

  void CloseChongzhiPart();

  int nowShouchongid = 0;  // the shop id of the first-purchase offer that waits

 private:
  static constexpr int kSmithyLevel = 15;
  static constexpr int kModesLevel = 17;

  struct Building {
    BuildingMark mark;
    Ref<Object> title, lock, effect;
  };

  void ShowMissionLeaderStrip();
  void ShowSignIn();
  void newPlayerGuideEvent();
  static void ShowBuilding(const Building& building);
  static void StartBuilding(const Building& building);
  static void FinishBuilding(const Building& building);
  void ShowOffers();

  void BindButtons();
  void BindGates();
  void BindPanels();
  void BindRatingPrompt();

  void ShowDropTips();
  void ShowDropPop();
  void ShowSign();
  void ShowChunjiePart();
  void ShowGuoqingPart();
  void OpenXunlianchang();
  void showMissionLeader();
  void showPortrait();
  void ShowRMBPart();
  void ShowBuduiLibao();
  void ShowEquipLibao();
  void ShowShouchongPart();
};

}  // namespace ember
