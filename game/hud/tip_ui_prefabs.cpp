/*
 * Plays a looping hint that fades in, then rises and dims, sinks and brightens, until HideTip
 * stops it. ShowTip goes through HideTip first, so a new text starts from rest.
 */
#include "game/hud/tip_ui_prefabs.h"

#include "engine/object/types.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"

namespace ember {
namespace {

const RegisterComponent<TipUIPrefabs> kRegistered("TipUIPrefabs");

constexpr float kFadeInSeconds = 0.3f;
constexpr float kSwingSeconds = 0.7f;
constexpr float kRise = 10;
constexpr float kAlphaAtTop = 0.45f;

}  // namespace

void TipUIPrefabs::ShowTip(std::string_view explain) {
  HideTip();
  if (explain.empty()) return;
  Owner().SetActive(true);
  tip->SetText(std::string(explain));
  tip->color.a = 0;
  const Ref<Tween> loop = Sequence(floater)->Append(FadeTo(tip, 1, kFadeInSeconds));
  // Two half swings: up to 10 at alpha 0.45, then back to 0 at alpha 1. Join lets each fade run
  // beside the move appended just before it.
  for (const auto& [height, alpha] : {std::pair{kRise, kAlphaAtTop}, std::pair{0.f, 1.f}}) {
    loop->Append(MoveAnchoredTo(floater->Get<Rect>(), {0, height}, kSwingSeconds)->SetEase(Ease::InOutSine));
    loop->Join(FadeTo(tip, alpha, kSwingSeconds)->SetEase(Ease::InOutSine));
  }
  loop->SetLoops(kEndless)->OnRealTime();
}

void TipUIPrefabs::HideTip() {
  // The loop must end before the reset, or it would overwrite the position and alpha again.
  KillTweensOf(*floater);
  floater->Get<Rect>()->SetAnchoredPosition(Vec2(0));
  tip->color.a = 1;
  Owner().SetActive(false);
}

}  // namespace ember
