// The pairs of figure rows, taken one after the other, and the body that comes of them.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/figure/model/figure_data.h"

namespace ember {

using PartList = ByName<PartMarks>;  // by drawing, such as "weapon.spear"

class FigureOutfit {
 public:
  FigureOutfit(const Rig& rig, const PartList& parts);

  // Takes the pair that begins at the row's word `index`. Throws FigureTextError.
  void Take(const WordRow& row, size_t index);
  // As Take, but "size" multiplies, so that a tier grows a child and a giant alike.
  void TakeForTier(const WordRow& row, size_t index);
  // Takes the pairs that the rig has for this variant, if any.
  void TakeVariant(std::string_view variant);

  // Makes this the mount of `rider`: it grows with the rider's tier, and the rider's light shines from its feet.
  void Carry(FigureOutfit& rider);
  const std::string& Mount() const { return mount_; }

  // Adds the pieces that the body needs to the figure.
  FigureBody Dress(FigureData& figure, bool carrier) const;
  // Clip names, shadow and the words of the fight.
  void Describe(FigureData& figure) const;

 private:
  bool TakeSetting(const WordRow& row, size_t index);
  bool TakeParts(const WordRow& row, size_t index);
  std::string KindOf(std::string_view slot) const;
  std::string DrawingOf(const RigSlot& slot) const;
  std::string SwapOf(const RigSlot& slot, const std::string& own, const std::string& word) const;

  const Rig* rig_;
  const PartList* parts_;
  ByName<std::string> drawings_;  // by slot; empty for "-"
  ByName<std::string> colours_, names_;
  std::vector<BoneMove> stance_, build_;
  IconSquare iconChange_;
  FigureFight fight_;
  std::string mount_;
  float size_ = 1, growth_ = 1, shadow_ = 1;
};

}  // namespace ember
