/*
 * Turns the SVG files below the sprites folder into orders for the workshop. Files directly in
 * that folder go to the library first, and every other file then yields one order, or one for each
 * of its sprite elements. Declaration gathers attributes and contents along the chain of likes,
 * and its Order method resolves them into a complete SpriteOrder. Faults travel as DrawingError up
 * to the nearest Reporting call, so a broken sprite element does not stop its neighbours.
 */
#include "tools/pages/sprite_files.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/files.h"
#include "tools/pages/svg_text.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

// Up to this size a drawing is made fine enough for a window of twice the canvas.
constexpr float kLargestFine = 512;
constexpr float kLargestPixels = 4096;

// One sprite as its file declares it: its own values, then those of the sprites it is like, then the root's.
class Declaration {
 public:
  Declaration(const SvgText& text, pugi::xml_node node) : text_(text), node_(node) {
    for (pugi::xml_node from = node; from != text.Root(); from = Model(from)) {
      // Without this check a ring, such as a like b and b like a, would never reach the root and
      // the loop would not end.
      if (std::ranges::count(contents_, from, &SvgNode::node) > 0) text.Fail(node, "the sprite is like itself");
      // Each model goes in front, so the contents run from the farthest model to the sprite
      // itself. When the node is the root, the loop is skipped and the contents stay empty.
      contents_.insert(contents_.begin(), SvgNode{&text, from});
      TakeValues(from);
    }
    TakeValues(text.Root());
  }

  SpriteOrder Order(std::string name, const DrawingLibrary& library) const {
    if (name.empty()) text_.Fail(node_, "a sprite needs a name");
    SpriteOrder order;
    order.name = std::move(name);
    // Frame replaces the whole drawing, so it has to come before the layer is set.
    order.drawing = Frame();
    order.drawing.layer = ResolveDrawing(library, {&text_, text_.Root()}, contents_, values_);
    order.trim = Value("crop") == "true";
    order.slice = Sides("slice");
    order.out = Sides("out");
    order.page = Value("page");
    order.where = text_.Where(node_);
    const auto [left, top, right, bottom] = order.slice;
    // Both sums are in viewBox units. With a width of 64, slice='32' gives 32 + 32 >= 64 and
    // fails, while 31 leaves a middle of 2.
    if (left + right >= order.drawing.box.width || top + bottom >= order.drawing.box.height) {
      text_.Fail(node_, "slice leaves no middle to stretch");
    }
    return order;
  }

 private:
  pugi::xml_node Model(pugi::xml_node sprite) const {
    const pugi::xml_attribute like = sprite.attribute("like");
    if (!like) return text_.Root();
    const pugi::xml_node model = text_.Root().find_child_by_attribute("sprite", "name", like.value());
    if (!model) text_.Fail(sprite, fmt::format("like='{}' names no sprite of this file", like.value()));
    return model;
  }

  // A name that is already present keeps its value, so the constructor's order of calls, nearest
  // node first, decides who wins.
  void TakeValues(pugi::xml_node node) {
    for (const pugi::xml_attribute value : node.attributes()) values_.emplace(value.name(), value.value());
  }

  std::string Value(std::string_view name) const {
    const auto found = values_.find(name);
    return found == values_.end() ? "" : found->second;
  }

  // A missing attribute reads as empty text and so as no numbers: a 0 among the counts makes it
  // optional, while viewBox, which allows only 4, is required.
  std::vector<float> Numbers(std::string_view name, std::initializer_list<size_t> counts) const {
    const auto numbers = SvgNumbers(Value(name));
    if (numbers && std::ranges::count(counts, numbers->size()) > 0) return *numbers;
    text_.Fail(node_, fmt::format("{}='{}' is not {} numbers", name, Value(name), fmt::join(counts, " or ")));
  }

  float Positive(std::string_view name, float usual) const {
    const std::vector<float> numbers = Numbers(name, {0, 1});
    if (numbers.empty()) return usual;
    if (numbers[0] <= 0) text_.Fail(node_, fmt::format("{} must be above 0", name));
    return numbers[0];
  }

  std::array<float, 4> Sides(std::string_view name) const {
    const std::vector<float> numbers = Numbers(name, {0, 1, 2, 4});
    std::array<float, 4> sides{};
    // Short lists repeat: '8' gives 8 on all sides, '8 4' gives 8 left and right and 4 top and
    // bottom. With no numbers the sides stay 0, and the modulo is not reached.
    for (size_t i = 0; i < sides.size() && !numbers.empty(); ++i) sides[i] = numbers[i % numbers.size()];
    return sides;
  }

  Drawing Frame() const {
    const std::vector<float> box = Numbers("viewBox", {4});
    const float longer = std::max(box[2], box[3]);
    // A longer side of 512 gets density 2 and 1024 pixels; one of 600 gets density 1 unless the
    // file says otherwise.
    const float density = Positive("density", longer <= kLargestFine ? 2 : 1);
    if (std::min(box[2], box[3]) <= 0 || longer * density > kLargestPixels) {
      text_.Fail(node_, fmt::format("a sprite has 1 to {} pixels a side", kLargestPixels));
    }
    return {{box[0], box[1], box[2], box[3]}, density, Positive("shown", 1), {}};
  }

  const SvgText& text_;
  pugi::xml_node node_;
  Skin values_;
  std::vector<SvgNode> contents_;
};

void AddFile(const std::string& atlas, const fs::path& file, const DrawingLibrary& library, Workshop& workshop) {
  const SvgText text(file);
  if (!text.Root().child("sprite")) {
    return workshop.Add(atlas, Declaration(text, text.Root()).Order(file.stem(), library));
  }
  for (const pugi::xml_node sprite : text.Root().children("sprite")) {
    workshop.Reporting(
        [&] { workshop.Add(atlas, Declaration(text, sprite).Order(sprite.attribute("name").value(), library)); });
  }
}

}  // namespace

void AddSpriteFiles(const fs::path& spritesFolder, DrawingLibrary& library, Workshop& workshop) {
  const std::vector<fs::path> files = FilesBelow(spritesFolder, ".svg");
  // The first folder below the sprites folder names the atlas, however deep the file lies:
  // ui/icons/a.svg belongs to ui. Files of equal stem in its subfolders therefore clash in
  // Workshop::Add.
  const auto atlasOf = [&](const fs::path& file) {
    const fs::path folder = file.lexically_relative(spritesFolder).parent_path();
    return folder.empty() ? std::string() : folder.begin()->string();
  };
  // Sprites are resolved against the library as soon as they are ordered, so sharing needs a pass
  // of its own before them.
  for (const fs::path& file : files) {
    if (atlasOf(file).empty()) workshop.Reporting([&] { library.Share(file); });
  }
  for (const fs::path& file : files) {
    if (!atlasOf(file).empty()) workshop.Reporting([&] { AddFile(atlasOf(file), file, library, workshop); });
  }
}

}  // namespace ember
