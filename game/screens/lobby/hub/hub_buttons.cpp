// What each of the hub's buttons does.
#include "engine/app/application.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/build_settings.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/player/gates.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

using UIToolsHelper::SetGoActive;
using UIToolsHelper::SetListener;

// Both calls are made on each press: the mail list is asked for first, then the panel is opened.
void OpenMail() {
  PlayerMailHelper::OnGetMailListAsync();
  SendEvent(UINotifEnum::OPEN_MAIL_PANEL);
}

void OpenStorePage() {
  // The tip appears only when OpenLink reports failure; a link that opens leaves the hub as it is.
  if (!Application::OpenLink(TheBuildSettings().storeAddress)) ShowTips("无法打开商店页面");
}

}  // namespace

void MainView::BindButtons() {
  using namespace UINotifEnum;
  // These events go out without an argument. ArmsBtn is bound apart from the table because its
  // event carries a 1.
  const std::pair<Ref<Button>, EventName> screens[] = {
      {view.TroopsUniverBtn, OPEN_TROOPSUNIVER_PANEL},
      {view.HeroBtn, OPEN_JIUGUAN_PANEL},
      {view.migongBtn, OPEN_SHENYUAN_PANEL},
      {view.troopsBtn, OPEN_GUYONGBING_PANEL},
      {view.storeBtn, OPEN_SHOP_PANEL},
      {view.settingBtn, OPEN_SET_PANEL},
      {view.skillBtn, OPEN_CHOUKA_PANEL},
      {view.TaskBtn, OPEN_TASK_PANEL},
      {view.huodongBtn, OPEN_HUODONG_PANEL},
      {view.nphuodongBtn, OPEN_NEWPLAYER_PANEL},
  };
  // The event is captured by value, since the listener is called long after this local table is
  // gone.
  for (const auto& [button, event] : screens) SetListener(button, [event] { SendEvent(event); });
  SetListener(view.ArmsBtn, [] { SendEvent(OPEN_FORMATION_PANEL, 1); });
  SetListener(view.mailBtn, OpenMail);
  BindGates();
  BindPanels();
  BindRatingPrompt();
}

void MainView::BindGates() {
  SetListener(view.baokuBtn, [] {
    // CampaignLevel() is the next level to beat, so 15 means that 14, the fourth level of chapter
    // 1, is behind the player. The 1 and 4 in the tip say the same and must change together with
    // kSmithyLevel.
    if (CampaignLevel() >= kSmithyLevel) return SendEvent(UINotifEnum::OPEN_BAOKU_PANEL);
    LogMessage("pveMaxLevel {}", CampaignLevel());
    ShowTips(Format(Tables().GetLanguageByKey("NotLevelGuanka"), 1, 4));
  });
  SetListener(view.wanfaBtn, [] {
    // The press has its own condition, apart from the one in newPlayerGuideEvent() that decides
    // whether the button is seen.
    if (HasReachedChapter(2)) SendEvent(UINotifEnum::OPEN_WANFA_PANEL);
  });
  SetListener(view.jingjichangBtn, OpenArena);
}

void MainView::BindPanels() {
  // Panels opened by a method of the view. Each listener keeps the member pointer and `this`, so
  // the view must outlive its buttons' listeners.
  const std::pair<Ref<Button>, void (MainView::*)()> panels[] = {
      {view.changeHead, &MainView::showPortrait},
      {view.SignBtn, &MainView::ShowSign},
      {view.chunjieBtn, &MainView::ShowChunjiePart},
      {view.guoqingBtn, &MainView::ShowGuoqingPart},
      {view.XunlianchangBtn, &MainView::OpenXunlianchang},
      {view.missionLeaderBtn, &MainView::showMissionLeader},
      {view.RMBBtn, &MainView::ShowRMBPart},
      {view.BuduiLibaoBtn, &MainView::ShowBuduiLibao},
      {view.EquipLibaoBtn, &MainView::ShowEquipLibao},
      {view.shouchongBtn, &MainView::showShouchong},
  };
  for (const auto& [button, show] : panels) SetListener(button, [this, show] { (this->*show)(); });
}

void MainView::BindRatingPrompt() {
  SetListener(view.pingjiaBtn, [this] {
    SetGoActive(view.pingjiapart, true);
    // The mark is set as soon as the prompt opens, whichever button then closes it.
    // MayAskForRating() reads it at the next OnShow() and hides the button from then on.
    Preferences::SetInt(PreferenceKey::kRatingAsked, 1);
  });
  SetListener(view.GotopingjiaButton, [this] {
    SetGoActive(view.pingjiapart, false);
    OpenStorePage();
  });
  SetListener(view.ClosepingjiaButton, [this] { SetGoActive(view.pingjiapart, false); });
}

}  // namespace ember
