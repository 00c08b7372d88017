// An atlas is read when it is first asked for, and only its index: pixels are read when a renderer draws from a page.
#include "engine/draw/sprite.h"

#include <algorithm>
#include <deque>
#include <map>

#include "engine/base/build.h"
#include "engine/base/failure.h"
#include "engine/base/folder_lock.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/draw/page_file.h"

namespace ember {
namespace {

// The atlas for addresses without brackets.
constexpr std::string_view kUsualAtlas = "Kit";

std::filesystem::path PagesFolder() { return MadeFolder() / "pages"; }

// Keeps only the entry of the index; each call of WriteLevel reads the file again.
class MadePage : public Page {
 public:
  explicit MadePage(PageEntry entry) : entry_(std::move(entry)) {}

  glm::ivec2 Size() const override { return {entry_.width, entry_.height}; }
  int Levels() const override { return kPageLevels; }

  // A damaged page comes out clear, and the game goes on without its pictures.
  void WriteLevel(int level, std::span<uint32_t> into) const override {
    const std::filesystem::path file = PagesFolder() / entry_.file;
    if (ReadPagePixels(file, level, into)) return;
    LogOnce(fmt::format("{}: the page is missing or damaged", file.string()));
    // The caller may hand over memory that was never set, as Textures does, so a failed read must
    // still fill all of it.
    std::ranges::fill(into, 0);
  }

 private:
  PageEntry entry_;
};

// Sprites point to pages, and callers keep pointers to sprites. A deque that grows at its end and
// a map leave their elements in place, which a vector would not.
struct Atlas {
  bool made = false;
  std::deque<MadePage> pages;
  std::map<std::string, SpriteData, std::less<>> sprites;
};

Edges EdgesOf(const std::array<float, 4>& sides) { return {sides[0], sides[1], sides[2], sides[3]}; }

// `source` stays in pixels of the page, while `size` is in canvas units: 200 by 100 pixels at a
// density of 2 are 100 by 50 units.
SpriteData SpriteOf(const SpriteEntry& entry, const Page& page) {
  const Vec2 corner(entry.x, entry.y), pixels(entry.width, entry.height);
  return {.name = entry.name,
          .page = &page,
          .source = {corner, corner + pixels},
          .size = pixels / entry.density,
          .slice = EdgesOf(entry.slice),
          .out = EdgesOf(entry.out),
          .hollow = entry.hollow,
          .opaque = entry.opaque,
          .origin = {entry.originX, entry.originY}};
}

// Leaves the atlas empty and `made` false if the index cannot be read. Only a file that exists is
// logged as damaged; a missing one is no error here, and HasAtlas tells the caller.
void Load(Atlas& atlas, std::string_view name) {
  // The maker removes no page of an index that a running game has read.
  static const FolderLock lock(MadeFolder(), FolderLock::Way::Share);
  const std::filesystem::path file = AtlasIndexPath(PagesFolder(), name);
  const std::optional<AtlasIndex> index = ReadAtlasIndex(file);
  if (!index) {
    std::error_code unreachable;
    if (std::filesystem::exists(file, unreachable)) LogError("{}: the atlas is damaged", file.string());
    return;
  }
  atlas.made = true;
  // All pages come before the sprites, which take the address of theirs.
  for (const PageEntry& page : index->pages) atlas.pages.emplace_back(page);
  for (const SpriteEntry& entry : index->sprites) {
    // Of two entries with the same name, the first stays.
    atlas.sprites.emplace(entry.name, SpriteOf(entry, atlas.pages[entry.page]));
  }
}

// A miss is remembered like a hit.
const Atlas& AtlasNamed(std::string_view name) {
  auto& atlases = Immortal<std::map<std::string, Atlas, std::less<>>>();
  if (const auto known = atlases.find(name); known != atlases.end()) return known->second;
  // The entry is made before loading and stays if that fails, so the index is not read again for
  // this name. Later atlases do not move it, so the reference holds.
  Atlas& atlas = atlases[std::string(name)];
  Load(atlas, name);
  return atlas;
}

}  // namespace

std::vector<uint32_t> Page::LevelPixels(int level) const {
  // Level 2 of a page of 1024 by 512 is 256 by 128.
  const glm::ivec2 size = Size() >> level;
  std::vector<uint32_t> pixels(static_cast<size_t>(size.x) * size.y);
  WriteLevel(level, pixels);
  return pixels;
}

Sprite FindSprite(std::string_view atlas, std::string_view name) {
  const auto& sprites = AtlasNamed(atlas).sprites;
  const auto found = sprites.find(name);
  return found == sprites.end() ? nullptr : &found->second;
}

Sprite FindSprite(std::string_view address) {
  const size_t open = address.find('[');
  // In "Kit[panel]" the bracket is at 3 and the size is 10, so the name starts at 4 and has 10 - 3
  // - 2 = 5 letters. Text without both brackets is taken whole as a name.
  if (open == address.npos || !address.ends_with(']')) return FindSprite(kUsualAtlas, address);
  return FindSprite(address.substr(0, open), address.substr(open + 1, address.size() - open - 2));
}

// True also for an atlas that was read but holds no sprites.
bool HasAtlas(std::string_view atlas) { return AtlasNamed(atlas).made; }

std::vector<Sprite> SpritesOf(std::string_view atlas) {
  std::vector<Sprite> all;
  for (const auto& [name, sprite] : AtlasNamed(atlas).sprites) all.push_back(&sprite);
  return all;
}

void ParseValue(std::string_view text, Sprite& value) {
  value = text.empty() ? nullptr : FindSprite(text);
  // Empty text has already given null and must not fail; `value` is null too when an unknown name
  // does.
  if (value == nullptr && !text.empty()) Fail("unknown sprite \"{}\"", text);
}

}  // namespace ember
