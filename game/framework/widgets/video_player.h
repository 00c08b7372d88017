// A video is a few drawings that move. Its clip is a prefab with a length, whose objects say when they are seen (Shot)
// and how they move (Keys), in seconds of the clip:
//
//   <prefab name="Dawn" as="box"><VideoClip length="3"/>
//     <box size="* *"><Shot from="0" to="2" fadeIn=".5"/>
//       <image sprite="sun" size="300 300"><Keys at="0 2" shift="0 0; 0 -200" scale="1 1.4"/></image>
//     </box>
//   </prefab>
//
// The player keeps one copy of the clip in its picture, a masked box, and moves it on real time:
//
//   <box name="RawImage" size="2340 1080" mask="true" alpha="1"/>
//   <box name="Video Player"><VideoPlayer clip="Dawn" picture="RawImage"/></box>
#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/handlers.h"
#include "engine/store/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect.h"

namespace ember {

// On the root of a clip.
class VideoClip : public Component {
 public:
  EMBER_FIELDS(length, music)

  float length = 1;
  std::string music;  // begins anew with each play, and goes on after it
};

// What follows the clip's time.
class VideoTrack : public Component {
 public:
  virtual void ShowAt(float time) = 0;
};

// Shows its object for a while; its figures and particles begin then.
class Shot : public VideoTrack {
 public:
  void ShowAt(float time) override;

  EMBER_FIELDS(from, to, fadeIn, fadeOut)

  float from = 0, to = std::numeric_limits<float>::infinity();
  float fadeIn = 0, fadeOut = 0;
};

// Values at the moments `at`, eased in between and held before and after. A list has one entry a moment, or none.
class Keys : public VideoTrack {
 public:
  void ShowAt(float time) override;

  EMBER_FIELDS(at, shift, scale, turn, alpha, ease)

  std::vector<float> at;
  std::vector<Vec2> shift;  // from where the template puts it, y down
  std::vector<float> scale, turn, alpha;
  Ease ease = Ease::InOutSine;

 private:
  std::optional<Vec2> home_;
};

class VideoPlayer : public Component {
 public:
  // Loads the clip and raises `prepared` in a later frame. A clip that is missing is logged, and has no length.
  void Prepare();
  bool IsPrepared() const { return loaded_.has_value(); }
  // From 0, with a fresh copy and an opaque picture. An unprepared player loads its clip on the spot.
  void Play();
  // Holds the clip's time, so that `ended` does not come.
  void Pause() { playing_ = false; }
  // The copy is gone. Hiding the player stops it too.
  void Stop();
  bool IsPlaying() const { return playing_; }

  // Of the whole picture. Each ends a fade that runs.
  void SetAlpha(float alpha);
  Ref<Tween> FadeOut(float seconds);

  void Step() override;
  void OnDisabled() override { Stop(); }

  EMBER_FIELDS(clip, picture, renderSize, uvRect)

  Handlers<> prepared, ended;  // the last picture stays after the end
  std::string clip;
  Ref<Rect> picture;
  Vec2 renderSize{2340, 1080};            // of the copy
  std::vector<float> uvRect{0, 0, 1, 1};  // the part of it that fills the picture: left, bottom, width, height

 private:
  void TakeClip(Template loaded);
  void MakeCopy();
  void ShowTracks() const;

  std::optional<Template> loaded_;
  Ref<Object> copy_;
  std::vector<Ref<VideoTrack>> tracks_;
  Ref<Tween> fade_;
  float time_ = 0, length_ = 0;
  bool playing_ = false;
};

}  // namespace ember
