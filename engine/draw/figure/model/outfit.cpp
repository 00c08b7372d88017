/*
 * Folds the word pairs of a figure's rows into drawings, colours, stance, build and settings, then
 * turns them into a body. Pairs act in the order they come: a later one replaces an earlier, but
 * scales in the stance multiply. The constructor applies the rig's variant "all" first, so rows
 * speak over it. Carry links a mount with its rider and has to follow the rows of both, yet
 * precede Dress and Describe, which copy the state out. Dress also adds pieces to the figure, and
 * slots refer to those by index.
 */
#include "engine/draw/figure/model/outfit.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

namespace ember {
namespace {

// What a figure has until its text says otherwise; "ground" lies behind its icons.
const ByName<std::string> kColours = {
    {"main", "b8382a"},  {"side", "ecdcbc"}, {"metal", "steel"},   {"trim", "gold"},
    {"hide", "leather"}, {"hair", "33211f"}, {"skin", "skin"},     {"eye", "c46a30"},
    {"glow", "ffe27a"},  {"light", "-"},     {"ground", "2f5c94"},
};

// A figure with a light of its own wears this.
constexpr std::string_view kLightSlot = "aura", kLightDrawing = "aura.ring";

constexpr std::string_view kShadowDrawing = "shadow.ground";

IconSquare ReadIconChange(const WordRow& row, size_t index) {
  std::vector<float> n = row.Numbers(index, 3);
  n.resize(3);
  return {{n[0], n[1]}, n[2]};
}

// The sprite name is a piece's identity: parts that agree in drawing, form, distance and carrier
// share one piece. Rims drop the far mark, so near and far limbs share them too. New pieces go to
// the end, which keeps earlier indexes valid.
int PieceFor(FigureData& figure, FigurePiece piece) {
  constexpr std::string_view kFormMarks[] = {"", " outlined", " rim"};
  piece.far = piece.far && piece.form != FigurePiece::Form::Rim;
  piece.sprite = fmt::format("{}{}{}{}", piece.carrier ? "mount " : "", piece.drawing,
                             kFormMarks[static_cast<int>(piece.form)], piece.far ? " far" : "");
  auto found = std::ranges::find(figure.pieces, piece.sprite, &FigurePiece::sprite);
  if (found == figure.pieces.end()) found = figure.pieces.insert(found, std::move(piece));
  return static_cast<int>(found - figure.pieces.begin());
}

// The hindmost part of a line carries its outline with it; the outlines of the others are laid down before it.
WornPart Wear(FigureData& figure, FigurePiece piece, const RigSlot& slot, bool leadsLine) {
  if (piece.drawing.empty()) return {};
  piece.form = slot.outlined && leadsLine ? FigurePiece::Form::Outlined : FigurePiece::Form::Bare;
  WornPart worn{.piece = PieceFor(figure, piece)};
  piece.form = FigurePiece::Form::Rim;
  if (slot.outlined && !leadsLine) worn.rim = PieceFor(figure, piece);
  return worn;
}

}  // namespace

FigureOutfit::FigureOutfit(const Rig& rig, const PartList& parts)
    : rig_(&rig),
      parts_(&parts),
      colours_(kColours),
      names_(rig.names),
      stance_(rig.bones.size()),
      build_(rig.bones.size()) {
  TakeVariant("all");
}

// The first kind that knows the key takes the pair, so a clip named like a colour, setting or slot
// cannot be remapped here.
void FigureOutfit::Take(const WordRow& row, size_t index) {
  const std::string &key = row.words[index], &value = row.Word(index + 1);
  if (key[0] == '@') {
    BoneMove& stance = stance_[rig_->BoneFor(row, key.substr(1))];
    const BoneMove move = ReadBoneMove(row, index + 1);
    // Angle, shift and alpha replace what was there, but scale multiplies: 2 from a "*" pair and
    // 1.5 from an "@" pair make 3 in either order.
    stance = {move.angle, move.shift, stance.scale * move.scale, move.alpha};
  } else if (key[0] == '*') {
    stance_[rig_->BoneFor(row, key.substr(1))].scale *= ReadBoneSize(row, index + 1).scale;
  } else if (colours_.contains(key)) {
    colours_[key] = value;
  } else if (TakeSetting(row, index) || TakeParts(row, index)) {
  } else if (names_.contains(key) || rig_->FindClip(key)) {
    if (!rig_->FindClip(value) && !rig_->names.contains(value))
      row.Refuse(fmt::format("there is no animation \"{}\"", value));
    names_[key] = value;
  } else {
    row.Refuse(fmt::format("\"{}\" means nothing to the rig {}", key, rig_->name));
  }
}

// False means only that the key is no setting, and sends Take on to the parts. The branches after
// the "build" test serve that key alone.
bool FigureOutfit::TakeSetting(const WordRow& row, size_t index) {
  const std::string &key = row.words[index], &value = row.words[index + 1];
  if (key == "size")
    size_ = ReadBoneSize(row, index + 1).scale.x;
  else if (key == "shadow")
    shadow_ = row.Number(index + 1);
  else if (key == "icon")
    iconChange_ = ReadIconChange(row, index + 1);
  else if (key == "mount")
    mount_ = value == "-" ? "" : value;
  else if (key == "shot")
    fight_.shot = value;
  else if (key == "hits")
    fight_.hits = value;
  else if (key == "dies")
    fight_.dies = value;
  else if (key == "heads")
    fight_.heads = static_cast<int>(row.Number(index + 1));
  else if (key != "build")
    return false;
  else if (value == "-")
    build_.assign(build_.size(), {});
  else if (rig_->builds.contains(value))
    build_ = rig_->builds.at(value);
  else
    row.Refuse(fmt::format("the rig {} has no build \"{}\"", rig_->name, value));
  return true;
}

// A set gives its value to each of its slots. For "iron" a slot of kind "body" takes "body.iron",
// else "body.plain", else an empty entry. Empty differs from absent: DrawingOf stops at it instead
// of trying the near limb or the light.
bool FigureOutfit::TakeParts(const WordRow& row, size_t index) {
  const std::string &key = row.words[index], &value = row.words[index + 1];
  const bool isSet = rig_->sets.contains(key);
  if (!isSet && !rig_->HasSlot(key)) return false;
  bool any = value == "-";
  for (const std::string& slot : isSet ? rig_->sets.at(key) : std::vector{key}) {
    const std::string named = KindOf(slot) + "." + value, plain = KindOf(slot) + ".plain";
    any = any || parts_->contains(named);
    drawings_[slot] = parts_->contains(named) ? named : value != "-" && parts_->contains(plain) ? plain : "";
  }
  // Falling back to plain does not count as a find, so an unknown value is refused even if each
  // slot got its plain drawing.
  if (!any) row.Refuse(fmt::format("there is no drawing for \"{} {}\"", key, value));
  return true;
}

void FigureOutfit::TakeForTier(const WordRow& row, size_t index) {
  if (row.words[index] == "size")
    growth_ = ReadBoneSize(row, index + 1).scale.x;
  else
    Take(row, index);
}

void FigureOutfit::TakeVariant(std::string_view variant) {
  const auto found = rig_->variants.find(variant);
  if (found == rig_->variants.end()) return;
  for (size_t i = 1; i < found->second.words.size(); i += 2) Take(found->second, i);
}

void FigureOutfit::Carry(FigureOutfit& rider) {
  growth_ = rider.growth_;
  // This overwrites a light of the mount's own; the "-" left behind keeps DrawingOf from giving
  // the rider the aura as well.
  colours_["light"] = std::exchange(rider.colours_["light"], "-");
  rider.shadow_ = shadow_;
  // Comes last, so that the riding pairs win over the rider's rows and the shadow just set.
  rider.TakeVariant("riding");
}

// A far limb's slot is filled from the drawings of the near one.
std::string FigureOutfit::KindOf(std::string_view slot) const {
  const int bone = rig_->FindBone(slot);
  const int twin = bone == kNoBone ? kNoBone : rig_->bones[bone].twin;
  return twin == kNoBone ? std::string(slot) : rig_->bones[twin].name;
}

// The slot's own entry comes before the near limb's, so "-" can empty a far arm while the near one
// keeps its drawing.
std::string FigureOutfit::DrawingOf(const RigSlot& slot) const {
  for (const std::string& name : {slot.name, KindOf(slot.name)}) {
    if (drawings_.contains(name)) return drawings_.at(name);
  }
  const bool shines = slot.name == kLightSlot && colours_.at("light") != "-" && parts_->contains(kLightDrawing);
  return std::string(shines ? kLightDrawing : "");
}

// "off:drawn" is the drawing off.bow.drawn if there is one, else off.drawn, else no change. Of the slots that the
// figure leaves empty only those without an outline are filled: a skull gets a flash, but no eyelids.
std::string FigureOutfit::SwapOf(const RigSlot& slot, const std::string& own, const std::string& word) const {
  if (own.empty() && (slot.outlined || drawings_.contains(slot.name))) return own;
  for (const std::string& drawing : {own + "." + word, KindOf(slot.name) + "." + word}) {
    if (parts_->contains(drawing)) return drawing;
  }
  return own;
}

FigureBody FigureOutfit::Dress(FigureData& figure, bool carrier) const {
  FigureBody body{.rig = rig_, .stance = stance_, .build = build_, .colours = colours_, .size = size_ * growth_};
  int filledLine = -1;
  for (const RigSlot& slot : rig_->slots) {
    const glm::vec2 scale = build_[slot.bone].scale * body.size;
    // The first slot of a line with a drawing of its own leads it: if the first of three is empty,
    // the second carries the outline. Swaps do not move the lead, since SwapOf fills an empty slot
    // only where it has no outline.
    const bool far = KindOf(slot.name) != slot.name, leadsLine = filledLine != slot.line;
    const auto wear = [&](const std::string& drawing) {
      return Wear(figure, {.drawing = drawing, .far = far, .carrier = carrier, .scale = std::max(scale.x, scale.y)},
                  slot, leadsLine);
    };
    const std::string own = DrawingOf(slot);
    DressedSlot& dressed = body.slots.emplace_back(DressedSlot{.own = wear(own)});
    if (!own.empty()) filledLine = slot.line, dressed.marks = parts_->at(own);
    for (const FigureClip& clip : rig_->clips) {
      for (const SlotSwap& swap : clip.swaps) {
        // Each word of the rig's clips is settled here, because posing looks it up with at(). An
        // empty word means the own drawing and needs no entry.
        if (swap.slot == slot.name && !swap.word.empty()) dressed.swaps[swap.word] = wear(SwapOf(slot, own, swap.word));
      }
    }
  }
  return body;
}

void FigureOutfit::Describe(FigureData& figure) const {
  figure.names = names_;
  figure.shadow = shadow_;
  if (shadow_ > 0 && parts_->contains(kShadowDrawing)) {
    figure.shadowPiece = PieceFor(figure, {.drawing = std::string(kShadowDrawing)});
  }
  figure.iconChange = iconChange_;
  figure.fight = fight_;
}

}  // namespace ember
