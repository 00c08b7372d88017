// The text of a drawing as a tree that remembers its lines, and the small languages inside its attributes.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "tools/pages/drawing.h"

namespace ember {

class SvgText {
 public:
  // Both throw DrawingError.
  SvgText(std::string name, std::string text);
  explicit SvgText(const std::filesystem::path& file);

  pugi::xml_node Root() const { return document_.document_element(); }
  // "file:line"
  std::string Where(pugi::xml_node node) const;
  [[noreturn]] void Fail(pugi::xml_node node, const std::string& reason) const;
  // The element with that id as seen from `from`: the one in the same symbol or sprite before any other.
  pugi::xml_node Find(std::string_view id, pugi::xml_node from) const;

 private:
  std::string LineAt(ptrdiff_t offset) const;

  std::string name_, text_;
  pugi::xml_document document_;
  std::map<std::string, pugi::xml_node, std::less<>> ids_;
};

struct SvgNode {
  const SvgText* text = nullptr;
  pugi::xml_node node;
};

struct DrawingLibrary::Shelf {
  std::vector<std::unique_ptr<SvgText>> files;
  std::map<std::string, SvgNode, std::less<>> ids;
  Skin values;

  void Add(std::unique_ptr<SvgText> file);
};

// Resolves the children of `body`. The children of `contents` stand where it has <content/>, else at its end.
Layer ResolveDrawing(const DrawingLibrary& library, SvgNode body, const std::vector<SvgNode>& contents,
                     const Skin& skin);

// The pieces between any of the separators, without empty ones.
std::vector<std::string_view> SvgWords(std::string_view text, std::string_view separators = " ,\t\r\n");
std::optional<float> SvgNumber(std::string_view word);
// None when any word is no number.
std::optional<std::vector<float>> SvgNumbers(std::string_view text);
// "#rgb", "#rrggbb" or "rrggbb".
std::optional<uint32_t> SvgColour(std::string_view word);
// By how much a transform list enlarges; none when it is not one.
std::optional<float> TransformScale(std::string_view transform);
// Why the SVG reader would drop or garble this path; empty when it is sound.
std::string PathFault(std::string_view path);

}  // namespace ember
