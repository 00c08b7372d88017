// A sprite is a rectangle of a texture page. Sprites and pages never end, so a Sprite is a plain value.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"

namespace ember {

// Pixels that a renderer turns into a texture when it first draws from them: ARGB8888, straight alpha, top row first.
class Page {
 public:
  virtual ~Page() = default;
  virtual glm::ivec2 Size() const = 0;
  // A made page also comes in smaller sizes, each half the one before: level n has Size() >> n.
  // Draw from the smallest that still has about a texel for each pixel of the window.
  virtual int Levels() const { return 1; }
  // On demand and straight into their final place: the page need not keep them, and is never in memory twice.
  // Of a page that has smaller sizes, any thread may ask.
  virtual void WriteLevel(int level, std::span<uint32_t> into) const = 0;
  std::vector<uint32_t> LevelPixels(int level) const;
  // Grows whenever the pixels change.
  virtual int Version() const { return 0; }
};

struct Edges {
  float left = 0, top = 0, right = 0, bottom = 0;
};

struct SpriteData {
  std::string name;
  const Page* page = nullptr;
  Box source;           // pixels of the page, y down
  Vec2 size{0};         // canvas units at its natural size
  Edges slice;          // units that do not stretch; all 0 for a plain picture
  Edges out;            // units that lie outside the box it is laid out in, such as a shadow
  bool hollow = false;  // the middle of the nine slices is clear
  bool opaque = false;  // no pixel lets anything through
  Vec2 origin{0};       // where its upper left corner lies in its drawing: units, y down
};

// Null is none.
using Sprite = const SpriteData*;

Sprite FindSprite(std::string_view atlas, std::string_view name);
// "Atlas[name]", or a bare name of the atlas Kit.
Sprite FindSprite(std::string_view address);
bool HasAtlas(std::string_view atlas);
// All that the atlas holds, by name; none for an atlas that is missing.
std::vector<Sprite> SpritesOf(std::string_view atlas);
// For templates: throws for an unknown sprite; the empty text is none.
void ParseValue(std::string_view text, Sprite& value);

}  // namespace ember
