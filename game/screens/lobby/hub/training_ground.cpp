// The training ground gathers gems, gold and experience by the hour. The panel shows what has gathered when it is
// opened; the service counts again when it pays.
#include <algorithm>

#include "engine/base/number.h"
#include "game/data/game_day.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kSecondsAnHour = 3600;
// Half an hour must have gathered before a claim is possible.
constexpr int kSecondsToReward = 1800;
constexpr float kVassalsShare = 0.9f;
constexpr int kTrainingMissions = 10;  // the sub-type that counts claims

struct TrainingWidgets {
  Ref<Image> Image_exp_Image, PlayerIcon;
  Ref<Label> maxtime_Text, time_Text, NameText, goldTxt1, goldTxt2, expTxt1, expTxt2, equipTxt1, equipTxt2;
  Ref<Button> lingquBtn, Button2;
  Ref<Object> rewardItem, awardList, zhanlingzhe;

  EMBER_FIELDS(Image_exp_Image, PlayerIcon, maxtime_Text, time_Text, NameText, goldTxt1, goldTxt2, expTxt1, expTxt2,
               equipTxt1, equipTxt2, lingquBtn, Button2, rewardItem, awardList, zhanlingzhe)
};

// The record's number is the time of the last claim. There may be no record, so callers test for
// it before they ask for the gathered seconds.
Rec<PlayerOneEventData> LastClaim() { return Player().GetFindOneEventData(OneEventEnums::Xunlianchang); }

// A clock that was set back gathers nothing.
int GatheredSeconds() {
  // Needs the record of the last claim. A claim 5400 seconds ago gives 5400; beyond the most hours
  // the result stays at that limit, so waiting longer brings nothing more.
  const int64_t since = StoredTime(Player().NowServerTime()) - StoredTime(LastClaim()->Extend);
  return static_cast<int>(std::clamp<int64_t>(since, 0, kMostTrainingHours * kSecondsAnHour));
}

// Who holds the player's city in the arena, or none.
Rec<PlayerPVPBaseData> Suzerain() {
  // Each step may be missing and is tested in turn. A card with user id 0 counts as no suzerain,
  // so that callers need to test only the pointer.
  const Rec<PlayerPVPData> arena = Player()._PlayerPvpData;
  const Rec<PlayerPVPBaseData> card = arena && arena->suzerain ? arena->suzerain->playerPVPInfo : nullptr;
  return card && card->userId != 0 ? card : nullptr;
}

// A vassal reads nine tenths of gold and experience. The service does not ask for a suzerain: it pays him all.
std::vector<RewardEntry> ShownYield(const XunLianChang& rates) {
  std::vector<RewardEntry> yield = TrainingYield(rates, GatheredSeconds());
  for (RewardEntry& reward : yield) {
    // Gems are left whole. Fractions are cut off: 105 gold becomes 94, not 95.
    if (Suzerain() && reward.id != kGems) reward.count = Truncate(kVassalsShare * static_cast<float>(reward.count));
  }
  return yield;
}

// Within the first hour there may be no gem among it.
std::string WonOf(std::vector<RewardEntry> yield) {
  // Works on its own copy, so the list in the panel keeps its zero entries while the award panel
  // gets none.
  std::erase_if(yield, [](const RewardEntry& reward) { return reward.count == 0; });
  return RewardListText(yield);
}

void ShowRates(const TrainingWidgets& widgets, const XunLianChang& now, const XunLianChang& next) {
  // One function fills all three pairs of labels, since the field to read is passed as a pointer
  // to a member. The value of the next level stands in colour, its unit does not.
  const auto show = [&](Ref<Label> nowText, Ref<Label> nextText, int XunLianChang::* rate, std::string_view unit) {
    nowText->SetText(fmt::format("{}{}", now.*rate, unit));
    nextText->SetText(fmt::format("<color=#4CDBFF>{}</color>{}", next.*rate, unit));
  };
  show(widgets.goldTxt1, widgets.goldTxt2, &XunLianChang::Money, "/小时");
  show(widgets.expTxt1, widgets.expTxt2, &XunLianChang::ExpReward, "/小时");
  show(widgets.equipTxt1, widgets.equipTxt2, &XunLianChang::EquipLevel, "级");
}

void ShowSuzerain(const TrainingWidgets& widgets) {
  const Rec<PlayerPVPBaseData> suzerain = Suzerain();
  widgets.zhanlingzhe->SetActive(static_cast<bool>(suzerain));
  // Without a suzerain the whole block is hidden, so its name and picture can stay as they were.
  if (!suzerain) return;
  widgets.NameText->SetText(suzerain->nickName);
  if (const Rec<Portrait> portrait = Tables().GetPortrait(suzerain->portraitId))
    widgets.PlayerIcon->SetSprite(Atlases().GetSprite(AtlasType::Hero, portrait->Icon + "_head"));
}

// The text is taken by value because it is used after the wait, when the listener that started the
// claim has long returned.
Task<> LingquAwardAsync(std::string rewards) {
  // When the service refuses, nothing has changed yet: the last claim keeps its time and what has
  // gathered is still there for another try.
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::XunlianchangAward, 0, 0)) co_return;
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, rewards);
  // The clock starts anew from the moment of the answer, not of the press, and only after the
  // service has agreed. The record is changed first and then sent.
  LastClaim()->Extend = Player().NowServerTime();
  Player().SingerUpDatePlayerOneEventServerDict({LastClaim()});
  // One claim counts for the daily missions and for the achievements alike.
  for (const int type : {kDailyMissions, kAchievements}) Player().MissionListStr(type, kTrainingMissions, 1, false);
  SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
}

}  // namespace

// The record is tested first because the gathered seconds are counted from it. 1799 seconds are
// not enough, 1800 are.
bool MainView::IsTrainingRewardReady() { return LastClaim() && GatheredSeconds() >= kSecondsToReward; }

void MainView::OpenXunlianchang() {
  const HubPanel panel = Panel(view.XunlianChangPart);
  const auto widgets = panel.Open<TrainingWidgets>([this] { view.XunlianChang_award->SetActive(false); });
  widgets.maxtime_Text->SetText(std::to_string(kMostTrainingHours));
  const Rec<XunLianChang> rates = TrainingRates(Tables(), CampaignLevel());
  // With no record or no rates there is nothing to count from. The limit in hours is already set
  // by then; the rest of the panel is not filled and its buttons get no listeners here.
  if (!LastClaim() || !rates) return;

  // The division is done in floating point, so 5400 seconds are 1.5 hours. The bar shows them as a
  // share of the most hours.
  const float hours = static_cast<float>(GatheredSeconds()) / kSecondsAnHour;
  const std::vector<RewardEntry> yield = ShownYield(*rates);
  widgets.time_Text->SetText(GetFurtureTime(GatheredSeconds()));
  widgets.Image_exp_Image->SetFill(hours / kMostTrainingHours);
  const Rec<Migong> level = Tables().GetMigongDataById(CampaignLevel());  // none after the last
  // After the last level there is no next one, so the current level stands in and both columns
  // show the same rates.
  ShowRates(widgets, *rates, *TrainingRates(Tables(), level ? level->NextLevel : CampaignLevel()));
  ShowSuzerain(widgets);
  ShowRewardList(widgets.awardList, widgets.rewardItem, RewardListText(yield));

  // Both buttons follow one value, so exactly one of them is shown: the claim, or the one that
  // tells that it is too early.
  const bool isReady = IsTrainingRewardReady();
  SetGoActive(widgets.lingquBtn, isReady);
  SetGoActive(widgets.Button2, !isReady);
  SetListener(widgets.Button2, [] { Tell("NOTimeReady"); });
  // The yield is captured by value, so the award panel names the amounts that the player saw, even
  // if the panel stayed open for a while.
  SetListener(widgets.lingquBtn, [this, panel, yield] {
    panel.Close();
    view.XunlianChang_award->SetActive(false);
    LingquAwardAsync(WonOf(yield));
  });
}

}  // namespace ember
