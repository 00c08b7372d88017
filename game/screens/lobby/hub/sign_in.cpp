// The weekly sign-in and those of the two festivals. Each is a series of rewards, one a day and in their order, that
// never begins again. Whoever closes the panel without claiming gets the day's reward all the same.
#include <algorithm>

#include "game/data/game_day.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/hub/main_view.h"
#include "game/screens/lobby/sign_in_claims.h"

namespace ember {

// What sets one sign-in apart from another. The functions below take a series by reference and the
// listeners keep that reference, so a series must outlive the panel, as the constants below do.
struct SignInSeries {
  int oneEventId;
  ConfigGetAward award;
  // A function and not a list, so that the constants can be built at compile time and the tables
  // are read when a panel needs them.
  std::vector<std::string> (*rewards)();  // a list for each day
  int64_t (*dayOf)(int time);             // no two claims on what this calls one day
};

namespace {

using namespace UIToolsHelper;

constexpr int kFestivalRows = 1;  // their type in the table Activity
// Counted from zero like the days below: these are the cells labelled 2, 4 and 7.
constexpr int kRichDays[] = {1, 3, 6};

std::vector<std::string> RewardsOf(const auto& rows) {
  std::vector<std::string> rewards;
  for (const auto& row : rows) rewards.push_back(row->Give);
  return rewards;
}
std::vector<std::string> WeekRewards() { return RewardsOf(Tables().GetLoginAwardDayList()); }
std::vector<std::string> FestivalRewards() { return RewardsOf(Tables().ActivityList(kFestivalRows)); }
int64_t DayOfMonth(int time) { return GameDate(time).day; }

constexpr SignInSeries kWeek{OneEventEnums::QianDaoTimes, ConfigGetAward::Sign, WeekRewards, GameDay};
constexpr SignInSeries kAutumn{OneEventEnums::GuoQingData, ConfigGetAward::GuoQingAward, FestivalRewards, DayOfMonth};
constexpr SignInSeries kSpring{OneEventEnums::ChunjieData, ConfigGetAward::ChunjieAward, FestivalRewards, DayOfMonth};

struct SignInWidgets {
  Ref<Object> signgrid;

  EMBER_FIELDS(signgrid)
};

struct DayCell {
  ClaimCell claim;
  Ref<Label> day_Text;
  Ref<Object> nowday;

  void Fields(auto& v) {
    v(".", claim);
    EMBER_VISIT(v, day_Text, nowday);
  }
};

// The count of claims is also the index of the next reward. With seven rewards, six claims leave
// one day and seven leave none; an empty table leaves none from the start.
bool HasDaysLeft(const SignInSeries& series) {
  return SignInClaimsOf(series.oneEventId).days < std::ssize(series.rewards());
}

// A last time of 0 stands for no claim yet and is tested first, so that it is not compared as if
// it were a day.
bool CanSign(const SignInSeries& series) {
  const int last = SignInClaimsOf(series.oneEventId).lastTime;
  return HasDaysLeft(series) && (last == 0 || series.dayOf(last) != series.dayOf(Player().NowServerTime()));
}

// Days count from zero. After two claims, days 0 and 1 are claimed, day 2 is claimable unless
// today's claim is made, and the later ones are locked.
ClaimState StateOfDay(const SignInSeries& series, int day) {
  const int claimed = SignInClaimsOf(series.oneEventId).days;
  if (day < claimed) return ClaimState::Claimed;
  return day == claimed && CanSign(series) ? ClaimState::Claimable : ClaimState::Locked;
}

}  // namespace

// The button stays until the last reward is claimed; its mark shows only while today's claim is
// open.
void MainView::ShowSignInButton() {
  SetGoActive(view.SignBtn, HasDaysLeft(kWeek));
  SetGoActive(view.SignBtn_tips, CanSign(kWeek));
}

void MainView::ShowSign() { ShowSeries(kWeek, Panel(view.signPart)); }
void MainView::ShowGuoqingPart() { ShowSeries(kAutumn, Panel(view.guoqingPart)); }
void MainView::ShowChunjiePart() { ShowSeries(kSpring, Panel(view.chunjiePart)); }

void MainView::ShowSeries(const SignInSeries& series, HubPanel panel) {
  // Whether there is something to claim is settled when the panel is drawn. Without that test,
  // closing the panel after the day's claim would end in the message SignError.
  const auto widgets = panel.Open<SignInWidgets>([this, &series, canSign = CanSign(series)] {
    if (canSign) ClaimDay(series);
  });
  const std::vector<std::string> rewards = series.rewards();
  // The cells come from the panel and the rewards from the tables, so the smaller number counts:
  // seven cells and five rewards fill five cells.
  for (int day = 0; day < std::min<int>(widgets.signgrid->ChildCount(), std::ssize(rewards)); ++day) {
    const auto cell = BindKeys<DayCell>(*widgets.signgrid->Child(day));
    cell.day_Text->SetText(std::to_string(day + 1));
    // The tables of the festivals have no such days, so the mark is for the weekly series alone.
    cell.nowday->SetActive(&series == &kWeek && std::ranges::count(kRichDays, day) > 0);
    ShowRewardList(cell.claim.rewardgrid, cell.claim.rewardItem, rewards[day]);
    cell.claim.ShowState(StateOfDay(series, day));
    // Each cell gets the same listener: a press claims the next day in order, whichever cell it
    // came from. The panel is then drawn again, which also replaces the answer to whether closing
    // still has to claim.
    SetListener(cell.claim.lingqu_Button, [this, &series, panel] {
      ClaimDay(series);
      ShowSeries(series, panel);
    });
  }
}

void MainView::ClaimDay(const SignInSeries& series) {
  if (!CanSign(series)) return Tell("SignError");
  // Read before the claim is stored, because storing moves the count on. After two claims this is
  // 2, the third reward, and 3 is stored; the request and the award panel both use the 2.
  const int day = SignInClaimsOf(series.oneEventId).days;
  StoreSignInClaims(series.oneEventId, {day + 1, Player().NowServerTime()});
  PlayerBaseHelper::OnGetAwardByConfigAsync(series.award, day, 0);
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, series.rewards().at(day));
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
}

}  // namespace ember
