// The first seven days. Each day opens some tasks; a claimed task brings points, and the points open five chests.
// Everything is drawn anew from the record after each claim.
#include <algorithm>

#include "game/data/game_day.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/player/prizes.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/missions/first_week_claims.h"
#include "game/screens/lobby/missions/mission_rows.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kDays = 7;
// In the order of the chest flags in the record; the same index picks the rewards and goes to the
// service.
constexpr std::array<int, kFirstWeekChests> kPointsOfChest{100, 220, 320, 560, 660};
// The bar ends beyond the last chest: 560 points fill 0.8 of it.
constexpr float kPointsOfFullBar = 700;
constexpr int kChestRewards = 1014;               // of GlobalSet
constexpr int kTaskReward = 1, kChestReward = 2;  // what the service is asked for

struct DayTab {
  Ref<Object> select, unlock, lockday, daily_tips;
  Ref<Button> click_Button;

  EMBER_FIELDS(select, unlock, lockday, daily_tips, click_Button)
};

struct WeekChest {
  Ref<Object> shut, ready, yilingqu;
  Ref<Button> click_Button;

  EMBER_FIELDS(shut, ready, yilingqu, click_Button)
};

struct NewPlayerPanelView {
  Ref<Button> CloseBtn, closeawardMakbtn;
  Ref<Image> DailyShow_Image;
  Ref<Label> nowhydnum_Text, time_Text;
  Ref<Object> daylist_Content, leijiawarlist, award, awardlist, rewardObj;
  MissionRows rows;

  void Fields(auto& v) {
    EMBER_VISIT(v, CloseBtn, closeawardMakbtn, DailyShow_Image, nowhydnum_Text, time_Text, daylist_Content,
                leijiawarlist, award, awardlist, rewardObj);
    v(".", rows);
  }
};

// The points are not stored but summed from the claimed tasks, so they cannot drift apart from
// them. Opening a chest spends none. An id that the table lacks adds nothing.
int PointsOf(const FirstWeekClaims& claims) {
  int points = 0;
  for (const int id : claims.tasks) {
    if (const Rec<ActivityStart> task = Tables().GetActivityStartById(id)) points += task->Liveness;
  }
  return points;
}

// The later test wins. A task with 5 of 5 done is first set to complete, and then to claimed if
// its id is in the record; with 3 of 5 it keeps the open state it starts with.
MissionProgress ProgressOf(const ActivityStart& task, const FirstWeekClaims& claims) {
  MissionProgress progress{task.MissionID, Player().MissionCompete(task.Type, task.UseId, task.UseNum), task.UseNum};
  if (progress.done >= progress.target) progress.state = kMissionComplete;
  if (std::ranges::count(claims.tasks, task.MissionID) > 0) progress.state = kMissionClaimed;
  return progress;
}

// Asks for complete tasks only: a claimed one has another state and does not count, though its
// progress is full.
bool HasClaimableTask(int day, const FirstWeekClaims& claims) {
  return std::ranges::any_of(Tables().ActivityStartList(day),
                             [&](const auto& task) { return ProgressOf(*task, claims).state == kMissionComplete; });
}

// They can be seen before the service has answered.
void WelcomeHeroesOf(std::string_view rewards) {
  for (const RewardEntry& reward : ParseRewardList(rewards)) {
    if (reward.type == RewardType::Hero)
      Player().CreatePlayerHeroData(reward.id, 0, 1, 0, Tables().GetBaseCreatureDataByID(reward.id)->Skill);
  }
}

class NewPlayerView : public BaseUIView<NewPlayerPanelView> {
 public:
  void OnInit() override {
    SetListener(view.CloseBtn, [this] { Hide(); });
    SetListener(view.closeawardMakbtn, [this] { view.award->SetActive(false); });
    ToShow();
  }

  // Also serves as the redraw after a claim or a change of day. The record is read once and handed
  // on, so chests, days and tasks all show the same claims.
  void OnShow() override {
    const FirstWeekClaims claims = ReadFirstWeek();
    const int64_t passed = StoredTime(Player().NowServerTime()) - StoredTime(claims.start);
    view.award->SetActive(false);
    // What is left of the seven days: 2 days and 3 hours after the start, 4 days and 21 hours.
    view.time_Text->SetText(GetTimeNoSecond(kDays * kSecondsADay - passed));
    ShowChests(claims);
    // Days count from 1: the first 86399 seconds are day 1, and second 86400 begins day 2. After
    // the week the number passes 7 and all the tabs stay open.
    ShowDays(claims, static_cast<int>(passed / kSecondsADay) + 1);
    ShowTasks(claims);
  }

 private:
  void ShowChests(const FirstWeekClaims& claims) {
    const int points = PointsOf(claims);
    view.nowhydnum_Text->SetText(std::to_string(points));
    view.DailyShow_Image->SetFill(static_cast<float>(points) / kPointsOfFullBar);
    for (int i = 0; i < kFirstWeekChests; ++i) {
      const auto chest = BindKeys<WeekChest>(*view.leijiawarlist->Child(i));
      // Exactly one of the three is shown. With 320 points and nothing claimed, the first three
      // chests are ready and the last two shut; a claimed chest shows neither, whatever the
      // points.
      chest.shut->SetActive(!claims.chests[i] && points < kPointsOfChest[i]);
      chest.ready->SetActive(!claims.chests[i] && points >= kPointsOfChest[i]);
      chest.yilingqu->SetActive(claims.chests[i]);
      // Only the index is captured. The press reads the claims again, so it does not depend on
      // those of this drawing.
      SetListener(chest.click_Button, [this, i] { PressChest(i); });
    }
  }

  void ShowDays(const FirstWeekClaims& claims, int nowday) {
    for (int day = 1; day <= kDays; ++day) {
      // Days count from 1, children from 0.
      const auto tab = BindKeys<DayTab>(*view.daylist_Content->Child(day - 1));
      const bool isOpen = day <= nowday;
      // Tasks of a later day may already be complete, but the dot waits until that day is open.
      tab.daily_tips->SetActive(isOpen && HasClaimableTask(day, claims));
      tab.select->SetActive(day == selectday);
      SetOpenOneAndCloseOneObj(tab.unlock, isOpen, {tab.lockday});
      SetListener(tab.click_Button, [this, day, isOpen] {
        if (!isOpen) return;
        selectday = day;
        OnShow();
        // Done here and not in OnShow, which also runs after each claim and would then send the
        // list back to its top. It comes after the redraw, when the rows of the new day are in
        // place.
        view.rows.ScrollToTop();
      });
    }
  }

  void ShowTasks(const FirstWeekClaims& claims) {
    // Adding only appends, so without this each redraw would put the same tasks below the old
    // ones.
    view.rows.Clear();
    for (const Rec<ActivityStart>& task : Tables().ActivityStartList(selectday)) {
      // The two actions keep the record itself, not the loop's reference, because they run long
      // after the loop has ended.
      view.rows.Add({.name = task->Name,
                     .rewards = task->Reward,
                     .progress = ProgressOf(*task, claims),
                     .liveness = task->Liveness,
                     .goTo = [task] { GoTo(*task); },
                     .claim = [this, task] { Claim(*task); }});
    }
  }

  static void GoTo(const ActivityStart& task) {
    SendEvent(UINotifEnum::CLOSE_HUODONG_PANEL);
    Player().RefureCommonTaskTypeOneEvet(task.Type, task.UseId);
  }

  void Claim(const ActivityStart& task) {
    SendEvent(UINotifEnum::OPEN_AWARD_PANEL, task.Reward);
    PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::HuodongRenwu, task.MissionID, kTaskReward);
    SendEvent(UINotifEnum::UPDATE_MAIN_RES);
    // Read just before it is changed and written, since writing replaces the whole record: the ids
    // already there are kept and this one goes behind them.
    FirstWeekClaims claims = ReadFirstWeek();
    claims.tasks.push_back(task.MissionID);
    Store(claims);
  }

  // One that is not earned yet shows what it holds.
  void PressChest(int index) {
    FirstWeekClaims claims = ReadFirstWeek();
    // A claimed chest does not react, neither with a preview nor with a second request.
    if (claims.chests[index]) return;
    const std::string rewards = AsGiven(RewardGroup(Tables().GetGlobalByID(kChestRewards)->Value2, index));
    // The points are counted anew from the record. With 219 points the second chest only shows its
    // rewards, with 220 it is claimed.
    if (PointsOf(claims) < kPointsOfChest[index]) {
      view.award->SetActive(true);
      return ShowRewardList(view.awardlist, view.rewardObj, rewards);
    }
    PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::HuodongRenwu, index, kChestReward);
    claims.chests[index] = true;
    Store(claims);
    // The heroes are in the player model before the award panel is told to open.
    WelcomeHeroesOf(rewards);
    SendEvent(UINotifEnum::OPEN_AWARD_PANEL, rewards);
  }

  void Store(const FirstWeekClaims& claims) {
    // Comes before the redraw, because OnShow reads the record back and would otherwise show the
    // old claims.
    WriteFirstWeek(claims);
    OnShow();
    SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
  }

  // Kept over redraws, so a claim leaves the player on the day that was open. It begins with day
  // 1, whichever day of the week it is.
  int selectday = 1;
};

struct NewPlayerViewModule : BaseUIModule<NewPlayerView> {};

const RegisterScreen<NewPlayerViewModule> kRegistered("NewPlayerPanel");

}  // namespace
}  // namespace ember
