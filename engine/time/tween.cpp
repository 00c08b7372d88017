// Every tween can be put to any moment of its own time (Seek). Running one is seeking ever later moments; a sequence
// seeks each of its pieces, so time left at the end of one piece goes into the next by itself.
#include "engine/time/tween.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/time/frame.h"
#include "engine/time/free_ended.h"

namespace ember {

// Owns the tweens that run by themselves. A piece belongs to its sequence and moves only when that
// seeks it, so its own clock is not used.
struct Tweens {
  std::vector<std::unique_ptr<Tween>> running;  // null where a sequence has taken one over

  static std::vector<std::unique_ptr<Tween>>& All() { return Immortal<Tweens>().running; }

  static void Advance(Tween& tween) {
    if (!tween.IsGoing()) return;
    tween.time_ += Clock::Delta(tween.clock_);
    const bool well =
        Guarded([&object = *tween.target_] { return "tween of " + object.Path(); }, [&] { tween.Seek(tween.time_); });
    if (!well || tween.complete_) tween.End();
  }

  // What a completion makes stands behind `count`, and so begins in the next frame.
  static void RunPhase() {
    // Indexed anew each time, since a tween's calls may start others and move the vector's
    // storage.
    for (size_t i = 0, count = All().size(); i < count; ++i) {
      if (All()[i]) Advance(*All()[i]);
    }
    FreeEnded(All());
  }

  static bool Touches(const Tween& tween, const Object& target) {
    return tween.target_.Id() == target.Id() ||
           std::ranges::any_of(tween.pieces_, [&](const Tween::Piece& piece) { return Touches(*piece.tween, target); });
  }
  static void End(Tween& tween) { tween.End(); }
};

namespace {

// Slack in seconds for summed frame times: a tween of 0.3 seconds is over at 0.2999995 already.
constexpr double kRoundingError = 1e-6;

const FrameWork kTweens(Phase::Tweens, &Tweens::RunPhase);

Ref<Tween> TweenPlacement(Ref<Object> target, Vec3 to, float seconds, Vec3 (Transform::*get)() const,
                          void (Transform::*set)(Vec3)) {
  return TweenValue(target, to, seconds, [=] { return (*target.*get)(); }, [=](Vec3 value) { (*target.*set)(value); });
}

// The offsets that a shake passes through, from rest to rest.
std::vector<Vec3> Swings(const Shake& shake, int count, uint64_t seed) {
  Dice dice(seed);
  std::vector<Vec3> swings{Vec3(0)};
  // Gives count + 1 offsets, the first and last being zero. With a count of 10 and fading, the
  // nine swings between have the factors 1, 0.9 and so on down to 0.2.
  for (int i = 0; i < count - 1; ++i) {
    Vec3 swing = shake.strength * (shake.fadeOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1);
    // Each axis draws its own angle. A randomness of 0 keeps the full strength, 90 gives factors
    // from 0 to 1, and 180 from -1 to 1, so that a swing may change sides.
    for (int axis = 0; axis < 3; ++axis) swing[axis] *= std::cos(glm::radians(dice.Float(0, shake.randomness)));
    swings.push_back(i % 2 ? -swing : swing);
  }
  swings.emplace_back(0);
  return swings;
}

}  // namespace

Tween::Tween(Object& target, float seconds, std::function<Apply()> begin)
    : target_(target), seconds_(std::max(seconds, 0.f)), begin_(std::move(begin)) {}

Ref<Tween> Tween::SetEase(Ease ease) {
  ease_ = ease;
  return this;
}

Ref<Tween> Tween::SetDelay(float seconds) {
  delay_ = seconds;
  return this;
}

Ref<Tween> Tween::SetLoops(int passes, Loop loop) {
  // Any negative number means endless, and 0 becomes one pass.
  passes_ = passes < 0 ? std::numeric_limits<int>::max() : std::max(passes, 1);
  loop_ = loop;
  return this;
}

Ref<Tween> Tween::OnRealTime() {
  clock_ = TimeKind::Real;
  return this;
}

Ref<Tween> Tween::OnComplete(std::function<void()> completion) {
  completion_ = std::move(completion);
  return this;
}

// Appending starts at the end of the longest piece so far. After a piece of 1 second joined by one
// of 2, the next starts at 2.
Ref<Tween> Tween::Append(Ref<Tween> piece) { return Insert(seconds_, piece); }
Ref<Tween> Tween::Join(Ref<Tween> piece) { return Insert(pieces_.empty() ? 0 : pieces_.back().start, piece); }

Ref<Tween> Tween::AppendInterval(float seconds) {
  return Append(StartTween(*target_, seconds, [] { return [](float) {}; }));
}

Ref<Tween> Tween::AppendCall(std::function<void()> call) {
  // An empty piece without length carries the call as its completion, so it is made again whenever
  // the sequence passes here anew.
  AppendInterval(0);
  pieces_.back().tween->OnComplete(std::move(call));
  return this;
}

Ref<Tween> Tween::Insert(double start, Ref<Tween> piece) {
  auto& all = Tweens::All();
  // A piece already taken over has left an empty slot here, so it is not found again. The slot
  // stays until the next FreeEnded, which keeps the indices of a running phase valid.
  const auto place = std::find_if(all.rbegin(), all.rend(), [&](const auto& tween) { return tween.get() == &*piece; });
  if (place == all.rend()) Fail("a tween can be a piece of one sequence only");
  // The piece's length is read only now, so a delay or loops set on it later would not move what
  // follows.
  seconds_ = std::max(seconds_, start + piece->Length());
  pieces_.push_back({start, std::move(*place)});
  return this;
}

// The delay counts once, not for each pass: 0.5 seconds of delay and 3 passes of 2 seconds make
// 6.5.
double Tween::Length() const { return delay_ + seconds_ * passes_; }

// More than a question: it ends the tween when the target is gone.
bool Tween::IsGoing() {
  if (!target_ || target_->IsDying()) End();
  return IsAlive();
}

void Tween::End() {
  EndLife();
  for (const Piece& piece : pieces_) piece.tween->End();
}

void Tween::Seek(double time) {
  const bool over = time >= Length() - kRoundingError;
  const bool begun = apply_ != nullptr;
  // A finished tween ignores further seeking until it is wound back, and one that has not begun
  // ignores being wound back.
  if (!IsGoing() || (over && complete_) || (!begun && time < delay_ - kRoundingError)) return;
  // Called only once, so later passes start from the same value as the first.
  if (!begun) apply_ = begin_();

  // Whole passes plus the share of the current one: with a delay of 0.5 and passes of 2 seconds,
  // time 3.5 gives 1.5, which is pass 1 at share 0.5.
  const double passes = over ? passes_ : seconds_ > 0 ? std::max(time - delay_, 0.0) / seconds_ : 0;
  const int pass = std::min(Truncate(passes), passes_ - 1);
  // The old pass is shown to its end first, so that pieces not yet finished reach their ends and
  // completions.
  if (pass > pass_) ShowPass(pass_, 1);
  // Before its start all pieces are to come again, those at moment 0 too.
  if (time < 0 || (pass > pass_ && loop_ == Loop::Restart)) SeekPieces(-1);
  pass_ = pass;
  // Wound back before its start, a plain tween shows its start value, but a sequence must not, as
  // that would play its pieces at moment 0 again.
  if (time >= 0 || pieces_.empty()) ShowPass(pass, passes - pass);

  // Seeking back clears this, which lets the completion run again in the next pass.
  complete_ = over;
  if (over && completion_ && IsGoing()) {
    Guarded([&object = *target_] { return "tween of " + object.Path(); }, std::function(completion_));
  }
}

void Tween::ShowPass(int pass, double share) {
  if (!IsGoing()) return;
  // The share is turned round before easing, so the way back retraces the same curve.
  const bool backwards = loop_ == Loop::BackAndForth && pass % 2 == 1;
  const float way = Eased(ease_, static_cast<float>(backwards ? 1 - share : share));
  apply_(way);
  if (!pieces_.empty()) SeekPieces(way * seconds_);
}

// Going back, the later pieces are wound back first, so that an earlier one on the same value has the last word.
void Tween::SeekPieces(double time) {
  // Going from 1.5 to 0.5 over pieces starting at 0 and 1, the second returns to its start value
  // here, and the loop below puts the first at 0.5.
  if (time < std::exchange(piecesTime_, time)) {
    for (auto piece = pieces_.rbegin(); piece != pieces_.rend(); ++piece) {
      if (piece->start > time) piece->tween->Seek(-1);
    }
  }
  // Relies on starts that never decrease, which Append and Join ensure. At 1.2, a first piece of 1
  // second is finished and the next, starting at 1, gets 0.2.
  for (size_t i = 0; i < pieces_.size() && pieces_[i].start <= time + kRoundingError; ++i) {
    pieces_[i].tween->Seek(time - pieces_[i].start);
  }
}

Ref<Tween> StartTween(Object& target, float seconds, std::function<Tween::Apply()> begin) {
  return *Tweens::All().emplace_back(std::make_unique<Tween>(target, seconds, std::move(begin)));
}

Ref<Tween> Sequence(Ref<Object> target) {
  // It has no length until pieces are added. Any ease but linear would distort the pace of its
  // pieces.
  return StartTween(*target, 0, [] { return [](float) {}; })->SetEase(Ease::Linear);
}

Ref<Tween> MoveTo(Ref<Object> target, Vec3 position, float seconds) {
  return TweenPlacement(target, position, seconds, &Transform::Position, &Transform::SetPosition);
}

Ref<Tween> MoveLocallyTo(Ref<Object> target, Vec3 position, float seconds) {
  return TweenPlacement(target, position, seconds, &Transform::LocalPosition, &Transform::SetLocalPosition);
}

Ref<Tween> ScaleTo(Ref<Object> target, Vec3 scale, float seconds) {
  return TweenPlacement(target, scale, seconds, &Transform::LocalScale, &Transform::SetLocalScale);
}

Ref<Tween> TurnTo(Ref<Object> target, Vec3 angles, float seconds) {
  return TweenPlacement(target, angles, seconds, &Transform::LocalAngles, &Transform::SetLocalAngles);
}

Ref<Tween> ShakeRotation(Ref<Object> target, float seconds, Shake shake) {
  // At least 2, so that one swing lies between the two rests.
  const int count = std::max(Round(static_cast<float>(shake.vibrations) * seconds), 2);
  const auto begin = [=]() -> Tween::Apply {
    return [=, rest = target->LocalAngles(), swings = Swings(shake, count, Clock::Frame())](float share) {
      const float place = std::clamp(share, 0.f, 1.f) * static_cast<float>(count);
      // With a count of 5, share 0.5 is halfway between offsets 2 and 3. At share 1 the limit
      // keeps the last pair, which ends at rest.
      const int swing = std::min(Truncate(place), count - 1);
      target->SetLocalAngles(rest + glm::mix(swings[swing], swings[swing + 1], place - static_cast<float>(swing)));
    };
  };
  return StartTween(*target, seconds, begin)->SetEase(Ease::Linear);
}

void Kill(Ref<Tween> tween) {
  // A killed piece keeps its place in its sequence, which goes on without it.
  if (tween) Tweens::End(*tween);
}

void KillTweensOf(const Object& target) {
  for (const auto& tween : Tweens::All()) {
    if (tween && Tweens::Touches(*tween, target)) Tweens::End(*tween);
  }
}

}  // namespace ember
