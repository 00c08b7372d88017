/*
 * Plays the clip and hands its end to a single completion, which the clip's own end and the skip
 * both reach through FinishStory.
 */
#include "game/screens/lobby/guide/story_video.h"

#include <utility>

#include "engine/base/log.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<XinShouStoryVideoUi> kRegistered("XinShouStoryVideoUi");

}  // namespace

void XinShouStoryVideoUi::OnCreated() {
  if (!videoPlayer) return;
  videoPlayer->ended.Add([self = Ref(this)] { self->FinishStory(); });
}

void XinShouStoryVideoUi::PlayStory(std::function<void()> completion) {
  if (!videoPlayer) {
    LogError("[XinShouStoryVideoUi] 无法播放：RawImage 或 VideoPlayer 缺失");
    return completion();
  }
  if (onComplete) return;
  onComplete = std::move(completion);
  videoPlayer->Play();
}

void XinShouStoryVideoUi::FinishStory() {
  if (!onComplete) return;
  videoPlayer->Stop();
  // The member is emptied before the call, so a second end finds nothing and the completion may
  // start a story anew.
  std::exchange(onComplete, {})();
}

}  // namespace ember
