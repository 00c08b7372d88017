// A skeletal figure, in the world or on a canvas, with its feet at its object's place. It plays clips on two tracks and
// sends their events as messages to its own object, whether it is drawn or not; it is posed only when it is drawn.
//
//   <Figure figure="yunlan" animation="idle"/>
#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/drawable.h"
#include "engine/draw/figure/model/figure_data.h"
#include "engine/draw/figure/model/playhead.h"

namespace ember {

// A soldier is 1 unit high at scale 1; on an object with a widget's rectangle, this many.
constexpr float kWidgetFigureHeight = 800;

// By name ("h_spear_Lv1") or by a path that ends in it; null when there is none. The data never ends.
const FigureData* FindFigure(std::string_view nameOrPath);
// For templates: throws for an unknown figure; the empty text is none.
void ParseValue(std::string_view text, const FigureData*& value);

// A new object at the top level, named like the figure, with a Figure and an Animator; none when there is no such
// figure. The widget has a rectangle too, and so the size of a figure on a screen.
Ref<Object> MakeFigureObject(std::string_view nameOrPath);
Ref<Object> MakeFigureWidget(std::string_view nameOrPath);

struct PlayOptions {
  bool loop = false;
  int track = 0;                   // the bones that the clip of track 1 moves follow it instead of track 0
  std::function<void()> onEnd;     // after each pass; not when another clip has begun before
  std::vector<std::string> muted;  // events that are not sent
};

class Figure : public Drawable {
 public:
  // Null without data.
  const FigureData* Data() const { return data_; }
  // Takes the data, null too, and starts anew.
  void SetData(const FigureData* data);
  // Drops whatever plays and begins with `skin` and `animation`. Without `animation` the resting clip plays.
  void Restart();

  // "default", or what follows the last "_" in the name of another form of this figure ("Lv2", "Q").
  // Answers whether there is such a skin.
  bool SetSkin(std::string_view name);
  // Stops both tracks: the figure stands in its stance.
  void ResetPose();

  std::vector<std::string> Animations() const;
  // Begins at once; a clip that does not loop holds its last pose. Without such a clip nothing changes: false.
  bool Play(std::string_view name, PlayOptions options = {});
  // Empty when the track plays nothing.
  std::string_view CurrentAnimation(int track = 0) const;
  // The frame does this for every running figure. Any pose shows at once, so 0 only sends events at a clip's start.
  void Advance(float seconds);

  // A point of the data's fight, mirrored as the figure faces, in the object's own units.
  Vec3 LocalPoint(Vec2 point) const;

  void OnCreated() override { Restart(); }
  void OnEnabled() override;
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;

  void Fields(auto& v) {
    Drawable::Fields(v);
    v("figure", data_);
    EMBER_VISIT(v, skin, animation, loop, scaleX);
  }

  std::string skin;
  std::string animation;
  bool loop = true;
  float scaleX = 1;  // facing: negative looks left

 private:
  struct Track {
    Playhead head;
    PlayOptions options;
    int plays = 0;  // tells a listener's new clip from the one that called it
  };

  void AdvanceTrack(Track& track, float seconds);
  float Height() const;

  const FigureData* data_ = nullptr;
  const FigureData* shown_ = nullptr;  // the data in the current skin
  std::array<Track, 2> tracks_;
};

}  // namespace ember
