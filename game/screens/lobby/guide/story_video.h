// Plays the opening story, and tells of its end once, whether the clip ran out or was skipped.
#pragma once

#include <functional>

#include "game/framework/widgets/video_player.h"

namespace ember {

class XinShouStoryVideoUi : public Component {
 public:
  // Ignored while it plays. Without a player it ends at once.
  void PlayStory(std::function<void()> completion);
  void SkipStory() { FinishStory(); }

  void OnCreated() override;
  // A story that is hidden is dropped without its end.
  void OnDisabled() override { onComplete = {}; }

  EMBER_FIELDS(videoPlayer)

  Ref<VideoPlayer> videoPlayer;

 private:
  void FinishStory();

  std::function<void()> onComplete;  // set exactly while it plays
};

}  // namespace ember
