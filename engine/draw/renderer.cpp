/*
 * Turns a frame's list of quads into a picture, in software or on a graphics card. DrawFrame has
 * the painters fill the list; Draw asks which parts have changed and stops if none has. DrawParts
 * then gets the pages ready, blackens what is to be drawn anew and goes through the quads from
 * back to front, in rows that share a page and clip. In software a quad is laid into the raster at
 * once, and the raster is shown at the end; on a card it becomes triangles, which are gathered in
 * batches and sent by Flush.
 */
#include "engine/draw/renderer.h"

#include <algorithm>
#include <tuple>

#include "engine/base/failure.h"
#include "engine/draw/slanted_copy.h"
#include "engine/draw/soft_triangles.h"

namespace ember {
namespace {

constexpr float kFewestTexelsPerPixel = 0.9f;
constexpr float kHugeInPictures = 2;
constexpr float kLargeArea = 100'000;  // pixels

bool DrawsInSoftware(SDL_Renderer* renderer) {
  SDL_RendererInfo info{};
  if (!renderer || SDL_GetRendererInfo(renderer, &info) != 0) Fail("{}", SDL_GetError());
  return (info.flags & SDL_RENDERER_SOFTWARE) != 0;
}

SDL_Rect RectOf(const Box& box) {
  const glm::ivec2 min = glm::round(box.min), max = glm::round(box.max);
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

SDL_Color BytesOf(Color color) {
  const auto byte = [](float part) { return static_cast<Uint8>(part > 0 ? std::min(part, 1.f) * 255 + 0.5f : 0); };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

SDL_BlendMode BlendOf(const Quad& quad) {
  if (quad.blend == Blend::Add) return SDL_BLENDMODE_ADD;
  return IsSolid(quad) ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND;
}

// Takes the axis with fewer texels, so that the more stretched one keeps its detail: 100 by 100
// pixels over 50 by 100 units give 2 and 1, so 1.
float DensityOf(const Quad& quad) {
  if (quad.density > 0) return quad.density;
  const Vec2 sides{glm::distance(quad.corners[0], quad.corners[1]), glm::distance(quad.corners[0], quad.corners[3])};
  const Vec2 densities = glm::abs(quad.source.Size()) / sides;
  return std::min(densities.x, densities.y);
}

// Leaves the part inside the box, showing what it showed before.
void CutUpright(std::array<Vec2, 4>& corners, std::array<Vec2, 4>& texels, const Box& box) {
  // The size keeps its sign, so mirrored quads work as well. Cut a quarter of the way in, texels
  // from 0 to 1 begin at .25.
  const Vec2 from = corners[0], size = corners[2] - from, first = texels[0], last = texels[2];
  for (int i = 0; i < 4; ++i) {
    corners[i] = glm::clamp(corners[i], box.min, box.max);
    texels[i] = glm::mix(first, last, (corners[i] - from) / size);
  }
}

}  // namespace

SDL_Renderer* MakeCardRenderer(SDL_Window* window, Uint32 flags) {
  // Nothing is drawn by depth, but a driver that has a depth buffer looks after it in every call.
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  return SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | flags);
}

// Each coarser level halves the texels a pixel, and is taken while at least .9 remain. From 4 they
// go to 2, then 1, and would fall to .5, which gives level 2 on a page with enough levels.
int LevelOf(const Quad& quad, float pixelsPerUnit) {
  const int levels = quad.page ? quad.page->Levels() : 1;
  if (levels == 1) return 0;
  float texelsPerPixel = DensityOf(quad) / pixelsPerUnit;
  int level = 0;
  while (level + 1 < levels && (texelsPerPixel /= 2) >= kFewestTexelsPerPixel) ++level;
  return level;
}

// A quad in pixels of the picture and of its page's level.
struct Renderer::Placed {
  Placed(const Quad& quad, const Letterbox& letterbox, int level, Vec2 pageSize)
      : source{quad.source.min / static_cast<float>(1 << level), quad.source.max / static_cast<float>(1 << level)},
        pageSize(pageSize),
        color(BytesOf(quad.grey && !quad.page ? Greyed(quad.color) : quad.color)) {
    for (int i = 0; i < 4; ++i) corners[i] = letterbox.ToPixels(quad.corners[i]);
    // The order matters: only an upright quad is put on whole pixels, and the bounds are taken
    // from the corners as moved.
    upright = IsUpright(corners);
    if (upright) PutOnWholePixels(letterbox.Pixels(), !quad.page);
    bounds = BoundsOf(corners);
    if (quad.soft != SoftEdges()) {
      soft = {letterbox.ToWholePixels(quad.soft.clear), letterbox.ToWholePixels(quad.soft.whole)};
    }
  }

  void PutOnWholePixels(Vec2 picture, bool plain) {
    for (const int axis : {0, 1}) CutIfHuge(axis, picture[axis]);
    const Vec2 from = NearestPixel(corners[0]);
    Vec2 to = NearestPixel(corners[2]);
    // A hairline stays in a small window.
    if (plain) to = glm::mix(to, from + glm::sign(corners[2] - corners[0]), glm::equal(from, to));
    corners = {from, {to.x, from.y}, to, {from.x, to.y}};
    // At least one texel is kept: 5 to 6 on level 3 is .625 to .75, which rounds to 1 and 1 and
    // becomes 1 to 2.
    source.min = glm::clamp(NearestPixel(source.min), Vec2(0), pageSize - 1.f);
    source.max = glm::clamp(NearestPixel(source.max), source.min + 1.f, pageSize);
  }

  // Software scales a piece whole before it clips it. Of an upright quad, corners 0 and 2 say everything.
  void CutIfHuge(int axis, float pictureSide) {
    const float from = corners[0][axis], length = corners[2][axis] - from;
    if (std::abs(length) <= kHugeInPictures * pictureSide) return;
    // Corner 0 is the bottom left and the source's y runs down, so its texel is at source.max.y.
    float& first = axis == 0 ? source.min.x : source.max.y;
    float& last = axis == 0 ? source.max.x : source.min.y;
    // Both ends are counted from the old start, as `first` is overwritten before `last` is found.
    // A side from -1000 to 4000 in a picture of 1000, with texels 0 to 500, becomes 0 to 1000 with
    // texels 100 to 200.
    const float start = first, texelsPerPixel = (last - first) / length;
    for (const int i : {0, 2}) corners[i][axis] = std::clamp(corners[i][axis], 0.f, pictureSide);
    first = start + (corners[0][axis] - from) * texelsPerPixel;
    last = start + (corners[2][axis] - from) * texelsPerPixel;
  }

  std::array<Vec2, 4> corners;
  Box bounds;
  Box source;
  Vec2 pageSize;
  SDL_Color color;
  bool upright;
  std::optional<SoftEdges> soft;
};

// Quads that follow each other and share page and clip.
struct Renderer::Row {
  const Page* page;
  int level;
  bool grey;
  Box clip;
  // A view into the caller's list, which must outlive the row.
  std::span<const Quad> quads;

  auto Shared() const { return std::tie(page, level, grey, clip); }
};

// Takes ownership of the SDL renderer. A null one, as SDL returns when it can make none, fails in
// DrawsInSoftware.
Renderer::Renderer(SDL_Renderer* renderer)
    : renderer_(renderer, &SDL_DestroyRenderer),
      software_(DrawsInSoftware(renderer)),
      textures_(renderer, software_),
      raster_(renderer) {}

glm::ivec2 Renderer::Pixels() const {
  glm::ivec2 pixels{0};
  SDL_GetRendererOutputSize(renderer_.get(), &pixels.x, &pixels.y);
  return pixels;
}

void Renderer::ForgetTextures() {
  textures_.DropAll();
  ForgetPicture();
}

std::vector<uint32_t> Renderer::ReadPixels() const {
  const glm::ivec2 size = Pixels();
  std::vector<uint32_t> pixels(static_cast<size_t>(size.x) * size.y);
  if (SDL_RenderReadPixels(renderer_.get(), nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data(), size.x * 4) != 0) {
    Fail("cannot read the picture: {}", SDL_GetError());
  }
  // The picture counts as opaque, whatever its own alpha bytes hold.
  for (uint32_t& pixel : pixels) pixel |= 0xff000000;
  return pixels;
}

bool Renderer::DrawFrame(bool goesOn) {
  paint_.Clear();
  paint_.pixelsPerUnit = Letterbox(Pixels()).PixelsPerUnit();
  paint_.software = software_;
  paint_.goesOn = goesOn;
  PaintFrame(paint_);
  return Draw(paint_.Quads());
}

bool Renderer::Draw(std::span<const Quad> quads) {
  const Letterbox letterbox(Pixels());
  std::vector<Box> parts = changedParts_.Of(quads, letterbox);
  if (parts.empty()) return false;
  // A graphics card hands out another buffer for each picture.
  if (!software_) parts = {{Vec2(0), letterbox.Pixels()}};
  DrawParts(quads, letterbox, parts);
  return true;
}

void Renderer::DrawParts(std::span<const Quad> quads, const Letterbox& letterbox, std::span<const Box> parts) {
  const std::vector<Row> rows = RowsOf(quads, letterbox.PixelsPerUnit());
  // A first pass names the pages and levels, so that they can be read together before the first
  // quad is drawn.
  for (const Row& row : rows) {
    if (row.page) textures_.Announce(*row.page, row.level, row.grey);
  }
  // A small window reads hardly smaller pages than one as large as the canvas.
  textures_.ReadAnnounced(glm::max(letterbox.Pixels(), CanvasSize()));
  if (software_) raster_.Begin(letterbox.Pixels());
  Blacken(parts);
  for (const Row& row : rows) DrawRow(row, letterbox, parts);
  if (software_) {
    for (const Box& part : parts) raster_.End(RectOf(part));
  } else {
    Flush();
  }
  scaledPieces_.Trim(letterbox.Pixels());
}

std::vector<Renderer::Row> Renderer::RowsOf(std::span<const Quad> quads, float pixelsPerUnit) {
  std::vector<Row> rows;
  for (const Quad& quad : quads) {
    const Row alone{quad.page, LevelOf(quad, pixelsPerUnit), quad.grey, quad.clip, {&quad, 1}};
    if (rows.empty() || rows.back().Shared() != alone.Shared()) {
      rows.push_back(alone);
    } else {
      // The quads lie side by side in memory, so a row grows by moving its end. Only neighbours
      // join, since the order decides what covers what: pages A, A, B, A make three rows.
      rows.back().quads = {rows.back().quads.data(), &quad + 1};
    }
  }
  return rows;
}

void Renderer::DrawRow(const Row& row, const Letterbox& letterbox, std::span<const Box> parts) {
  const auto [texture, texels, edition] = row.page ? textures_.Of(*row.page, row.level, row.grey) : PageTexture();
  if (row.page && !texture && !texels.first) return;
  const Vec2 pageSize = row.page ? row.page->Size() >> row.level : glm::ivec2(1);
  // Held to the canvas, so that no quad is drawn on the bars.
  const Box clip = letterbox.ToWholePixels(row.clip.Within({Vec2(0), CanvasSize()}));
  for (const Quad& quad : row.quads) {
    const Placed placed(quad, letterbox, row.level, pageSize);
    CallState state{texture, BlendOf(quad)};
    for (const Box& part : parts) {
      state.clip = clip.Within(part);
      if (!placed.bounds.Overlaps(state.clip)) continue;
      software_ ? DrawInSoftware(placed, state, texels, edition) : AddTriangles(placed, state);
    }
  }
}

void Renderer::Blacken(std::span<const Box> parts) {
  if (software_) {
    // The last picture still lies there, and would show through wherever the new quads are not
    // solid.
    for (const Box& part : parts) raster_.Fill(RectOf(part), {SDL_BLENDMODE_NONE, {0, 0, 0, 255}});
    return;
  }
  // A card always draws the whole picture, and clears it far quicker than it fills it.
  SDL_SetRenderDrawColor(renderer_.get(), 0, 0, 0, 255);
  TellFailure(SDL_RenderClear(renderer_.get()));
}

void Renderer::DrawInSoftware(const Placed& quad, const CallState& state, const PixelRows& page, int edition) {
  const SDL_Rect area = RectOf(quad.bounds.Within(state.clip));
  if (SDL_RectEmpty(&area)) return;
  const Look look{state.blend, quad.color, quad.soft ? &*quad.soft : nullptr};
  const auto& corners = quad.corners;
  if (quad.upright && page.first) {
    const SDL_Rect place = RectOf(quad.bounds), source = RectOf(quad.source);
    const bool asItIs = place.w == source.w && place.h == source.h;
    // Without a scaled piece, Copy scales the source itself, row by row.
    const auto scaled = asItIs ? std::nullopt : scaledPieces_.Of(page, edition, source, {place.w, place.h});
    raster_.Copy(scaled.value_or(page.Part(source)), place, {corners[2].x < corners[0].x, corners[0].y < corners[2].y},
                 area, look);
  } else if (quad.upright) {
    raster_.Fill(area, look);
  } else if (page.first) {
    CopySlanted(raster_, page, quad.source, corners, area, look);
  } else {
    // Both triangles have the diagonal from corner 0 to 2. In a convex quad no pixel along it is
    // laid twice, so a half-clear one shows no seam.
    for (const int side : {1, 3})
      raster_.FillTriangle({corners[0], corners[side], corners[2]}, RectOf(state.clip), look);
  }
}

void Renderer::AddTriangles(const Placed& quad, CallState state) {
  const Box bounds = quad.bounds, seen = bounds.Within(state.clip);
  // An enlarged piece is read from the middles of its outer texels, or it would pull in what lies beside it.
  const Vec2 shrink = quad.upright ? quad.source.Size() / bounds.Size() : Vec2(1);
  // 10 texels over 40 pixels give a shrink of .25 and an inset of .375, so the first pixel's
  // middle reads at about .49, close to the texel's middle at .5. A piece that is made smaller has
  // no inset.
  const Vec2 inset = glm::max(1.f - shrink, 0.f) / 2.f;
  const Vec2 min = (quad.source.min + inset) / quad.pageSize, max = (quad.source.max - inset) / quad.pageSize;
  std::array<Vec2, 4> corners = quad.corners, texels{Vec2(min.x, max.y), max, {max.x, min.y}, min};
  // Its clip must not keep a quad from the others, nor must its being solid, unless much blending is saved.
  if (quad.upright && seen != bounds) CutUpright(corners, texels, seen);
  // An upright quad has been cut to its clip already, so it needs none; an empty clip tells Flush
  // not to clip.
  if (quad.upright || seen == bounds) state.clip = {};
  if (state.blend == SDL_BLENDMODE_NONE && seen.Area() < kLargeArea) state.blend = SDL_BLENDMODE_BLEND;
  const auto at = [&](int i) {
    // One place outside the page, by however little, and the whole call would be refused.
    const Vec2 texel = glm::clamp(texels[i], 0.f, 1.f);
    return SDL_Vertex{{corners[i].x, corners[i].y}, quad.color, {texel.x, texel.y}};
  };
  if (quad.soft) return batches_.Add(state, seen, SoftTriangles({at(0), at(1), at(2), at(3)}, *quad.soft));
  batches_.Add(state, seen, std::array{at(0), at(1), at(2), at(0), at(2), at(3)});
}

void Renderer::Flush() {
  for (const auto& [state, vertices] : batches_.Take()) {
    const SDL_Rect clip = RectOf(state.clip);
    // The clip stays set from one batch to the next, so null lifts it where a batch has none.
    SDL_RenderSetClipRect(renderer_.get(), state.clip.IsEmpty() ? nullptr : &clip);
    SDL_SetRenderDrawBlendMode(renderer_.get(), state.blend);
    // SDL takes the blend mode from the texture where there is one, and from the renderer
    // otherwise.
    if (state.texture) SDL_SetTextureBlendMode(state.texture, state.blend);
    TellFailure(SDL_RenderGeometry(renderer_.get(), state.texture, vertices.data(), static_cast<int>(vertices.size()),
                                   nullptr, 0));
  }
}

}  // namespace ember
