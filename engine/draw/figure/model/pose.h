// Where a figure's pieces lie at a moment of a clip. A pose depends on nothing but the figure and the moment, so
// nobody poses a figure that is not painted, and a painted moment can be kept and used again.
// Results are in units of the drawings, from the figure's feet, y down.
#pragma once

#include <vector>

#include "engine/draw/figure/model/affine.h"
#include "engine/draw/figure/model/figure_data.h"

namespace ember {

// Without a clip: the stance.
struct ClipMoment {
  const FigureClip* clip = nullptr;
  float time = 0;
};

struct PlacedPiece {
  int piece = kNoPiece;
  Affine place;  // from the plane of the piece's drawing
  float alpha = 1;
};

// Replaces `pieces` by those of this moment, back to front. The bones that `over` names follow it instead.
void PoseFigure(const FigureData& figure, ClipMoment moment, ClipMoment over, std::vector<PlacedPiece>& pieces);

// One bone's keys at a moment.
BoneMove SampleBone(ClipMoment moment, int bone, const BoneMove& stance = {}, bool keepsShift = false);

// The tip of the frontmost part that has one, else the rig's muzzle.
glm::vec2 MuzzleAt(const FigureData& figure, ClipMoment moment);
// What the icons show of the stance.
IconSquare HeadSquare(const FigureData& figure);
IconSquare BustSquare(const FigureData& figure);

}  // namespace ember
