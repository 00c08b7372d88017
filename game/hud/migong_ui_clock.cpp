// The mode's clock. It counts game time while a fight runs, and each tick drops what is over the second.
#include "engine/time/clock.h"
#include "engine/ui/label.h"
#include "engine/ui/rect.h"
#include "game/hud/migong_ui.h"
#include "game/hud/result/game_over_screen.h"
#include "game/level/cards/game_manager.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

constexpr int kArenaSeconds = 90;
constexpr int kBossTrialSeconds = 30;
constexpr int kHour = 3600;

}  // namespace

std::string ClockText(int seconds) {
  if (seconds <= kHour) return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
  return fmt::format("{}:{}", seconds / kHour, ClockText(seconds % kHour));
}

MiGongUI::ClockKind MiGongUI::ClockOfLevel() {
  switch (TempDataSave::Instance->wanfa) {
    case WanFaType::PvpZhanGuo: return ClockKind::Arena;
    case WanFaType::OnlyBoss:
    case WanFaType::OnlyBossEquip: return ClockKind::BossTrial;
    case WanFaType::WuJing:
    case WanFaType::JiXieWuJing: return ClockKind::Elapsed;
    case WanFaType::Normal: return MiGongManager::Instance->isEndLevel ? ClockKind::Elapsed : ClockKind::None;
    default: return ClockKind::None;
  }
}

void MiGongUI::StartClock() {
  clock_ = ClockOfLevel();
  if (clock_ == ClockKind::Arena) secondIndex = kArenaSeconds;
  if (clock_ == ClockKind::BossTrial) secondIndex = kBossTrialSeconds;
  jishiObj->SetActive(clock_ != ClockKind::None);
  Rect& place = *jishiObj->Get<Rect>();
  if (clock_ == ClockKind::Arena) place.SetAnchoredPosition({0, place.AnchoredPosition().y});  // that of the years
  jishiText->SetText(ClockText(secondIndex));
  bossEndHurtObj->SetActive(clock_ == ClockKind::BossTrial);
}

void MiGongUI::StepClock() {
  if (clock_ == ClockKind::None) return;
  // A fight that was won in time is not lost while its result is awaited.
  if (clock_ == ClockKind::Arena && GameManager::Instance->PhaseOf<BattlePhase>().BattleOver) return;
  if (clock_ == ClockKind::BossTrial)
    bossHurtNumText->SetText(std::to_string(TempDataSave::Instance->endBossIndexHurt));

  timeJiShi_ += Clock::Delta();
  if (timeJiShi_ <= 1) return;
  timeJiShi_ = 0;
  secondIndex += clock_ == ClockKind::Elapsed ? 1 : -1;
  jishiText->SetText(ClockText(secondIndex));
  if (secondIndex <= 0) UIGameOverScreen::Instance->EndShow(clock_ == ClockKind::BossTrial);
}

}  // namespace ember
