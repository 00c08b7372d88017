// The video before a draw's cards, and the camp's models of its three pools. The picture is there only while the video
// plays, and then takes all presses. An overlay that is hidden stops and is free again, without any completion.
#pragma once

#include <functional>
#include <map>

#include "engine/time/routine.h"
#include "game/framework/widgets/video_player.h"

namespace ember {

class ChoukaDonhuaUi : public Component {
 public:
  // False when it is busy, hidden or lacks its player; the completion then never runs.
  bool PlayAnimation(std::function<void()> completion);
  bool IsPlaying() const { return isPlaying; }
  // Hides the others; any tier but 1 to 3 hides all.
  void ShowPoolModel(int tier);

  void OnStart() override;
  void OnDisabled() override;

  EMBER_FIELDS(videoPlayer, playDelay, fadeDuration, playChouKaPanelDelay, PoolModel_1, PoolModel_2, PoolModel_3,
               Content)

  Ref<VideoPlayer> videoPlayer;
  float playDelay = 2;  // seconds from the start to the fade
  float fadeDuration = 1;
  float playChouKaPanelDelay = 3;  // from the start to the completion
  Ref<Object> PoolModel_1, PoolModel_2, PoolModel_3;
  Ref<Object> Content;             // gets their copies
  Handlers<> OnAnimationComplete;  // when the fade has ended

 private:
  Routine DelayedCallback(std::function<void()> completion) const;
  Routine FadeAfterDelay();
  void EndVideo();

  bool isPlaying = false;
  std::map<int, Ref<Object>> ChacePoolModels;
};

}  // namespace ember
