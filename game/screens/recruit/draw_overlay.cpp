/*
 * Plays the video over the screen and keeps one model per pool. PlayAnimation starts two routines
 * side by side: one calls the completion, the other fades the picture and ends the video.
 * isPlaying is set from the start until EndVideo and turns away a second call meanwhile.
 */
#include "game/screens/recruit/draw_overlay.h"

#include "engine/base/log.h"
#include "engine/object/types.h"
#include "engine/ui/control.h"

namespace ember {
namespace {

const RegisterComponent<ChoukaDonhuaUi> kRegistered("ChoukaDonhuaUi");

}  // namespace

void ChoukaDonhuaUi::OnStart() {
  if (!videoPlayer) return LogError("组件未赋值！");
  videoPlayer->Prepare();
}

void ChoukaDonhuaUi::OnDisabled() {
  if (isPlaying) EndVideo();
}

bool ChoukaDonhuaUi::PlayAnimation(std::function<void()> completion) {
  if (isPlaying) LogMessage("动画正在播放中");
  if (isPlaying || !IsRunning() || !videoPlayer) return false;
  StopRoutines();
  Object& picture = videoPlayer->picture->Owner();
  picture.SetActive(true);
  picture.MakeLastSibling();
  videoPlayer->Play();
  isPlaying = true;
  // Both waits count from this moment. With the default values the fade begins at second 2 and
  // ends at 3, which is also when the completion is due.
  StartRoutine(DelayedCallback(std::move(completion)));
  StartRoutine(FadeAfterDelay());
  return true;
}

Routine ChoukaDonhuaUi::DelayedCallback(std::function<void()> completion) const {
  co_await RealSeconds(playChouKaPanelDelay);
  if (completion) completion();
}

Routine ChoukaDonhuaUi::FadeAfterDelay() {
  co_await RealSeconds(playDelay);
  videoPlayer->FadeOut(fadeDuration);
  co_await RealSeconds(fadeDuration);
  EndVideo();
  OnAnimationComplete.Raise(PathOf(*this));
}

void ChoukaDonhuaUi::EndVideo() {
  isPlaying = false;
  videoPlayer->Stop();
  videoPlayer->SetAlpha(0);
  videoPlayer->picture->Owner().SetActive(false);
}

// A model is copied at the first showing of its tier and then reused. The loop switches on the one
// that matches, so a tier of 0 makes no copy and matches none.
void ChoukaDonhuaUi::ShowPoolModel(int tier) {
  const std::array originals = {PoolModel_1, PoolModel_2, PoolModel_3};
  if (tier >= 1 && tier <= std::ssize(originals) && !ChacePoolModels.contains(tier)) {
    ChacePoolModels[tier] = Copy(*originals[tier - 1], {Content});
  }
  for (const auto& [ofTier, model] : ChacePoolModels) model->SetActive(ofTier == tier);
}

}  // namespace ember
