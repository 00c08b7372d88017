// A tween changes a value of an object over time; a sequence lays tweens out on one timeline:
//
//   ScaleTo(card, Vec3(1), 0.3f)->SetEase(Ease::OutBack)->OnComplete(...);
//   Sequence(card)->Append(MoveTo(card, a, 1))->Join(ScaleTo(card, s, 1))->AppendInterval(0.5f);
//
// It reads its start value when it begins, after its delay, and goes on while its target is hidden. It ends without
// completion when it is killed or its target is destroyed. A reference to it reads none after its end.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/object/object.h"
#include "engine/time/clock.h"
#include "engine/time/ease.h"

namespace ember {

enum class Loop { Restart, BackAndForth };
inline constexpr int kEndless = -1;

class Tween : public Entity {
 public:
  // Sets the value for a share of the way.
  using Apply = std::function<void(float share)>;

  // `begin` reads the start value and gives the function that applies the shares. Make tweens by StartTween.
  Tween(Object& target, float seconds, std::function<Apply()> begin);

  // OutQuad unless set; a sequence is linear.
  Ref<Tween> SetEase(Ease ease);
  Ref<Tween> SetDelay(float seconds);
  // The number of passes, or kEndless.
  Ref<Tween> SetLoops(int passes, Loop loop = Loop::Restart);
  // Game time unless set. A piece of a sequence follows the sequence.
  Ref<Tween> OnRealTime();
  Ref<Tween> OnComplete(std::function<void()> completion);

  // For sequences. A piece is set up before it is handed over. Join starts it together with the piece before.
  Ref<Tween> Append(Ref<Tween> piece);
  Ref<Tween> Join(Ref<Tween> piece);
  Ref<Tween> AppendInterval(float seconds);
  Ref<Tween> AppendCall(std::function<void()> call);

 private:
  friend struct Tweens;
  struct Piece {
    double start;
    std::unique_ptr<Tween> tween;
  };

  Ref<Tween> Insert(double start, Ref<Tween> piece);
  double Length() const;
  bool IsGoing();
  void Seek(double time);
  void ShowPass(int pass, double share);
  void SeekPieces(double time);
  void End();

  Ref<Object> target_;
  double seconds_;
  std::function<Apply()> begin_;
  Apply apply_;
  std::function<void()> completion_;
  std::vector<Piece> pieces_;
  Ease ease_ = Ease::OutQuad;
  Loop loop_ = Loop::Restart;
  TimeKind clock_ = TimeKind::Game;
  int passes_ = 1;
  double delay_ = 0;

  double time_ = 0;
  int pass_ = 0;
  double piecesTime_ = 0;
  bool complete_ = false;
};

Ref<Tween> StartTween(Object& target, float seconds, std::function<Tween::Apply()> begin);
Ref<Tween> Sequence(Ref<Object> target);

// Any value that can be mixed. Both functions are called only while the target lives.
template <class T, class Get, class Set>
Ref<Tween> TweenValue(Ref<Object> target, T to, float seconds, Get get, Set set) {
  return StartTween(*target, seconds, [=]() -> Tween::Apply {
    return [=, from = T(get())](float share) { set(share == 1 ? to : from + (to - from) * share); };
  });
}

Ref<Tween> MoveTo(Ref<Object> target, Vec3 position, float seconds);
Ref<Tween> MoveLocallyTo(Ref<Object> target, Vec3 position, float seconds);
Ref<Tween> ScaleTo(Ref<Object> target, Vec3 scale, float seconds);
// To absolute local angles, through whole turns.
Ref<Tween> TurnTo(Ref<Object> target, Vec3 angles, float seconds);

struct Shake {
  Vec3 strength{0, 0, 10};  // degrees
  int vibrations = 10;      // a second
  float randomness = 90;    // 0 swings evenly to and fro, 180 anyhow
  bool fadeOut = true;
};
// Ends at the angles with which it began.
Ref<Tween> ShakeRotation(Ref<Object> target, float seconds, Shake shake);

// None does nothing.
void Kill(Ref<Tween> tween);
// Also the sequences that have a piece on it.
void KillTweensOf(const Object& target);

}  // namespace ember
