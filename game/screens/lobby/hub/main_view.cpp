/*
 * Works out what the hub shows from the player model, the config tables and the device's
 * preferences. OnInit() binds the buttons once; OnShow() then refreshes texts, red dots, tutorial,
 * buildings and offers in turn. UpdateUIData() and UpdateTipsData() also run alone when a refresh
 * event arrives, so they return early while the player's base data is missing. The tutorial and
 * offer steps read that data directly and need it loaded.
 */
#include "game/screens/lobby/hub/main_view.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/build_settings.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"
#include "game/player/player_data_controller.h"
#include "game/screens/lobby/missions/first_week_claims.h"
#include "game/screens/lobby/missions/mission_list.h"

namespace ember {
namespace {

using UIToolsHelper::SetGoActive;

constexpr int kRatingLevel = 72;

// Month and day, both ends included.
struct Festival {
  std::pair<int, int> first, last;

  bool Includes(const Date& date) const {
    const std::pair day(date.month, date.day);
    // Pairs compare by month first and then by day. October 3 lies in the National Day span: (9,
    // 25) <= (10, 3) because 9 < 10, and (10, 3) <= (10, 18) because 3 <= 18. A span must not
    // cross New Year, as its first pair would then be greater than its last and no day would
    // match.
    return first <= day && day <= last;
  }
};
constexpr Festival kNationalDay{{9, 25}, {10, 18}};
constexpr Festival kSpringFestival{{1, 22}, {2, 25}};

// All conditions must hold: a store build outside Steam with an address to open, a level of at
// least kRatingLevel, and a prompt not yet opened on this device.
bool MayAskForRating() {
  const BuildSettings& build = TheBuildSettings();
  return build.isStoreBuild && !build.isSteam && !build.storeAddress.empty() && CampaignLevel() >= kRatingLevel &&
         Preferences::GetInt(PreferenceKey::kRatingAsked) == 0;
}

}  // namespace

void MainView::OnInit() {
  BindButtons();
  ToShow();
}

void MainView::OnShow() {
  ShowDropTips();
  ShowDropPop();
  UpdateUIData();
  UpdateTipsData();
  newPlayerGuideEvent();
  ShowBuildings();
  SetGoActive(view.XunlianChang_award, IsTrainingRewardReady());
  for (const auto& panel : {view.pingjiapart, view.buduiLibaoPart, view.EquipLibaoPart}) SetGoActive(panel, false);
  ShowOffers();
}

void MainView::UpdateUIData() {
  if (!Player().PlayerBaseData) return;
  const PlayerBaseData& player = *Player().PlayerBaseData;
  view.NameText->SetText(player.nickName);
  view.GoldText->SetText(std::to_string(player.money));
  view.GemText->SetText(std::to_string(player.crystal));
  view.PlayerLevel_Text->SetText(std::to_string(player.PlayerLevel));
  const Rec<PlayerEXP> level = Tables().GetPlayerExpByLv(player.PlayerLevel);
  // Without a table row, or with a row that asks for no experience, the bar is drawn full, which
  // also avoids a division by zero. Otherwise 50 of 200 gives 0.25.
  const bool canRise = level && level->Exp > 0;
  view.playerexp_Image->SetFill(canRise ? static_cast<float>(player.PlayerExp) / static_cast<float>(level->Exp) : 1);
  // An unknown portrait id leaves the sprite that is already there.
  if (const Rec<Portrait> portrait = Tables().GetPortrait(player.portrait))
    view.PlayerIcon->SetSprite(Atlases().GetSprite(AtlasType::Hero, portrait->Icon + "_head"));
  ShowMissionLeaderStrip();
}

void MainView::UpdateTipsData() {
  if (!Player().PlayerBaseData) return;
  SetGoActive(view.MailBtn_tips,
              std::ranges::any_of(Player().GetPlayerMailList(), [](const auto& mail) { return mail->IsUnread(); }));
  // Daily missions do not light the dot on Steam; the chapter missions and achievements do so
  // everywhere.
  SetGoActive(view.TaskBtn_tips, HasClaimableMission(kChapterMissions) || HasClaimableMission(kAchievements) ||
                                     (!IsSteam() && HasClaimableMission(kDailyMissions)));
  ShowSignInButton();
  SetGoActive(view.nphuodongBtn_tips, false);
  BeginFirstWeek();
  // After login this is the first refresh that finds the heroes, troops and skill books which a goal may count.
  ShowMissionLeaderStrip();
}

void MainView::newPlayerGuideEvent() {
  // A player without a name gets step 1 and nothing more: the return leaves the finger and
  // wanfaBtn as they were.
  if (Player().PlayerBaseData->nickName.empty()) return SendEvent(UINotifEnum::SHOW_PLAYERGUIDE_STEP, 1);
  // No return here, so the two lines below also run for a player on the first level.
  if (CampaignLevel() == kFirstCampaignLevel) SendEvent(UINotifEnum::SHOW_PLAYERGUIDE_STEP, 2);
  SetGoActive(view.fingerGo, false);
  SetGoActive(view.wanfaBtn, CampaignLevel() >= kModesLevel);
}

void MainView::newPlayerGuideSelectEvent(int GuideStep) {
  switch (GuideStep) {
    case 201: return SendEvent(UINotifEnum::OPEN_SHENYUAN_PANEL);
    case 301: return SendEvent(UINotifEnum::OPEN_JIUGUAN_PANEL);
    case 501: return SendEvent(UINotifEnum::OPEN_GUYONGBING_PANEL, 1);
    case 601: return SendEvent(UINotifEnum::OPEN_FORMATION_PANEL, 1);
    // A step that is not listed opens nothing.
    default: return;
  }
}

void MainView::ShowOffers() {
  const Date today = Player().GetNowDateTime();
  SetGoActive(view.guoqingBtn, kNationalDay.Includes(today));
  SetGoActive(view.chunjieBtn, kSpringFestival.Includes(today));
  SetGoActive(view.RMBBtn, true);
  SetGoActive(view.pingjiaBtn, MayAskForRating());
  ShowPackButtons();
  // Hidden whatever the player's state, so this must follow anything above that might show them.
  for (const auto& button : {view.jingjichangBtn, view.shouchongBtn, view.storeBtn, view.nphuodongBtn})
    SetGoActive(button, false);
}

void MainView::InitFormation() {
  if (Preferences::GetFloat(PreferenceKey::kFormationMade) == 0) {
    LogMessage("初始化编队");
    Player().SetDefaultFormationData();
    Preferences::SetFloat(PreferenceKey::kFormationMade, 1);
  }
  const auto* formation = Player().GetFormationDatasDict().Find(kMainFormation);
  if (formation && Split((*formation)->formation, '|').size() == 2) Player().SetDefaultFormationData();
}

}  // namespace ember
