/*
 * Plays clips in one of two ways, chosen anew in each call by whether the object has a Figure.
 * With one, calls are passed on to it; without one, head_ runs a clip and MoveObject applies its
 * root bone to the object's rest pose. SetTrigger enters the animator in the running list, which
 * is advanced in the Figures phase.
 */
#include "engine/draw/figure/animator.h"

#include "engine/draw/figure/figure.h"
#include "engine/draw/figure/game_figures.h"
#include "engine/draw/running_list.h"
#include "engine/object/types.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

constexpr std::string_view kObjectRig = "object";

const RegisterComponent<Animator> kRegistered("Animator");
const FrameWork kObjectClips(Phase::Figures, &RunningList<Animator>::AdvanceAll);

void PlayOnFigure(Figure& figure, ClipTrigger trigger) {
  const FigureClip* clip = figure.Data() ? figure.Data()->FindClip(trigger.clip) : nullptr;
  // A loop that already plays is left alone, so setting its trigger again and again does not throw
  // it back to its start.
  if (!clip || (clip->loop && figure.CurrentAnimation() == clip->name)) return;
  // Only the muted part is moved out; the clip and hold are still read below.
  PlayOptions options{.loop = clip->loop, .muted = std::move(trigger.muted)};
  if (!clip->loop && !trigger.hold)
    options.onEnd = [&figure] { figure.Play(GameFigures().RestingClip(), {.loop = true}); };
  figure.Play(trigger.clip, std::move(options));
}

}  // namespace

void Animator::SetTrigger(std::string_view name) {
  ClipTrigger trigger = GameFigures().Trigger(name);
  if (const Ref<Figure> figure = Owner().Get<Figure>()) return PlayOnFigure(*figure, std::move(trigger));
  const Rig* rig = GameFigures().FindRig(kObjectRig);
  const FigureClip* clip = rig ? rig->FindClip(trigger.clip) : nullptr;
  if (!clip) return;
  // Must come before the rest pose is read. Otherwise a clip cut off at scale 1.2 would make 1.2
  // the new rest, and the object would grow with each trigger.
  Rebind();
  restAngles_ = Owner().LocalAngles();
  restScale_ = Owner().LocalScale();
  head_ = Playhead(clip, clip->loop);
  MoveObject();
  RunningList<Animator>::Enter(*this);
}

void Animator::Rebind() {
  if (const Ref<Figure> figure = Owner().Get<Figure>()) return figure->Restart();
  if (!head_.Now().clip) return;
  head_ = {};
  MoveObject();
}

void Animator::Advance(float seconds) {
  if (const Ref<Figure> figure = Owner().Get<Figure>()) return figure->Advance(seconds);
  const FigureClip* const clip = head_.Now().clip;
  if (!clip) return;
  while (const std::optional<Playhead::Mark> mark = head_.Run(seconds)) {
    if (mark->event) Owner().Send(mark->event->name);
    // Whoever receives the event may destroy this animator or start another clip, and the
    // remaining marks of the old clip must then not be sent.
    if (!IsAlive() || head_.Now().clip != clip) return;
  }
  if (head_.Ended()) head_ = {};
  MoveObject();
}

std::string_view Animator::CurrentClip() const {
  if (const Ref<Figure> figure = Owner().Get<Figure>()) return figure->CurrentAnimation();
  return head_.Now().clip ? std::string_view(head_.Now().clip->name) : std::string_view();
}

void Animator::OnEnabled() {
  if (!start.empty()) SetTrigger(start);
  if (head_.Now().clip) RunningList<Animator>::Enter(*this);
}

void Animator::MoveObject() {
  const BoneMove move = SampleBone(head_.Now(), kRootBone);
  // The clip's angle counts the other way: a rest of 10 and a move of 30 give -20.
  Owner().SetLocalAngles(restAngles_ - Vec3(0, 0, move.angle));
  Owner().SetLocalScale(restScale_ * Vec3(move.scale, 1));
}

}  // namespace ember
