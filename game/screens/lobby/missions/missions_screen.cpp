// The missions screen: a tab for each type of mission. The daily ones fill a bar up to a chest, those of a chapter lead
// to the chapter's reward. Progress and states are the player model's; the screen only marks what is claimed.
#include <algorithm>

#include "engine/base/number.h"
#include "game/core/build_settings.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/screen.h"
#include "game/framework/ui_tools.h"
#include "game/player/prizes.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/missions/mission_rows.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kMissionReward = 1, kChapterReward = 2;  // what the service is asked for
// Each claimed daily mission brings this much, so the chest needs eight of them.
constexpr int kLivenessOfDaily = 10;
// The step from one marker to the next: they light up at 20, 40 and 60.
constexpr int kLivenessOfMarker = 20;
constexpr int kLivenessOfChest = 80;
// The bar goes by the number of claimed missions and not by their points: five of them fill 0.4.
constexpr float kBarShareOfDaily = 0.08f;
constexpr int kTicketsInChest = 2;

struct DailyHeader {
  Ref<Image> DailyShow_Image;
  Ref<Label> liveness_Text;
  Ref<Object> jindu1, jindu2, jindu3, DaliyLevel_btn_bukelingqu, DaliyLevel_btn_lingqu_lingqu, yilingqu;
  Ref<Button> Daliy_WanCheng_Button;

  EMBER_FIELDS(DailyShow_Image, liveness_Text, jindu1, jindu2, jindu3, DaliyLevel_btn_bukelingqu,
               DaliyLevel_btn_lingqu_lingqu, yilingqu, Daliy_WanCheng_Button)
};

struct ChapterMissionsHeader {
  Ref<Object> TaskRewardListParent, rewardObj, yilingqu;
  Ref<Label> RenWuWanCheng_Text, renwuLevelName_Text;
  Ref<Image> HeroExpShow_Image;
  Ref<Button> weidacheng, renwuLevel_WanCheng_Button;

  EMBER_FIELDS(TaskRewardListParent, rewardObj, yilingqu, RenWuWanCheng_Text, renwuLevelName_Text, HeroExpShow_Image,
               weidacheng, renwuLevel_WanCheng_Button)
};

// Ties a type of mission to its toggle, its dot and the header shown above its list, so that loops
// can treat the three tabs alike. The list in Tabs follows the order of these fields.
struct MissionTab {
  MissionType type;
  Ref<Toggle> toggle;
  Ref<Object> dot, header;
};

struct RenwuPanelView {
  Ref<Button> CloseBtn;
  Ref<Toggle> renwu_Toggle, chengjiu_Toggle, daily_Toggle;
  Ref<Object> Common_tips, Dotter_tips, daily_tips, renwuLevel, ChengJIuLevel, DaliyLevel;
  DailyHeader daily;
  ChapterMissionsHeader chapter;
  MissionRows rows;

  // Copies the references at each call, so it is of use only after the fields of the view have
  // been bound.
  std::array<MissionTab, 3> Tabs() const {
    return {{{kChapterMissions, renwu_Toggle, Common_tips, renwuLevel},
             {kAchievements, chengjiu_Toggle, Dotter_tips, ChengJIuLevel},
             {kDailyMissions, daily_Toggle, daily_tips, DaliyLevel}}};
  }

  void Fields(auto& v) {
    EMBER_VISIT(v, CloseBtn, renwu_Toggle, chengjiu_Toggle, daily_Toggle, Common_tips, Dotter_tips, daily_tips,
                renwuLevel, ChengJIuLevel, DaliyLevel);
    // These two objects are bound twice: above as something to show or hide with the tab, here as
    // the root under which the fields of the header are found.
    v("DaliyLevel", daily);
    v("renwuLevel", chapter);
    v(".", rows);
  }
};

// The numbers of these records: whether today's chest is taken, the current chapter, the entry tickets.
int NumberOf(int oneEventId) { return Player().GetFindOneEventData(oneEventId)->Extend; }

// The record must exist. It is changed in the model before it is sent, so a redraw right after
// this call already reads the new number.
void AddToNumberOf(int oneEventId, int amount) {
  const Rec<PlayerOneEventData> record = Player().GetFindOneEventData(oneEventId);
  record->Extend += amount;
  Player().SingerUpDatePlayerOneEventServerDict({record});
}

// Works on one open tab at a time. BuildTab loads its missions into MissionList, and the headers,
// counts and claims below all rest on that list, so it has to be loaded before any of them is
// used.
class RenWuView : public BaseUIView<RenwuPanelView> {
 public:
  void OnInit() override {
    SetListener(view.CloseBtn, [this] { Hide(); });
    SetListener(view.daily.Daliy_WanCheng_Button, [this] { ClaimChest(); });
    SetListener(view.chapter.renwuLevel_WanCheng_Button, [this] { ClaimChapter(); });
    // This button is shown only while missions of the chapter are unclaimed, so a press normally
    // ends in the message that the chapter is not finished.
    SetListener(view.chapter.weidacheng, [this] { ClaimChapter(); });
    for (const MissionTab& tab : view.Tabs()) {
      SetListener(tab.toggle, [this, type = tab.type](bool on) {
        // Changing tabs may also report the toggle that goes off; only the one that goes on opens
        // a tab.
        if (on) OpenTab(type);
      });
    }
    ToShow();
  }

  void OnShow() override {
    SetGoActive(view.daily_Toggle, !IsSteam());
    // On Steam the daily tab is hidden, so the screen opens with the chapter instead.
    OpenTab(IsSteam() ? kChapterMissions : kDailyMissions);
    ShowDots();
  }

  // Whatever the player gets may complete a mission, also the reward of another one.
  void Refresh() {
    // Rebuilds the open tab only, while the dots cover all three. Unlike OpenTab it does not
    // scroll, as it runs while the player is reading the list.
    BuildTab();
    ShowDots();
  }

 private:
  void OpenTab(MissionType type) {
    openType = type;
    for (const MissionTab& tab : view.Tabs()) {
      tab.header->SetActive(tab.type == type);
      // The tab may have been opened by code and not by a press, so the toggle has to follow. It
      // is set silently because its listener would call OpenTab again.
      if (tab.type == type) tab.toggle->SetSilently(true);
    }
    BuildTab();
    view.rows.ScrollToTop();
  }

  void ShowDots() const {
    for (const MissionTab& tab : view.Tabs()) tab.dot->SetActive(HasClaimableMission(tab.type));
    // The marks outside this screen follow the same missions. Refresh listens for another event,
    // so this does not bring it back here.
    SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
  }

  void BuildTab() {
    // Comes first, because both headers count the claimed missions in this list.
    MissionList = MissionsOf(openType);
    if (openType == kDailyMissions) ShowDailyHeader();
    if (openType == kChapterMissions) ShowChapterHeader();
    view.rows.Clear();
    for (const MissionProgress& progress : MissionList) {
      const Rec<Mission> mission = Tables().FindMissionData(progress.id);
      // Only daily missions bring points; the 0 of the other tabs hides the label in the row. The
      // actions keep the mission's record, since they run after the loop.
      view.rows.Add({.name = mission->Name,
                     .rewards = mission->Reward,
                     .progress = progress,
                     .liveness = openType == kDailyMissions ? kLivenessOfDaily : 0,
                     .goTo = [mission] { GoTo(*mission); },
                     .claim = [this, mission] { Claim(*mission); }});
    }
  }

  // Counts in the open tab. As points it has a meaning only while that is the daily one, which is
  // when the daily header and its chest can be seen.
  int Claimed() const {
    return static_cast<int>(std::ranges::count(MissionList, kMissionClaimed, &MissionProgress::state));
  }
  int Liveness() const { return Claimed() * kLivenessOfDaily; }

  void ShowDailyHeader() const {
    const DailyHeader& header = view.daily;
    header.liveness_Text->SetText(std::to_string(Liveness()));
    header.DailyShow_Image->SetFill(static_cast<float>(Claimed()) * kBarShareOfDaily);
    int needed = 0;
    for (const Ref<Object>& marker : {header.jindu1, header.jindu2, header.jindu3})
      marker->SetActive(Liveness() >= (needed += kLivenessOfMarker));
    // Points and record together give three states, one shown at a time: not earned, ready to
    // take, and taken.
    const bool isEarned = Liveness() >= kLivenessOfChest, isTaken = NumberOf(OneEventEnums::DeliayTask) != 0;
    header.DaliyLevel_btn_bukelingqu->SetActive(!isEarned);
    header.DaliyLevel_btn_lingqu_lingqu->SetActive(isEarned && !isTaken);
    header.yilingqu->SetActive(isEarned && isTaken);
  }

  void ClaimChest() {
    // Too few points end the press without a message; a chest already taken is answered with one.
    if (Liveness() < kLivenessOfChest) return;
    if (NumberOf(OneEventEnums::DeliayTask) != 0) return Tell("HaveReceiveAward");
    // The chest is marked as taken before the tickets are added. Both are numbers in records of
    // the player, so no award is requested here, and the rebuilt header reads the mark back.
    AddToNumberOf(OneEventEnums::DeliayTask, 1);
    AddToNumberOf(OneEventEnums::RuchangjuanNum, kTicketsInChest);
    BuildTab();
  }

  // The mission that bears the chapter's name and reward. None after the last chapter.
  static Rec<Mission> FirstOfChapter() {
    return Tables().FindLevelFirstTaskData(kChapterMissions, NumberOf(OneEventEnums::CommonTask));
  }
  bool AreAllClaimed() const { return Claimed() == std::ssize(MissionList); }

  void ShowChapterHeader() const {
    const ChapterMissionsHeader& header = view.chapter;
    const Rec<Mission> first = FirstOfChapter();
    // With no chapter left, a text for the finished campaign of missions takes the place of the
    // name, the reward list is empty and both buttons are hidden.
    header.renwuLevelName_Text->SetText(first ? first->ChapterName : Tables().GetLanguageByKey("AllMissonWanCheng"));
    header.RenWuWanCheng_Text->SetText(fmt::format("{}/{}", Claimed(), MissionList.size()));
    header.HeroExpShow_Image->SetFill(static_cast<float>(Claimed()) / static_cast<float>(MissionList.size()));
    ShowRewardList(header.TaskRewardListParent, header.rewardObj, first ? AsGiven(first->ChapterReward) : "");
    // While there is a chapter, exactly one of the two buttons is shown, depending on whether its
    // last mission has been claimed.
    SetGoActive(header.weidacheng, first && !AreAllClaimed());
    SetGoActive(header.renwuLevel_WanCheng_Button, first && AreAllClaimed());
    header.yilingqu->SetActive(!first);
  }

  void ClaimChapter() {
    // Fetched before the chapter number moves on. Asked for after that, it would be the first
    // mission of the next chapter, and the request and the award panel would name the wrong
    // reward.
    const Rec<Mission> first = FirstOfChapter();
    if (!first) return;
    if (!AreAllClaimed()) return Tell("LevelNotAccomplish");
    AddToNumberOf(OneEventEnums::CommonTask, 1);
    // While the screen is shown this event runs Refresh, which loads the missions of the new
    // chapter. The list is scrolled to its top after that, since Refresh leaves it where it was.
    SendEvent(UINotifEnum::UPDATE_MAIN_RES);
    view.rows.ScrollToTop();
    PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::Renwu, first->MissionID, kChapterReward);
    SendEvent(UINotifEnum::OPEN_AWARD_PANEL, AsGiven(first->ChapterReward));
  }

  void Claim(const Mission& mission) {
    // The state is set before the event, because the Refresh that follows reads it from the player
    // model: the row then shows as claimed and the header counts it. No other call here redraws
    // the tab.
    Player().ChangTaskOneEvent(mission.MissionID, kMissionClaimed);
    SendEvent(UINotifEnum::UPDATE_MAIN_RES);
    SendEvent(UINotifEnum::OPEN_AWARD_PANEL, mission.Reward);
    Player().ShowPlayerLevelUPByAward(mission.Reward);
    PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::Renwu, mission.MissionID, kMissionReward);
  }

  static void GoTo(const Mission& mission) {
    SendEvent(UINotifEnum::CLOSE_TASK_PANEL);
    // The id is text in this table, while the player model is given a number.
    Player().RefureCommonTaskTypeOneEvet(mission.SubType, ParseInt(mission.UseId));
  }

  // Outlives a refresh, so that the same tab is rebuilt. Each showing of the screen sets it anew.
  MissionType openType = kDailyMissions;
  std::vector<MissionProgress> MissionList;
};

struct RenWuViewModule : BaseUIModule<RenWuView> {
  RenWuViewModule() {
    // Claim and ClaimChapter count on this to redraw the tab; they only send the event.
    WhileShown(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.Refresh(); });
  }
};

const RegisterScreen<RenWuViewModule> kRegistered("RenwuPanel");

}  // namespace
}  // namespace ember
