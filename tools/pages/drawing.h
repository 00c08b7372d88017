// Drawings: SVG texts with shared symbols, materials, `$names` and treated layers (docs/drawings.md).
//
// A text is first resolved into a Drawing, which is quick and finds every mistake. A Drawing is plain data that says
// exactly what will be painted, so its hash is the key under which the slow painting is cached.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/hash.h"
#include "tools/pages/bitmap.h"

namespace ember {

// Its text is one line: "file:line: reason".
struct DrawingError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// What stands for each `$name`. A value that is named like a material also replaces that material: with
// {"main", "b8382a"} or {"metal", "steel"}, url(#main) is shaded from that colour and url(#metal) is steel.
using Skin = std::map<std::string, std::string, std::less<>>;

// One step of an `fx` list.
struct Treatment {
  enum class Kind { Clip, Relief, Grow, Shadow, Glow, Blur, Grain, Fade, Grey, Erase };
  Kind kind = Kind::Clip;
  std::vector<float> numbers;
  uint32_t colour = 0;
};

// Either plain shapes, or children that are painted alone, treated, and laid over what is there.
struct Layer {
  std::string shapes;
  std::vector<Layer> children;
  std::vector<Treatment> treatments;
};

// A part of the drawing's plane, in its units.
struct UnitBox {
  float x = 0, y = 0, width = 0, height = 0;
};

struct Drawing {
  UnitBox box;
  float density = 1;  // pixels a unit
  float shown = 1;    // canvas units that one unit usually takes; outlines grow only with its root
  Layer layer;
};

// All symbols, materials and values that drawings may name. Resolving is safe from many threads.
class DrawingLibrary {
 public:
  DrawingLibrary();
  ~DrawingLibrary();

  // Makes the file's symbols, gradients and <values> known to all drawings. Throws DrawingError.
  void Share(const std::filesystem::path& file);
  // The same for what stands inside an <svg> that is no file; `where` names it in errors.
  void Share(std::string_view body, const std::string& where);
  bool Has(std::string_view id) const;

  // `body` is what stands inside an <svg>, such as "<g fx='grow 3 #1a0c0c'><use href='#helm.kettle'/></g>";
  // `where` names it in errors. Throws DrawingError.
  Layer Resolve(std::string_view body, const Skin& skin, const std::string& where) const;

  struct Shelf;
  const Shelf& Contents() const { return *shelf_; }

 private:
  std::unique_ptr<Shelf> shelf_;
};

// Paints the drawing's box, at round(box size * density) pixels. Safe from many threads.
Bitmap Rasterise(const Drawing& drawing);

// Equal for drawings that paint the same.
uint64_t KeyOf(const Drawing& drawing);

}  // namespace ember
