// A frame's picture is a list of quads, and that list is the only way to the screen. Places are canvas units with the
// origin bottom left and y up.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/soft_edges.h"
#include "engine/draw/sprite.h"

namespace ember {

enum class Blend { Normal, Add };
constexpr auto EnumNames(Blend) { return std::array{"normal", "add"}; }

// With a page it is a parallelogram; a plain one may have any four corners.
struct Quad {
  const Page* page = nullptr;   // none: a plain coloured area
  Box source;                   // pixels of the page, y down
  std::array<Vec2, 4> corners;  // of the source's bottom left, bottom right, top right, top left
  Color color;
  Blend blend = Blend::Normal;
  bool grey = false;
  bool opaque = false;  // no pixel of the source lets anything through
  float density = 0;    // pixels of the page in a canvas unit, to choose the page's level; 0: as the corners say
  // Set by Paint.
  Box clip;
  SoftEdges soft;  // only where it reaches into them

  bool operator==(const Quad&) const = default;
};

// Where something's own plane lies on the canvas.
struct Plane {
  Vec2 origin{0};
  Vec2 x{1, 0};
  Vec2 y{0, 1};

  Vec2 operator()(Vec2 point) const { return origin + x * point.x + y * point.y; }
  // In the order of a quad's corners.
  std::array<Vec2, 4> Corners(const Box& area) const;
  // How much it enlarges, along the axis that it enlarges more.
  float Scale() const;

  bool operator==(const Plane&) const = default;
};

struct Brush {
  Color color;
  Blend blend = Blend::Normal;
  bool grey = false;

  bool operator==(const Brush&) const = default;
};

class Paint {
 public:
  // Later quads cover earlier ones. What is clear, or wholly outside the clip, is left out; so is all that lies
  // under a solid quad as large as the canvas, so that a scene behind a screen costs no picture.
  void Add(Quad quad);
  // Quads of an earlier list, as they are.
  void AddAgain(std::span<const Quad> quads) { quads_.insert(quads_.end(), quads.begin(), quads.end()); }
  // `area` lies in the plane. A sliced sprite stretches its middle; a tiled one repeats at its natural size. What a
  // sprite calls `out` lies outside the area.
  void AddSprite(Sprite sprite, const Plane& plane, const Box& area, const Brush& brush = {});
  void AddTiled(Sprite sprite, const Plane& plane, const Box& area, const Brush& brush = {});
  void AddArea(const Plane& plane, const Box& area, Color color);

  // These hold for what is added from now on. At first the clip is the canvas, and no edge is soft.
  void SetClip(const Box& clip) { clip_ = clip; }
  const Box& Clip() const { return clip_; }
  void SetSoftEdges(const SoftEdges& soft) { soft_ = soft; }
  const SoftEdges& GetSoftEdges() const { return soft_; }

  const std::vector<Quad>& Quads() const { return quads_; }
  // Begins a new list in the memory of the old one.
  void Clear();

  // Of the picture that this list will become.
  float pixelsPerUnit = 1;
  bool software = true;  // turned quads are slow then
  // Whether the next frames may bring what takes long to make.
  bool goesOn = false;

 private:
  std::vector<Quad> quads_;
  Box clip_{Vec2(0), CanvasSize()};
  SoftEdges soft_;
};

// The grey look: three quarters of the colour's brightness.
Color Greyed(Color color);

// The smallest box around the corners.
inline Box BoundsOf(const std::array<Vec2, 4>& corners) {
  return {glm::min(glm::min(corners[0], corners[1]), glm::min(corners[2], corners[3])),
          glm::max(glm::max(corners[0], corners[1]), glm::max(corners[2], corners[3]))};
}
// Whether its sides follow the axes.
bool IsUpright(const std::array<Vec2, 4>& corners);
// Whether nothing shows through it.
bool IsSolid(const Quad& quad);

// Each frame's picture is made by these, the world first. Each folder adds its own: const Painter kWorld(...).
enum class PaintLayer { World, Canvases };
struct Painter {
  Painter(PaintLayer layer, void (*paint)(Paint&));
};
void PaintFrame(Paint& paint);

}  // namespace ember
