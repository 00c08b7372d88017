// The names of the layers, and which of them have contacts with each other: content/layers.xml.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace ember {

using LayerMask = uint32_t;
inline constexpr LayerMask kAllLayers = ~LayerMask{0};
constexpr LayerMask MaskOf(int layer) { return LayerMask{1} << layer; }

class LayerTable {
 public:
  // All layers meet.
  LayerTable() { meets_.fill(kAllLayers); }
  // Throws with line and reason.
  explicit LayerTable(std::string_view xml);

  // Throws for an unknown name.
  int Number(std::string_view name) const;
  LayerMask MetBy(int layer) const { return meets_[layer]; }

 private:
  void Restrict(int layer, LayerMask allowed);

  std::array<std::string, 32> names_;
  std::array<LayerMask, 32> meets_;
};

// The content's table. Where the file is broken, that is logged and all layers meet.
const LayerTable& Layers();

}  // namespace ember
