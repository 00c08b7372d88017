// The hub: the lobby's lowest screen, over the hall. Every show works out anew from the player model what it offers
// (main_view.cpp); its buttons send the other screens' events (hub_buttons.cpp) or open a panel of its own
// (hub_panel.h), each of which has its file.
#pragma once

#include "game/framework/screen.h"
#include "game/player/player_data_controller.h"
#include "game/screens/lobby/hub/hub_panel.h"
#include "game/screens/lobby/hub/main_panel_view.h"

namespace ember {

// The next campaign level to beat: 11 is the first level of the first chapter.
inline int CampaignLevel() { return Player().PlayerBaseData->pveMaxLevel; }

struct SignInSeries;

class MainView : public BaseUIView<MainPanelView> {
 public:
  void OnInit() override;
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

  // The first pack opens by itself, once on a device.
  void OpenShouchongBtn();
  void CloseChongzhiPart();

  int nowShouchongid = 0;  // the shop id of the first-purchase offer that waits

 private:
  static constexpr int kSmithyLevel = 15;
  static constexpr int kModesLevel = 17;

  void newPlayerGuideEvent();
  void ShowOffers();

  void BindButtons();
  void BindGates();
  void BindPanels();
  void BindRatingPrompt();

  HubPanel Panel(Ref<Object> root) const { return {root, view.migongvfxgo}; }

  // buildings.cpp
  void ShowBuildings();

  // drops.cpp
  void ShowDropTips();
  void ShowDropPop();

  // sign_in.cpp
  void ShowSignInButton();
  void ShowSign();
  void ShowChunjiePart();
  void ShowGuoqingPart();
  void ShowSeries(const SignInSeries& series, HubPanel panel);
  void ClaimDay(const SignInSeries& series);

  // training_ground.cpp
  static bool IsTrainingRewardReady();
  void OpenXunlianchang();

  // mission_leader.cpp
  void ShowMissionLeaderStrip();
  void showMissionLeader();

  // portrait_picker.cpp
  void showPortrait();

  // reward_track.cpp
  void ShowRMBPart();

  // packs.cpp
  void ShowPackButtons();
  void ShowBuduiLibao();
  void ShowEquipLibao();
  void showShouchong();
};

}  // namespace ember
