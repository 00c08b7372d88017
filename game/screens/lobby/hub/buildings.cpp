// Camp, smithy and training ground are built once, before the player's eyes: the builders begin and end only while the
// hall lies open, not behind a popup, another screen or the tutorial's shade.
#include <algorithm>

#include "engine/draw/particles/particles.h"
#include "engine/time/routine.h"
#include "engine/ui/sight.h"
#include "game/framework/ui_tools.h"
#include "game/player/guide_marks.h"
#include "game/screens/lobby/hall/game_hall_manager.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

constexpr float kStepSeconds = 1.5f;

struct Building {
  BuildingMark mark;
  Ref<Button> site;
  Ref<Object> title, lock, effect;  // the smithy shows no lock

  void ShowState() const {
    UIToolsHelper::SetGoActive(effect, false);
    UIToolsHelper::SetGoActive(title, HasGuideMark(mark));
    UIToolsHelper::SetGoActive(lock, !HasGuideMark(mark));
  }
};

bool IsInSight(const Building& building) {
  const Object& site = building.site->Owner();
  const Ref<Object> hit = TopHitAt(SeenBox(site).Center());
  return hit && hit->IsWithin(site);
}

void Begin(const Building& building) {
  building.effect->SetActive(true);
  PlayParticles(*building.effect);
}

void Finish(const Building& building) {
  AddGuideMark(building.mark);
  GameHallManager::UpdateJianzhu();
  building.ShowState();
}

Routine Build(std::vector<Building> sites) {
  const auto areInSight = [sites] { return std::ranges::all_of(sites, IsInSight); };
  co_await Until(areInSight);
  for (const auto step : {&Begin, &Finish}) {
    do {
      co_await RealSeconds(kStepSeconds);
    } while (!areInSight());
    std::ranges::for_each(sites, step);
  }
}

}  // namespace

void MainView::ShowBuildings() {
  std::vector<Building> sites = {
      {kCampMark, view.troopsBtn, view.guyongbytittle, view.troopsBtn_lock, view.guyongbyJianZaoVfx},
      {kTrainingGroundMark, view.XunlianchangBtn, view.xunlianchangtitle, view.XunlianChang_Lock,
       view.xunlianchangJianZaoVfx},
      {kSmithyMark, view.baokuBtn, view.tiejiangputitle, nullptr, view.tiejiangpuJianZaoVfx}};
  for (const Building& building : sites) building.ShowState();
  std::erase_if(sites, [](const Building& building) {
    return HasGuideMark(building.mark) || (building.mark == kSmithyMark && CampaignLevel() < kSmithyLevel);
  });
  Stop(builders_);
  if (!sites.empty()) builders_ = SelfUIView->StartRoutine(Build(sites));
}

}  // namespace ember
