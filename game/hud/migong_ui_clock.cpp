// The mode's clock as it is shown; a boss trial also counts the damage.
#include "engine/ui/label.h"
#include "engine/ui/rect.h"
#include "game/hud/migong_ui.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

using Kind = LevelClock::Kind;

constexpr int kHour = 3600;

}  // namespace

std::string ClockText(int seconds) {
  if (seconds <= kHour) return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
  return fmt::format("{}:{}", seconds / kHour, ClockText(seconds % kHour));
}

void MiGongUI::PlaceClock() {
  const Kind kind = Master().clock.kind;
  jishiObj->SetActive(kind != Kind::None);
  bossEndHurtObj->SetActive(kind == Kind::BossTrial);
  Rect& place = *jishiObj->Get<Rect>();
  if (kind == Kind::Arena) place.SetAnchoredPosition({0, place.AnchoredPosition().y});  // that of the years
  ShowClock();
}

void MiGongUI::ShowClock() {
  const LevelClock& clock = Master().clock;
  if (clock.kind == Kind::None) return;
  jishiText->SetText(ClockText(clock.secondIndex));
  bossHurtNumText->SetText(std::to_string(ThisRun().endBossIndexHurt));
}

}  // namespace ember
