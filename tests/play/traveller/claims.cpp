/*
 * Collects the rewards that wait in the hall's panels. Most claims are pressed through
 * PressWhileThere, which goes on until the button can no longer be pressed, so nothing has to be
 * counted beforehand. ClaimWhatIsDue opens most panels only when the hall shows a mark for them,
 * while ClaimWhatNoDotShows goes without such a mark. Both enter panels through Visit and expect
 * to start in the hall.
 */
#include "game/data/tables/all_config_controller.h"
#include "game/screens/lobby/hub/main_view.h"
#include "tests/play/eyes.h"
#include "tests/play/traveller/errands.h"
#include "tests/play/traveller/ways.h"

namespace ember::traveller {
namespace {

constexpr int kLevelThatOpensTheSmithy = 15;

void PressWhileThere(std::string_view name) {
  // Answering false has the question asked again after each press. A button that is absent from
  // the start is never pressed, and that is no failure.
  WaitFor(fmt::format("the last {}", name), [&] {
    if (!CanPress(name)) return true;
    PressAndSettle(name);
    return false;
  });
}

void ReadMail() {
  for (size_t letter = 0; letter < Player().GetPlayerMailList().size(); ++letter) {
    Press(*Listed("MailList", letter));
    PressWhileThere("getBtn");
  }
}

void ClaimMissions() {
  for (const std::string_view tab : {"daily_Toggle", "renwu_Toggle", "chengjiu_Toggle"}) {
    if (!CanSee(tab)) continue;
    Press(tab);
    LookAround(tab);
    // The level rewards are claimed after the tasks. Should a task be ready again by then, the
    // whole round is repeated.
    do {
      PressWhileThere("RenwuPanel/TaskBookListParent[1]/lingquGo");
      if (CanSee("DaliyLevel_btn_lingqu_lingqu")) PressAndSettle("Daliy_WanCheng_Button");
      PressWhileThere("renwuLevel_WanCheng_Button");
    } while (CanPress("RenwuPanel/TaskBookListParent[1]/lingquGo"));
  }
}

// A panel of the hub, which some claims close.
void ClaimIn(std::string_view button, std::string_view panel, std::string_view claim) {
  Visit(button, [&] {
    PressWhileThere(fmt::format("{}/{}", panel, claim));
    // The claim may have closed the panel already, and then there is no close button to press.
    if (CanSee(panel)) Press(fmt::format("{}/CloseBtn", panel));
  });
}

void ClaimFunds() {
  PressAndSettle("RMBPart/gotoBtn");
  Press("jijin_Tog");
  for (const std::string_view fund : {"chengchang_Toggle", "zhuxian_Toggle", "hero_Toggle"}) {
    Press(fund);
    for (const Ref<Button>& button : WidgetNamed("gridcontent")->GetAllBelow<Button>()) {
      // The grid holds other buttons too; only those of this name claim something.
      if (button->Owner().Name() != "claim_Button") continue;
      Press(button->Owner());
      Settle();
    }
  }
}

void OpenBoxes() {
  for (const std::string_view box : {"putong", "jinjie", "haohua"}) {
    if (CanSee(fmt::format("{}/kelingqu", box))) PressAndSettle(box);
  }
}

// The steps that only show a screen are taken at once; the others come true on the way.
void FollowTheLeader() {
  constexpr int kShowsAScreen = 0;
  // Chain and step are read anew each time, because a reward taken or a screen visited can move
  // the chain on.
  WaitFor("the leader's last step of the day", [] {
    const Rec<PlayerOneEventData> chain = Player().GetFindOneEventData(OneEventEnums::newPlayerGuide);
    const Rec<MissionLeader> step = Tables().GetMissionLeaderDataByID(chain->Extend);
    const bool isDone = CanSee("MLeaderWanchengGo");
    // Stops at the end of the chain, or at an unfinished step that asks for more than showing a
    // screen. A finished step of whatever type is still claimed.
    if (!step || (!isDone && step->type != kShowsAScreen)) return true;
    Visit("missionLeaderBtn", [&] { Press(isDone ? "missionLeaderPart/lingquBtn" : "missionLeaderPart/gotoButton"); });
    return false;
  });
}

}  // namespace

void ClaimWhatNoDotShows() {
  ClaimIn("RMBBtn", "RMBPart", "lingqu_Button");
  Visit("RMBBtn", ClaimFunds);
  if (CampaignLevel() >= kLevelThatOpensTheSmithy) Visit("baokuBtn", OpenBoxes);
}

void ClaimWhatIsDue() {
  if (CanSee("MailBtn_tips")) Visit("mailBtn", ReadMail);
  if (CanSee("SignBtn_tips")) ClaimIn("SignBtn", "signPart", "lingqu_Button");
  if (CanSee("XunlianChang_award")) ClaimIn("XunlianchangBtn", "XunlianChangPart", "lingquBtn");
  // Runs without a mark, and before the look at TaskBtn_tips, so that missions which fall due
  // meanwhile are noticed.
  FollowTheLeader();
  if (CanSee("TaskBtn_tips")) Visit("TaskBtn", ClaimMissions);
}

}  // namespace ember::traveller
