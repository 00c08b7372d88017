/*
 * Keeps parsed drawings on a shelf and resolves a piece of drawing text against them. Share parses
 * a file or a text and lets Shelf::Add enter its top-level ids and values; Resolve then hands the
 * library on to ResolveDrawing, so what a drawing uses must be shared before.
 */
#include "tools/pages/drawing.h"

#include <fmt/format.h>

#include "tools/pages/svg_text.h"

namespace ember {

DrawingLibrary::DrawingLibrary() : shelf_(std::make_unique<Shelf>()) {}
DrawingLibrary::~DrawingLibrary() = default;

void DrawingLibrary::Share(const std::filesystem::path& file) { shelf_->Add(std::make_unique<SvgText>(file)); }

void DrawingLibrary::Share(std::string_view body, const std::string& where) {
  shelf_->Add(std::make_unique<SvgText>(where, fmt::format("<svg>{}</svg>", body)));
}

void DrawingLibrary::Shelf::Add(std::unique_ptr<SvgText> file) {
  // The ids point to this text, which stays at its address on the heap when files grows.
  const SvgText& text = *files.emplace_back(std::move(file));
  std::string twice;
  for (const pugi::xml_node node : text.Root().children()) {
    if (std::string_view(node.name()) == "values") {
      // A value shared later replaces an earlier one of the same name.
      for (const pugi::xml_attribute value : node.attributes()) values[value.name()] = value.value();
    }
    const pugi::xml_attribute id = node.attribute("id");
    if (!id) continue;
    const auto [known, added] = ids.emplace(id.value(), SvgNode{&text, node});
    // The first owner of an id keeps it, and only the first double is told.
    if (added || !twice.empty()) continue;
    twice = fmt::format("{}: '{}' is already shared by {}", text.Where(node), id.value(),
                        known->second.text->Where(known->second.node));
  }
  // Told last, so that the rest of the file still serves.
  if (!twice.empty()) throw DrawingError(twice);
}

bool DrawingLibrary::Has(std::string_view id) const { return shelf_->ids.contains(id); }

Layer DrawingLibrary::Resolve(std::string_view body, const Skin& skin, const std::string& where) const {
  const SvgText text(where, fmt::format("<svg>{}</svg>", body));
  return ResolveDrawing(*this, {&text, text.Root()}, {}, skin);
}

}  // namespace ember
