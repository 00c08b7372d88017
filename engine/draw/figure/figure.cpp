/*
 * Plays clips on two tracks and hands their present moments to the painter. SetData and OnCreated
 * lead to Restart, which clears the tracks, picks the skin and begins a clip. Advance turns the
 * marks that a track passes into messages and end callbacks, while Draw reads the heads without
 * moving them. The clips come from data_ and the looks from shown_, so both must share one rig.
 */
#include "engine/draw/figure/figure.h"

#include <algorithm>

#include "engine/draw/figure/dye.h"
#include "engine/draw/figure/figure_paint.h"
#include "engine/draw/figure/game_figures.h"
#include "engine/draw/running_list.h"
#include "engine/object/types.h"
#include "engine/time/frame.h"
#include "engine/ui/rect.h"

namespace ember {
namespace {

const RegisterComponent<Figure> kRegistered("Figure");
const FrameWork kFigures(Phase::Figures, &RunningList<Figure>::AdvanceAll);

}  // namespace

void Figure::SetData(const FigureData* data) {
  data_ = data;
  Restart();
}

void Figure::Restart() {
  ResetPose();
  shown_ = data_;
  if (!data_) return;
  SetSkin(skin);
  Play(animation.empty() ? GameFigures().RestingClip() : animation, {.loop = loop});
}

bool Figure::SetSkin(std::string_view name) {
  if (!data_) return false;
  // The family "h_spear" with the skin "Lv2" asks for the figure "h_spear_Lv2".
  const FigureData* form =
      name.empty() || name == "default" ? data_ : FindFigure(data_->family + "_" + std::string(name));
  // The playing clips are those of the data's rig.
  if (!form || form->body.rig != data_->body.rig) return false;
  shown_ = form;
  return true;
}

void Figure::ResetPose() {
  // The count of plays goes on rising, so that a loop in AdvanceTrack notices that its clip is
  // gone.
  for (Track& track : tracks_) track = {.plays = track.plays + 1};
}

std::vector<std::string> Figure::Animations() const { return data_ ? data_->Animations() : std::vector<std::string>(); }

bool Figure::Play(std::string_view name, PlayOptions options) {
  const FigureClip* clip = data_ ? data_->FindClip(name) : nullptr;
  if (!clip) return false;
  Track& track = tracks_.at(options.track);
  track = {Playhead(clip, options.loop), std::move(options), track.plays + 1};
  return true;
}

std::string_view Figure::CurrentAnimation(int track) const {
  const FigureClip* clip = tracks_.at(track).head.Now().clip;
  return clip ? std::string_view(clip->name) : std::string_view();
}

void Figure::Advance(float seconds) {
  for (Track& track : tracks_) AdvanceTrack(track, seconds);
}

void Figure::AdvanceTrack(Track& track, float seconds) {
  const int play = track.plays;
  // A message or a callback may end this object or start another clip on the track. Either stops
  // the loop, so the old clip's time does not run on into the new one.
  while (IsAlive() && track.plays == play) {
    const std::optional<Playhead::Mark> mark = track.head.Run(seconds);
    if (!mark) return;
    if (mark->event) {
      if (!std::ranges::count(track.options.muted, mark->event->name)) Owner().Send(mark->event->name);
    } else if (const std::function<void()> onEnd = track.options.onEnd) {
      // Runs a copy, as the callback may call Play, which replaces the options that held it.
      Guarded([this] { return Owner().Path(); }, onEnd);
    }
  }
}

float Figure::Height() const { return Owner().Get<Rect>() ? kWidgetFigureHeight : 1; }

Vec3 Figure::LocalPoint(Vec2 point) const { return Vec3(point.x * scaleX, point.y, 0) * Height(); }

void Figure::OnEnabled() {
  Drawable::OnEnabled();
  RunningList<Figure>::Enter(*this);
}

void Figure::Draw(Paint& paint, const Plane& plane, float alpha) const {
  if (!shown_) return;
  // A pose has 240 units to a soldier, so on a widget one unit is 800 / 240, about 3.33. Its y
  // points down, hence the minus below.
  const float unit = Height() / kFigureHeight;
  const Ref<Dye> dye = Owner().Get<Dye>();
  PaintFigure(paint, *shown_, tracks_[0].head.Now(), tracks_[1].head.Now(),
              {plane.x * (unit * scaleX), plane.y * -unit, plane.origin}, color.WithAlpha(color.a * alpha),
              dye ? dye->color : kUndyed);
}

}  // namespace ember
