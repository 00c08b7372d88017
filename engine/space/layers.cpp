/*
 * Builds the layer table from XML in two passes, names first and `meets` lists second, so a list
 * may name a layer that is declared further down. Each list only takes bits away from a table in
 * which all layers meet, so the order of the lists does not matter. Faults in the text leave the
 * constructor as exceptions that begin with a line number. Layers() makes the one shared table on
 * its first call.
 */
#include "engine/space/layers.h"

#include <algorithm>
#include <pugixml.hpp>

#include "engine/base/build.h"
#include "engine/base/failure.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"

namespace ember {
namespace {

LayerTable ReadContentLayers() {
  const std::filesystem::path file = ContentFolder() / "layers.xml";
  try {
    return LayerTable(ReadFile(file).value_or(""));
  } catch (const std::exception& failure) {
    LogError("{}:{}", file.string(), failure.what());
    return {};
  }
}

}  // namespace

LayerTable::LayerTable(std::string_view xml) : LayerTable() {
  const auto lineAt = [&](ptrdiff_t offset) { return 1 + std::ranges::count(xml.substr(0, offset), '\n'); };
  pugi::xml_document document;
  if (const auto parsed = document.load_buffer(xml.data(), xml.size()); !parsed) {
    Fail("{}: {}", lineAt(parsed.offset), parsed.description());
  }
  const auto forEachLayer = [&](const auto& read) {
    for (const pugi::xml_node layer : document.child("layers").children("layer")) {
      try {
        const int number = ParseInt(layer.attribute("number").value());
        // The number becomes an index and a shift count, so it must be 0 to 31.
        if (number < 0 || number >= std::ssize(names_)) Fail("there is no layer {}", number);
        read(number, layer);
      } catch (const std::exception& failure) {
        Fail("{}: {}", lineAt(layer.offset_debug()), failure.what());
      }
    }
  };
  forEachLayer([&](int number, pugi::xml_node layer) { names_[number] = layer.attribute("name").value(); });
  forEachLayer([&](int number, pugi::xml_node layer) {
    if (!layer.attribute("meets")) return;
    LayerMask allowed = 0;
    for (const std::string& name : Words(layer.attribute("meets").value())) allowed |= MaskOf(Number(name));
    Restrict(number, allowed);
  });
}

int LayerTable::Number(std::string_view name) const {
  const auto found = std::ranges::find(names_, name);
  // Layers without an entry have empty names, which a search for an empty name would find.
  if (name.empty() || found == names_.end()) Fail("no layer is named \"{}\"", name);
  return static_cast<int>(found - names_.begin());
}

void LayerTable::Restrict(int layer, LayerMask allowed) {
  meets_[layer] &= allowed;
  for (int other = 0; other < std::ssize(meets_); ++other) {
    // Keeps the table symmetric: when layer 2 allows only layer 0, row 2 becomes 1 and rows 1 to
    // 31 lose bit 2.
    if (!(allowed & MaskOf(other))) meets_[other] &= ~MaskOf(layer);
  }
}

const LayerTable& Layers() {
  static const LayerTable* const table = new LayerTable(ReadContentLayers());
  return *table;
}

}  // namespace ember
