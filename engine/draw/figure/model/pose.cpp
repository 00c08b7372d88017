// A body is posed in four passes: keys give each bone a move; trailing bones swing against the way their pivot has
// just travelled; frames are chained from the root; reaching limbs bend to their ends.
#include "engine/draw/figure/model/pose.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace ember {
namespace {

constexpr float kLagSeconds = 0.09f;
constexpr glm::vec2 kLagDegreesPerUnit{0.75f, 0.6f};
constexpr float kMostLagDegrees = 42;

float Eased(KeyEase ease, float t) {
  switch (ease) {
    case KeyEase::In: return t * t;
    case KeyEase::Out: return t * (2 - t);
    case KeyEase::Even: return t;
    case KeyEase::Smooth: break;
  }
  return t * t * (3 - 2 * t);
}

BoneMove Mixed(const BoneMove& a, const BoneMove& b, float t) {
  return {glm::mix(a.angle, b.angle, t), glm::mix(a.shift, b.shift, t), glm::mix(a.scale, b.scale, t),
          glm::mix(a.alpha, b.alpha, t)};
}

float DegreesOf(glm::vec2 direction) { return glm::degrees(std::atan2(direction.y, direction.x)); }

bool Moves(ClipMoment moment, int bone) { return moment.clip && !moment.clip->keys[bone].empty(); }

// A looping clip wraps: 0.03 s into a clip of 1 s the earlier moment is 0.94. Others stop at 0, so
// at their start they lend no swing.
ClipMoment Earlier(ClipMoment moment) {
  moment.time -= kLagSeconds;
  if (moment.time < 0) moment.time = moment.clip && moment.clip->loop ? moment.time + moment.clip->length : 0;
  return moment;
}

// One body at one moment.
class Skeleton {
 public:
  Skeleton(const FigureBody& body, ClipMoment moment, ClipMoment over, bool seated)
      : body_(body), bones_(body.rig->bones), moment_(moment), over_(over), seated_(seated) {
    // Sample overwrites the joints, so the earlier pose comes first and only its origins are kept.
    // Reaches come last because they aim at the swung pose; each sees the bends of those before
    // it.
    Sample(Earlier(moment), Earlier(over));
    std::vector<glm::vec2> earlier(bones_.size());
    std::ranges::transform(joints_, earlier.begin(), [](const Joint& joint) { return joint.frame.origin; });
    Sample(moment, over);
    Trail(earlier);
    for (const LimbReach& reach : body.rig->reaches) Bend(reach);
  }

  // Moves the whole body so that its seat, as it lies in the stance, follows the seat of the mount.
  void SitOn(const Skeleton& mount) {
    // Only the place and turn of the saddle are taken, so the rider keeps its own size. Joint
    // frames already contain the body's size but Offset does not, hence the factor.
    const Affine& saddle = mount.joints_[mount.body_.rig->seat].frame;
    const int seat = body_.rig->seat;
    const Affine toSeat = Affine::Of(saddle.origin, saddle.Degrees()) * Affine::Of(-Offset(seat) * body_.size);
    for (Joint& joint : joints_) joint.frame = toSeat * joint.frame;
  }

  // From the plane of the bone's drawings.
  Affine Plane(int bone) const {
    // The bone's build is applied here and not in the joint frame, so a thick arm does not thicken
    // the hand; Offset stretches the distance to the child instead.
    return joints_[bone].frame * Affine::Of({0, 0}, 0, body_.build[bone].scale) * Affine::Of(-DrawnPivot(bone));
  }

  void AddPieces(std::vector<PlacedPiece>& pieces) const {
    const std::vector<RigSlot>& slots = body_.rig->slots;
    size_t lineStart = pieces.size();
    for (size_t i = 0; i < slots.size(); ++i) {
      // Has to come before the skip below: an empty first slot still opens a new line, whose rims
      // must not slip under the line before.
      if (i > 0 && slots[i].line != slots[i - 1].line) lineStart = pieces.size();
      const WornPart worn = WornIn(i);
      if (worn.piece == kNoPiece || joints_[slots[i].bone].alpha <= 0) continue;
      const PlacedPiece placed{worn.piece, Plane(slots[i].bone), joints_[slots[i].bone].alpha};
      // Rims go below the whole line: with A in the lead, B and C make the order rim C, rim B, A,
      // B, C, so no rim covers a part of its line.
      if (worn.rim != kNoPiece) pieces.insert(pieces.begin() + lineStart, {worn.rim, placed.place, placed.alpha});
      pieces.push_back(placed);
    }
  }

  // The frontmost part with this mark, on `bone` or on any.
  std::optional<BonePoint> Mark(std::optional<glm::vec2> PartMarks::* mark, int bone = kNoBone) const {
    // Slots run back to front, so the search starts at the end. The marks are those of the own
    // drawing, whatever a clip has swapped in.
    for (size_t i = body_.slots.size(); i-- > 0;) {
      const int on = body_.rig->slots[i].bone;
      if (const auto& point = body_.slots[i].marks.*mark; point && (bone == kNoBone || bone == on))
        return BonePoint{on, *point};
    }
    return std::nullopt;
  }

 private:
  struct Joint {
    BoneMove move;
    Affine frame;  // at the pivot
    float alpha = 1;
  };

  // Where the pivot lies in the drawing's plane: at the origin for what is gripped or hangs, at
  // the near limb's pivot for a far limb, which borrows its drawings.
  glm::vec2 DrawnPivot(int bone) const {
    const Bone& b = bones_[bone];
    return b.grip || b.hang ? glm::vec2(0) : bones_[b.twin == kNoBone ? bone : b.twin].pivot;
  }

  // From the parent's pivot to the bone's.
  glm::vec2 Offset(int bone) const {
    const Bone& b = bones_[bone];
    if (b.parent == kNoBone) return {0, 0};
    // A hanging bone starts at the tip of a part on its parent; without one its pivot already is
    // the offset. For other bones the pivots are subtracted: (10, -40) under (4, -60) gives (6,
    // 20).
    const std::optional<BonePoint> tip = b.hang ? Mark(&PartMarks::tip, b.parent) : std::nullopt;
    const glm::vec2 drawn = tip      ? tip->point - DrawnPivot(b.parent)
                            : b.hang ? b.pivot
                                     : b.pivot - bones_[b.parent].pivot;
    return drawn * body_.build[b.parent].scale + body_.build[bone].shift;
  }

  void Sample(ClipMoment moment, ClipMoment over) {
    joints_.resize(bones_.size());
    for (int bone = 0; bone < std::ssize(bones_); ++bone) {
      // What stands on the root carries the body: a hovering figure hovers in every clip, and a rider keeps the saddle.
      const bool carries = bones_[bone].parent == kRootBone;
      const BoneMove& stance = body_.stance[bone];
      joints_[bone].move =
          seated_ && carries ? stance : SampleBone(Moves(over, bone) ? over : moment, bone, stance, carries);
    }
    Chain(kRootBone);
  }

  // A bone has to stand after its parent in the list; then one run from `from` renews that bone
  // and all that hang on it.
  void Chain(int from) {
    for (int bone = from; bone < std::ssize(bones_); ++bone) {
      Joint& joint = joints_[bone];
      const bool isRoot = bone == kRootBone;
      const Affine parent = isRoot ? Affine::Of({0, 0}, 0, glm::vec2(body_.size)) : joints_[bones_[bone].parent].frame;
      const float plumb = bones_[bone].hang ? -parent.Degrees() : 0;
      joint.frame = parent * Affine::Of(Offset(bone) + joint.move.shift, joint.move.angle + plumb, joint.move.scale);
      joint.alpha = joint.move.alpha * (isRoot ? 1 : joints_[bones_[bone].parent].alpha);
    }
  }

  void Trail(const std::vector<glm::vec2>& earlier) {
    for (size_t bone = 0; bone < bones_.size(); ++bone) {
      // Dividing by the size lets a giant swing as far as a child. The swings are all measured
      // before Chain runs, so one does not feed another.
      const float swing = glm::dot(joints_[bone].frame.origin - earlier[bone], kLagDegreesPerUnit) / body_.size;
      joints_[bone].move.angle += bones_[bone].lag * std::clamp(swing, -kMostLagDegrees, kMostLagDegrees);
    }
    Chain(kRootBone);
  }

  std::optional<glm::vec2> TargetOf(const LimbReach& reach) const {
    if (!reach.hold) return joints_[reach.end].frame.origin;
    for (size_t i = 0; i < body_.slots.size(); ++i) {
      const bool handIsFull = body_.rig->slots[i].bone == reach.end && body_.slots[i].own.piece != kNoPiece;
      if (handIsFull) return std::nullopt;
    }
    const std::optional<BonePoint> grip = Mark(&PartMarks::hold);
    return grip ? std::optional(Plane(grip->bone) * grip->point) : std::nullopt;
  }

  // The triangle of the two bones and the way to the target, solved in the frame of the limb's parent.
  void Bend(const LimbReach& reach) {
    const std::optional<glm::vec2> target = TargetOf(reach);
    const Affine& parent = joints_[bones_[reach.upper].parent].frame;
    if (!target || parent.Determinant() == 0) return;
    Joint &upper = joints_[reach.upper], &lower = joints_[reach.lower];
    const glm::vec2 way = parent.Inverse().Turned(*target - upper.frame.origin);
    const glm::vec2 first = Offset(reach.lower);
    const glm::vec2 second = (bones_[reach.end].pivot - bones_[reach.lower].pivot) * body_.build[reach.lower].scale;
    const float a = glm::length(first), b = glm::length(second), c = std::max(glm::length(way), 0.001f);
    if (a == 0) return;
    // By the law of cosines, two bones of 10 and a target 10 away open by 60 degrees. At 25 the
    // cosine of 1.25 is clamped to 1, and the limb lies straight towards the target.
    const float opening = glm::degrees(std::acos(std::clamp((a * a + c * c - b * b) / (2 * a * c), -1.0f, 1.0f)));
    // The sign of bend picks the side to which the joint sticks out. The resting direction is
    // taken off because the bone's angle counts from it.
    upper.move.angle = DegreesOf(way) - reach.bend * opening - DegreesOf(first);
    const glm::vec2 joint = Affine::Of({0, 0}, upper.move.angle) * first;
    lower.move.angle = DegreesOf(way - joint) - DegreesOf(second) - upper.move.angle;
    Chain(reach.upper);
  }

  WornPart WornIn(size_t slot) const {
    const DressedSlot& dressed = body_.slots[slot];
    WornPart worn = dressed.own;
    // `over_` comes second and so wins. Within a clip the last listed swap that is due wins, so
    // swaps must stand in order of time; an empty word brings back the own drawing.
    for (const ClipMoment& moment : {moment_, over_}) {
      if (!moment.clip || dressed.swaps.empty()) continue;
      for (const SlotSwap& swap : moment.clip->swaps) {
        if (swap.time > moment.time || swap.slot != body_.rig->slots[slot].name) continue;
        worn = swap.word.empty() ? dressed.own : dressed.swaps.at(swap.word);
      }
    }
    return worn;
  }

  const FigureBody& body_;
  const std::vector<Bone>& bones_;
  ClipMoment moment_, over_;
  bool seated_;
  std::vector<Joint> joints_;
};

// The mount goes through its own clip in the time of the rider's.
ClipMoment MomentUnder(const Rig& mount, ClipMoment rider) {
  if (!rider.clip || !mount.carrying.contains(rider.clip->name)) return {};
  const FigureClip* clip = mount.FindClip(mount.carrying.at(rider.clip->name));
  // For example, 0.3 s into a rider's clip of 0.6 s puts a mount's clip of 1 s at 0.5.
  return {clip, rider.time / rider.clip->length * clip->length};
}

struct PosedFigure {
  PosedFigure(const FigureData& figure, ClipMoment moment, ClipMoment over)
      : body(figure.body, moment, over, figure.mount.has_value()) {
    if (figure.mount)
      body.SitOn(mount.emplace(*figure.mount, MomentUnder(*figure.mount->rig, moment), ClipMoment{}, false));
  }
  Skeleton body;
  std::optional<Skeleton> mount;
};

// Wide headgear widens the square upwards and to both sides; the chin stays where it is.
IconSquare CutSquare(const FigureData& figure, const IconSquare& drawn) {
  const Rig& rig = *figure.body.rig;
  float widening = 0;
  for (const DressedSlot& slot : figure.body.slots) widening = std::max(widening, slot.marks.icon - rig.headIcon.size);
  const Affine plane = PosedFigure(figure, {}, {}).body.Plane(rig.headBone == kNoBone ? kRootBone : rig.headBone);
  // A square of 40 widened by 10 has its middle at (20, 15) from the drawn corner: it spans -5 to
  // 45 across and -10 to 40 down, so the lower edge stays.
  const glm::vec2 middle =
      plane * (drawn.corner + figure.iconChange.corner + glm::vec2(drawn.size, drawn.size - widening) / 2.0f);
  const float size = (drawn.size + widening + figure.iconChange.size) * glm::length(plane.x);
  return {middle - size / 2, size};
}

}  // namespace

BoneMove SampleBone(ClipMoment moment, int bone, const BoneMove& stance, bool keepsShift) {
  if (!Moves(moment, bone)) return stance;
  const FigureClip& clip = *moment.clip;
  const auto value = [&](const BoneKey& key) -> BoneMove {
    if (key.stance) return stance;
    // A key replaces the stance's angle, or adds to it in an `add` clip: 30 on a stance of 10
    // gives 30 or 40. Scale and alpha multiply in both.
    return {key.move.angle + (clip.add ? stance.angle : 0),
            key.move.shift + (clip.add || keepsShift ? stance.shift : glm::vec2(0)), key.move.scale * stance.scale,
            key.move.alpha * stance.alpha};
  };
  const std::vector<BoneKey>& keys = clip.keys[bone];
  // Keys must be sorted by time. Before the first one, the bone comes from the stance.
  const auto next = std::ranges::upper_bound(keys, moment.time, {}, &BoneKey::time);
  const BoneKey before = next == keys.begin() ? BoneKey{.stance = true} : next[-1];
  // Past its last key a bone holds still, unless the clip loops and has time left; a last key at
  // the very end would make the division below one by zero.
  if (next == keys.end() && (!clip.loop || before.time >= clip.length)) return value(before);
  // A looping bone heads for the state in which the next pass begins: the first key if that lies
  // at 0, else the stance. So the seam does not jump.
  const BoneKey after = next != keys.end() ? *next : BoneKey{clip.length, before.ease, keys[0].time > 0, keys[0].move};
  const BoneMove from = value(before);
  // The stance is corrected below: after 350 degrees the remainder is -10, so a stance of 0
  // becomes 360 and the bone turns 10 on instead of 350 back.
  BoneMove to = value(after);
  // After a full swing of the arm the stance is just ahead, not a whole turn back. Any other bone goes back the way it
  // came, even the longer one: the shorter would take a weapon through the ground.
  if (after.stance) to.angle += before.move.angle - std::remainder(before.move.angle, 360.0f);
  return Mixed(from, to, Eased(after.ease, (moment.time - before.time) / (after.time - before.time)));
}

void PoseFigure(const FigureData& figure, ClipMoment moment, ClipMoment over, std::vector<PlacedPiece>& pieces) {
  const PosedFigure posed(figure, moment, over);
  pieces.clear();
  if (figure.shadowPiece != kNoPiece) {
    // The shadow ignores the pose, and under a rider it takes the mount's size.
    const float size = figure.shadow * (figure.mount ? *figure.mount : figure.body).size;
    pieces.push_back({figure.shadowPiece, Affine::Of({0, 0}, 0, glm::vec2(size))});
  }
  if (posed.mount) posed.mount->AddPieces(pieces);
  posed.body.AddPieces(pieces);
}

glm::vec2 MuzzleAt(const FigureData& figure, ClipMoment moment) {
  const PosedFigure posed(figure, moment, {});
  const BonePoint muzzle = posed.body.Mark(&PartMarks::tip).value_or(figure.body.rig->muzzle);
  return posed.body.Plane(muzzle.bone) * muzzle.point;
}

IconSquare HeadSquare(const FigureData& figure) { return CutSquare(figure, figure.body.rig->headIcon); }
IconSquare BustSquare(const FigureData& figure) { return CutSquare(figure, figure.body.rig->bustIcon); }

}  // namespace ember
