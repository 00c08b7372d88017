// Camp, smithy and training ground are built once, also while the hub is hidden.
#include "engine/draw/particles/particles.h"
#include "game/core/time_helper.h"
#include "game/framework/ui_tools.h"
#include "game/player/guide_marks.h"
#include "game/screens/lobby/hall/game_hall_manager.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

// Used twice in a row: a building waits 1.5 seconds, then its effect runs for 1.5, so the mark is
// set about three seconds after ShowBuildings.
constexpr float kStepSeconds = 1.5f;

struct Building {
  BuildingMark mark;
  Ref<Object> title, lock, effect;  // the smithy shows no lock

  void ShowState() const {
    UIToolsHelper::SetGoActive(title, HasGuideMark(mark));
    UIToolsHelper::SetGoActive(lock, !HasGuideMark(mark));
  }
};

void Finish(const Building& building) {
  // The mark comes first, because both the hall and ShowState decide by it what to show.
  AddGuideMark(building.mark);
  GameHallManager::UpdateJianzhu();
  building.effect->SetActive(false);
  building.ShowState();
}

void Begin(const Building& building) {
  building.effect->SetActive(true);
  PlayParticles(*building.effect);
  // The building is copied into the timer, as the array it comes from is local to ShowBuildings.
  TimeHelper::Invoke([building] { Finish(building); }, kStepSeconds);
}

}  // namespace

void MainView::ShowBuildings() {
  const Building buildings[] = {
      {kCampMark, view.guyongbytittle, view.troopsBtn_lock, view.guyongbyJianZaoVfx},
      {kTrainingGroundMark, view.xunlianchangtitle, view.XunlianChang_Lock, view.xunlianchangJianZaoVfx},
      {kSmithyMark, view.tiejiangputitle, nullptr, view.tiejiangpuJianZaoVfx}};
  for (const Building& building : buildings) {
    building.ShowState();
    // A marked building is finished and needs no timer. The smithy also waits for the campaign to
    // reach kSmithyLevel, while the other two begin without that condition.
    if (HasGuideMark(building.mark) || (building.mark == kSmithyMark && CampaignLevel() < kSmithyLevel)) continue;
    TimeHelper::Invoke([building] { Begin(building); }, kStepSeconds);
  }
}

}  // namespace ember
