/*
 * Plays a clip by putting a copy of its template into the picture and moving all its tracks to one
 * shared time. Prepare or Play fills `loaded_`, Play makes the copy and gathers its tracks, and
 * Step advances the time until it raises `ended`. Stop drops the copy but keeps `loaded_`, so a
 * second Play needs no new load.
 */
#include "game/framework/widgets/video_player.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/object/types.h"
#include "engine/store/assets.h"
#include "engine/ui/control.h"
#include "game/framework/sound_system.h"

namespace ember {
namespace {

const RegisterComponent<VideoClip> kClip("VideoClip");
const RegisterComponent<Shot> kShot("Shot");
const RegisterComponent<Keys> kKeys("Keys");
const RegisterComponent<VideoPlayer> kPlayer("VideoPlayer");

// From 0 to 1 while `passed` goes from 0 to `seconds`.
float Ramp(float passed, float seconds) { return seconds > 0 ? std::clamp(passed / seconds, 0.f, 1.f) : 1; }

}  // namespace

void Shot::ShowAt(float time) {
  // The end is not part of the span: of two shots that meet at second 2, only the later one is
  // seen at 2.
  Owner().SetActive(from <= time && time < to);
  // Without a fade the alpha is left alone. With from 0 and fadeIn 0.5, the time 0.25 gives an
  // alpha of 0.5. An endless `to` keeps the second ramp at 1.
  if (fadeIn > 0 || fadeOut > 0)
    Owner().GetOrAdd<FadeGroup>()->alpha = Ramp(time - from, fadeIn) * Ramp(to - time, fadeOut);
}

void Keys::ShowAt(float time) {
  if (at.empty()) return;
  // `at` must ascend. For the moments 0 and 2, time 1 gives the entries 0 and 1 and a ramp of 0.5.
  // From 2 on, both are the last entry, and before the first moment both are the first, so the
  // value is held.
  const size_t passed = std::ranges::upper_bound(at, time) - at.begin();
  const size_t before = passed == 0 ? 0 : passed - 1, after = std::min(passed, at.size() - 1);
  const float share = Eased(ease, Ramp(time - at[before], at[after] - at[before]));
  const auto now = [&](const auto& values) { return glm::mix(values.at(before), values.at(after), share); };

  if (!shift.empty()) {
    Rect& area = *Owner().Get<Rect>();
    // The place is noted once, before the first shift overwrites it. Otherwise each frame would
    // add its shift to the last one. The factor -1 turns y down into the y up of the area.
    if (!home_) home_ = area.AnchoredPosition();
    area.SetAnchoredPosition(*home_ + now(shift) * Vec2(1, -1));
  }
  if (!scale.empty()) Owner().SetLocalScale({Vec2(now(scale)), 1});
  if (!turn.empty()) Owner().SetLocalAngles({0, 0, now(turn)});
  if (!alpha.empty()) Owner().GetOrAdd<FadeGroup>()->alpha = now(alpha);
}

void VideoPlayer::Prepare() {
  // The load may end after the player is gone, or after Play has already taken the clip on the
  // spot. In the second case `prepared` must not be raised again.
  LoadTemplate(clip, [self = Ref(this)](Template loaded) {
    if (self && !self->IsPrepared()) self->TakeClip(loaded);
  });
}

void VideoPlayer::TakeClip(Template loaded) {
  if (!loaded) LogWarning("{} has no clip \"{}\"", Owner().Path(), clip);
  // A missing clip is stored as well, so the player counts as prepared and does not search again.
  loaded_ = loaded;
  prepared.Raise(PathOf(*this));
}

void VideoPlayer::Play() {
  if (!IsPrepared()) TakeClip(FindTemplate(clip));
  Stop();
  SetAlpha(1);
  // Without a clip the length stays 0, so the next Step raises `ended` and whoever waits for it
  // goes on.
  time_ = length_ = 0;
  playing_ = true;
  if (*loaded_) MakeCopy();
}

void VideoPlayer::MakeCopy() {
  copy_ = Instantiate(*loaded_, {picture->Owner()});
  // Puts the centre of the wanted part on the pivot and enlarges the copy around it. With uvRect
  // 0.5, 0, 0.5, 1 the pivot is (0.75, 0.5) and the scale (2, 1), so the right half fills the
  // width. Neither width nor height may be 0.
  const Vec2 partCorner(uvRect.at(0), uvRect.at(1)), partSize(uvRect.at(2), uvRect.at(3));
  Rect& area = *copy_->Get<Rect>();
  area.SetSize(renderSize);
  area.SetPivot(partCorner + partSize / 2.f);
  area.SetAnchoredPosition(Vec2(0));
  copy_->SetLocalScale({1.f / partSize, 1});
  // Hidden objects count too, since a shot outside its span is inactive and must still be told the
  // time to come back.
  tracks_ = copy_->GetAllBelow<VideoTrack>(Hidden::Include);
  ShowTracks();

  const VideoClip& facts = *copy_->Get<VideoClip>();
  length_ = facts.length;
  // A clip without music leaves the background music that is playing.
  if (facts.music.empty()) return;
  Audio().Stop(SoundLayer::BG);
  Audio().Play(facts.music, SoundLayer::BG);
}

void VideoPlayer::Stop() {
  playing_ = false;
  tracks_.clear();
  Destroy(copy_);
}

void VideoPlayer::SetAlpha(float alpha) {
  // A fade still running would overwrite the new alpha.
  Kill(fade_);
  picture->Owner().GetOrAdd<FadeGroup>()->alpha = alpha;
}

Ref<Tween> VideoPlayer::FadeOut(float seconds) {
  Kill(fade_);
  return fade_ = FadeTo(picture->Owner().GetOrAdd<FadeGroup>(), 0, seconds)->OnRealTime();
}

void VideoPlayer::Step() {
  if (!playing_) return;
  time_ = std::min(time_ + Clock::RealDelta(), length_);
  ShowTracks();
  if (time_ < length_) return;
  // Cleared before `ended` is raised, so that a handler may call Play at once without its new run
  // being stopped here.
  playing_ = false;
  ended.Raise(PathOf(*this));
}

void VideoPlayer::ShowTracks() const {
  for (const Ref<VideoTrack>& track : tracks_) track->ShowAt(time_);
}

}  // namespace ember
