// The mission leader gives the player one goal after the other. The number of the tutorial's record is the current
// step; a step is done by a mark of the tutorial, or by progress as a mission is.
#include "engine/base/number.h"
#include "engine/draw/figure/figure.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/player/guide_marks.h"
#include "game/player/heroes.h"
#include "game/player/request_helpers.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kEndsWithMark = 0, kEndsWithProgress = 1;  // a step's type
// Values of uiIndex for which LeadTo() opens the hero panel before the tutorial step.
constexpr int kChangeSkillGuide = 4, kWearPieceGuide = 7;

struct LeaderWidgets {
  Ref<Object> rewardItem, awardList;
  Ref<Figure> speaker;
  Ref<Label> speakerName, des_Text;
  Ref<Button> lingquBtn, gotoButton;

  EMBER_FIELDS(rewardItem, awardList, speaker, speakerName, des_Text, lingquBtn, gotoButton)
};

// The record's Extend holds the id of the current step. The record can be missing, so
// CurrentStep() checks it before reading the id.
Rec<PlayerOneEventData> Chain() { return Player().GetFindOneEventData(OneEventEnums::newPlayerGuide); }

// None after the last.
Rec<MissionLeader> CurrentStep() { return Chain() ? Tables().GetMissionLeaderDataByID(Chain()->Extend) : nullptr; }

// Any type other than kEndsWithMark is measured by progress. With a UseNum of 3, a count of 2 is
// not done, while 3 or more is.
bool IsDone(const MissionLeader& step) {
  if (step.type == kEndsWithMark) return HasGuideMark(step.uiIndex);
  return Player().MissionCompete(step.MissionType, ParseInt(step.UseId), step.UseNum) >= step.UseNum;
}

// Needs a step that came from CurrentStep(), which proves that Chain() exists.
void Claim(const MissionLeader& step) {
  PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::MissionLeader, step.id, 0);
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, step.Reward);
  // Moving Extend on makes CurrentStep() give the next step at once; the changed record is then
  // sent on.
  Chain()->Extend = step.nextid;
  Player().SingerUpDatePlayerOneEventServerDict({Chain()});
}

void LeadTo(const MissionLeader& step) {
  // A progress step with uiIndex 0 has no tutorial step to show, so its mission type and UseId
  // decide where the player is led.
  if (step.type == kEndsWithProgress && step.uiIndex == 0)
    return Player().RefureCommonTaskTypeOneEvet(step.MissionType, ParseInt(step.UseId));
  // The hero panel has to be asked for before the tutorial step that follows. It opens on the
  // first hero of the list, which must not be empty.
  if (step.uiIndex == kChangeSkillGuide || step.uiIndex == kWearPieceGuide)
    SendEvent(UINotifEnum::OPEN_HERO_PANEL, HeroesOwnedFirst().at(0)->ID);
  SendEvent(UINotifEnum::SHOW_PLAYERGUIDE_STEP, step.uiIndex);
}

// A voice is named like the figure of the hero or follower who has it.
std::string NameOfVoice(const std::string& voice) {
  // Heroes are searched before followers, so a hero's name wins if both have the same icon. When
  // neither matches, the name stays empty.
  for (const Rec<Creature>& hero : Tables().GetHeroDataList()) {
    if (hero->Icon == voice) return hero->Name;
  }
  for (const auto& [id, follower] : Tables().GetAllEntourageData()) {
    if (follower->Icon == voice) return follower->Name;
  }
  return "";
}

void LetSpeak(const LeaderWidgets& widgets, const std::string& voice) {
  widgets.speaker->SetData(FindFigure(voice));
  widgets.speakerName->SetText(NameOfVoice(voice));
  // Played on the UI layer because StopVoice() silences that layer as a whole.
  Audio().Play(voice, SoundLayer::UI);
}

void StopVoice() { Audio().Stop(SoundLayer::UI); }

}  // namespace

// Looks the step up anew on each call, so calling it after Claim() is enough to show the next goal
// or to hide the strip after the last.
void MainView::ShowMissionLeaderStrip() {
  const Rec<MissionLeader> step = CurrentStep();
  view.missionleadergo->SetActive(static_cast<bool>(step));
  if (!step) return;
  view.missionleader_Image_Text->SetText(step->showTip);
  view.MLeaderWanchengGo->SetActive(IsDone(*step));
}

// Needs a current step. Whether it is done is decided once, on opening, and picks the text, the
// voice and which of the two buttons is seen: story2 and sound2 when done, story1 and sound1
// before.
void MainView::showMissionLeader() {
  const Rec<MissionLeader> step = CurrentStep();
  const HubPanel panel = Panel(view.missionLeaderPart);
  const auto widgets = panel.Open<LeaderWidgets>(StopVoice);
  const bool isDone = IsDone(*step);
  ShowRewardList(widgets.awardList, widgets.rewardItem, step->Reward);
  widgets.des_Text->SetText(fmt::format("{}\n<color=#{}>（{}）</color>", isDone ? step->story2 : step->story1,
                                        isDone ? "266ff6" : "45FF86", step->showTip));
  LetSpeak(widgets, isDone ? step->sound2 : step->sound1);

  SetGoActive(widgets.lingquBtn, isDone);
  SetGoActive(widgets.gotoButton, !isDone);
  // The step is captured, so the claim is for the goal that was on display, even though Claim()
  // moves the record on. The strip is redrawn last, when the record already names the next step.
  SetListener(widgets.lingquBtn, [this, panel, step] {
    Claim(*step);
    panel.Close();
    ShowMissionLeaderStrip();
  });
  SetListener(widgets.gotoButton, [panel, step] {
    LeadTo(*step);
    panel.Close();
    // Only CloseBtn runs the function given to Open(); closing the panel directly does not, so the
    // voice is stopped here.
    StopVoice();
  });
}

}  // namespace ember
