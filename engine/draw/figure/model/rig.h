// A rig: bones, the slots that hang on them, and clips that move them (docs/figures.md has the text form).
// All lengths are units of the drawings' 256 box, y down.
#pragma once

#include <glm/vec2.hpp>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/figure/model/words.h"

namespace ember {

template <class T>
using ByName = std::map<std::string, T, std::less<>>;

constexpr int kNoBone = -1;
constexpr int kRootBone = 0;
constexpr glm::vec2 kGroundPoint{128, 248};

// How a bone stands against its place in the drawing.
struct BoneMove {
  float angle = 0;
  glm::vec2 shift{0, 0};
  glm::vec2 scale{1, 1};
  float alpha = 1;
};

struct Bone {
  std::string name;
  int parent = kNoBone;  // always stands before its children
  glm::vec2 pivot = kGroundPoint;
  int twin = kNoBone;  // a far limb wears the drawing of this near one
  float lag = 0;
  bool grip = false;  // its drawings lie around 0 0
  bool hang = false;  // hangs plumb from the tip of its parent's drawing
};

struct RigSlot {
  std::string name;
  int bone = kRootBone;
  int line = 0;  // slots of one line share one outline
  bool outlined = true;
};

// `upper` and `lower` bend until the end of `lower` lies on `end`, or on the second grip of what the figure holds.
struct LimbReach {
  int upper = kNoBone, lower = kNoBone, end = kNoBone;
  float bend = 1;
  bool hold = false;
};

enum class KeyEase { Smooth, In, Out, Even };

struct BoneKey {
  float time = 0;
  KeyEase ease = KeyEase::Smooth;  // of the way to this key
  bool stance = false;
  BoneMove move;
};

struct SlotSwap {
  float time = 0;
  std::string slot, word;  // no word: the figure's own drawing again
};

struct ClipEvent {
  float time = 0;
  std::string name;
};

struct FigureClip {
  std::string name;
  float length = 0;
  bool loop = false;
  bool add = false;                        // keys are added to the stance instead of replacing it
  std::vector<std::vector<BoneKey>> keys;  // by bone; all lists in the order of time
  std::vector<SlotSwap> swaps;
  std::vector<ClipEvent> events;
};

// A square of the drawing's plane.
struct IconSquare {
  glm::vec2 corner{0, 0};
  float size = 0;
};

struct BonePoint {
  int bone = kRootBone;
  glm::vec2 point = kGroundPoint;
};

struct Rig {
  std::string name;
  std::vector<Bone> bones{Bone{.name = "root"}};
  std::vector<RigSlot> slots;  // back to front
  std::vector<LimbReach> reaches;
  std::vector<FigureClip> clips;
  ByName<std::vector<std::string>> sets;
  ByName<std::vector<BoneMove>> builds;  // by bone: scale and shift
  ByName<std::string> names;             // other names of clips
  ByName<std::string> carrying;          // a rider's clip -> the clip played under it
  ByName<WordRow> variants;              // pairs of a figure text, from the row's second word on
  int headBone = kNoBone;                // with one, the icons follow it
  IconSquare headIcon{{64, 0}, 128}, bustIcon{{32, 0}, 192};
  BonePoint muzzle{kRootBone, {200, 140}};
  int seat = kRootBone;  // where a rider sits on a mount, and with what

  int FindBone(std::string_view bone) const;
  // Refuses the row for a bone that the rig lacks.
  int BoneFor(const WordRow& row, std::string_view bone) const;
  bool HasSlot(std::string_view slot) const;
  const FigureClip* FindClip(std::string_view clip) const;
};

// The rows add to `base`; a clip replaces the base's clip of its name. Throws FigureTextError.
Rig ReadRig(const std::vector<WordRow>& rows, const Rig& base = {});
// The word at `index` as "angle[,dx,dy,width,height,alpha]".
BoneMove ReadBoneMove(const WordRow& row, size_t index);
// The word at `index` as "width[,height,dx,dy]".
BoneMove ReadBoneSize(const WordRow& row, size_t index);

}  // namespace ember
