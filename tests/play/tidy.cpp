#include "tests/play/tidy.h"

#include <algorithm>
#include <span>

#include "engine/base/text.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/particles/particles.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "tests/play/hand.h"
#include "tests/play/ink.h"
#include "tests/play/writing.h"

namespace ember {
namespace {

constexpr float kSlack = 3;  // units that no eye minds
constexpr float kFaint = 0.1f;
constexpr float kOfALetter = 0.25f;  // so much may be hidden
constexpr float kOfAButton = 0.2f;
// Made to pass over everything else, or to cover what it locks.
constexpr std::string_view kPassingScreens[] = {"/TipsPanel",   "/EffectPanel",   "/Notices/Notice", "/RoleSkillPanel",
                                                "/DamageMeter", "/ShenYuanStart", "/wujinpata_lock"};
// Meant to be covered, and to leave the canvas: the cards of a hand, and the tags that lie on the board.
constexpr std::string_view kLooseThings[] = {"/HandCards/", "/CellTips/"};

using Flaw = std::optional<std::string>;

// Something drawn, with what is asked about it again and again.
struct Thing {
  Shown shown;
  Object& object;
  const Label* label;
  Box box;
  bool mayCover;
  SolidInk ink;

  Box Unmasked() const { return box.Within(shown.clip); }
  bool IsControl() const { return shown.graphic && !label && object.Get<Control>(); }
};

bool LiesIn(const Object& object, std::span<const std::string_view> places) {
  return std::ranges::any_of(places, [path = object.Path()](auto place) { return Contains(path, place); });
}

Box WholeCanvas() { return {Vec2(0), CanvasSize()}; }

bool SticksOut(const Box& box, const Box& room, int axis) {
  return box.min[axis] < room.min[axis] - kSlack || box.max[axis] > room.max[axis] + kSlack;
}

bool SticksOut(const Box& box, const Box& room) { return SticksOut(box, room, 0) || SticksOut(box, room, 1); }

bool IsInked(const Shown& shown) {
  return shown.showing.alpha * shown.drawable->color.a > kFaint && !(shown.graphic && shown.graphic->IsBlank());
}

bool TakesHits(const Shown& shown) { return shown.graphic && shown.graphic->takesHits && shown.hitable; }

bool SpansCanvas(const Shown& shown) {
  return shown.graphic && !SticksOut(WholeCanvas(), shown.graphic->Area().BoxOnCanvas().Within(shown.clip));
}

// A mask or an opaque screen: the player's attention ends here.
bool IsBackdrop(const Shown& shown) {
  return SpansCanvas(shown) && IsInked(shown) && (TakesHits(shown) || shown.graphic->IsOpaque());
}

std::vector<Thing> ThingsInFront() {
  std::vector<Thing> things;
  const std::vector<Shown> all = ShownOnCanvases();
  const auto backdrop = std::find_if(all.rbegin(), all.rend(), IsBackdrop);
  for (const Shown& shown : std::span(backdrop.base(), all.end())) {
    if (As<Particles>(*shown.drawable) || shown.showing.alpha <= kFaint) continue;
    const Label* const label = As<Label>(*shown.drawable);
    if (!IsInked(shown) && (label || !TakesHits(shown))) continue;
    Object& object = shown.drawable->Owner();
    things.push_back({shown, object, label, SeenBox(object), !LiesIn(object, kPassingScreens), SolidInk(shown)});
  }
  return things;
}

std::string NameOf(const Thing& thing) {
  const std::string path = Replace(thing.object.Path(), "(Clone)", "");
  return thing.label ? fmt::format("{} \"{}\"", path, thing.label->PlainText()) : path;
}

// Whether the clip ends here because a list goes on, and fades out.
bool IsSoft(float edge, float clear, float whole) { return clear != whole && std::abs(edge - clear) < kSlack; }

// Its masks, without their soft sides.
Box HardEdges(const Shown& shown) {
  const auto& [clear, whole] = shown.soft;
  Box hard = shown.clip;
  for (const int axis : {0, 1}) {
    if (IsSoft(hard.min[axis], clear.min[axis], whole.min[axis])) hard.min[axis] = -SoftEdges::kFarAway;
    if (IsSoft(hard.max[axis], clear.max[axis], whole.max[axis])) hard.max[axis] = SoftEdges::kFarAway;
  }
  return hard;
}

Flaw CutText(const Thing& thing) {
  const bool cut = thing.label && thing.label->IsCutOff() && !thing.Unmasked().IsEmpty();
  return cut ? Flaw("is cut off: the text does not fit its rectangle") : std::nullopt;
}

Flaw Miswritten(const Thing& thing) {
  const std::string flaw = thing.label ? WrongForm(thing.label->PlainText()) : "";
  return flaw.empty() ? std::nullopt : Flaw(flaw);
}

// A picture may be cropped by a mask, and one that spans the canvas by the canvas.
Flaw CutByEdge(const Thing& thing) {
  const bool masked = thing.shown.clip != WholeCanvas(), mustBeWhole = thing.label || thing.IsControl();
  if (masked && (!mustBeWhole || thing.Unmasked().IsEmpty() || thing.object.GetAbove<InputField>())) return {};
  for (const int axis : {0, 1}) {
    const bool spans = !thing.label && thing.box.Size()[axis] >= CanvasSize()[axis];
    if (spans || !SticksOut(thing.box, HardEdges(thing.shown), axis)) continue;
    return masked ? "is cut off by its mask" : "lies outside the canvas";
  }
  return {};
}

// The nearest frame of the theme around it, unless it floats or is masked on the way there.
Ref<Image> FrameAround(const Object& object) {
  const Ref<Rect> rect = object.Get<Rect>();
  const Ref<Object> parent = object.Parent();
  if (!parent || !rect || rect->Wish().floats || parent->Get<Mask>()) return {};
  const Ref<Image> image = parent->Get<Image>();
  return image && image->Style() ? image : FrameAround(*parent);
}

Flaw OutOfFrame(const Thing& thing) {
  const Ref<Image> frame = thing.label || thing.IsControl() ? FrameAround(thing.object) : nullptr;
  if (!frame || thing.Unmasked().IsEmpty()) return {};
  const Box room = frame->Area().BoxOnCanvas();
  // A caption may hang on the rim of a button that is a picture.
  const bool hangs = frame->Owner().Get<Control>() && SticksOut(thing.box, room, 1) && thing.label &&
                     thing.label->FontSize() * 1.5f > thing.box.Size().y;
  return !hangs && SticksOut(thing.box, room) ? Flaw("sticks out of its frame") : std::nullopt;
}

bool CoversText(const Thing& cover, const Thing& text) {
  const Box box = text.Unmasked();
  if (cover.label) {
    const Vec2 shared = box.Within(cover.Unmasked()).Size();
    return shared.x > kSlack && shared.y > kSlack;
  }
  const float letter = text.label->FontSize() * text.object.Scale().y;
  const Ref<InputField> field = text.object.GetAbove<InputField>();
  if (field && cover.object.IsWithin(field->Owner())) return false;
  return cover.ink.ShareOf(box) * box.Area() > kOfALetter * letter * letter;
}

bool CoversControl(const Thing& cover, const Thing& control) {
  if (cover.object.IsWithin(control.object) || SpansCanvas(control.shown)) return false;
  const Box box = control.Unmasked();
  const float shared = box.Within(cover.Unmasked()).Area() / box.Area();
  if (TakesHits(cover.shown)) return shared > kOfAButton;
  // What a button shows may stand beside it in the tree.
  const bool belongs = cover.object.IsWithin(*control.object.Parent()) && !SticksOut(cover.box, control.box);
  return !belongs && (cover.label ? shared : cover.ink.ShareOf(box)) > kOfAButton;
}

Flaw Covered(const Thing& thing, std::span<const Thing> above) {
  if (thing.Unmasked().IsEmpty() || !(thing.label || thing.IsControl())) return {};
  for (const Thing& cover : above) {
    // A clear mask: what lies on it is meant to be in front.
    if (SpansCanvas(cover.shown) && TakesHits(cover.shown)) break;
    if (!cover.mayCover) continue;
    if (thing.label ? CoversText(cover, thing) : CoversControl(cover, thing)) return "is covered by " + NameOf(cover);
  }
  return {};
}

}  // namespace

std::vector<std::string> UntidyThings() {
  const std::vector<Thing> things = ThingsInFront();
  std::vector<std::string> flaws;
  for (size_t i = 0; i < things.size(); ++i) {
    const Thing& thing = things[i];
    Flaw flaw = Covered(thing, std::span(things).subspan(i + 1));
    for (const auto look : {CutText, CutByEdge, OutOfFrame, Miswritten}) flaw = flaw ? flaw : look(thing);
    if (LiesIn(thing.object, kLooseThings)) flaw = CutText(thing);
    if (flaw) flaws.push_back(NameOf(thing) + " " + *flaw);
  }
  return flaws;
}

std::vector<std::string> UntidyInBothWidths() {
  std::vector<std::string> flaws;
  for (const float width : {2340, 1920}) {
    SetCanvasSize({width, CanvasSize().y});
    PlayFrames(2);
    for (const std::string& flaw : UntidyThings()) flaws.push_back(fmt::format("{}: {}", width, flaw));
  }
  return flaws;
}

}  // namespace ember
