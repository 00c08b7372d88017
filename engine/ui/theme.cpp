/*
 * Serves text and frame styles by name from one XML document. The text is parsed when the theme is
 * first needed; a style is filled from its element at the first request and kept in a map, so
 * later calls get the same object. A broken document or attribute is logged with its line, whereas
 * an unknown name throws.
 */
#include "engine/ui/theme.h"

#include <map>
#include <pugixml.hpp>

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/object/types.h"

namespace ember {
namespace {

// A style is read when it is first asked for, so that a screen loads only the sprites that it shows.
class Theme {
 public:
  Theme() { Take(ReadFile(ContentFolder() / kFile).value_or("")); }

  void Take(std::string text) {
    // The text is kept after parsing because Report counts line breaks in it.
    text_ = std::move(text);
    const pugi::xml_parse_result result = document_.load_buffer(text_.data(), text_.size());
    if (!result) Report(result.offset, result.description());
  }

  template <class Style>
  Style& Named(const char* kind, std::string_view name) {
    // Each style type has a map of its own. Map entries do not move when others are added, which
    // keeps handed-out references valid.
    auto& styles = Immortal<std::map<std::string, Style, std::less<>>>();
    if (const auto known = styles.find(name); known != styles.end()) return known->second;
    const std::string key(name);
    const pugi::xml_node node = document_.document_element().find_child_by_attribute(kind, "name", key.c_str());
    // Fails before the map gets an entry, so an unknown name is not found as an empty style next
    // time.
    if (!node) Fail("the theme has no {} style \"{}\"", kind, name);
    Style& style = styles[key];
    for (const pugi::xml_attribute attribute : node.attributes()) {
      // Caught for each attribute, so one bad value does not stop the rest from being read.
      try {
        Read(attribute, style);
      } catch (const std::exception& failure) {
        Report(node.offset_debug(), failure.what());
      }
    }
    return style;
  }

 private:
  static constexpr const char* kFile = "theme.xml";

  template <class Style>
  static void Read(pugi::xml_attribute attribute, Style& style) {
    const std::string_view wanted = attribute.name();
    // `name` is the key of the lookup and not a field, so it must not count as unknown.
    bool known = wanted == "name";
    VisitFields(style, [&](std::string_view name, auto& field) {
      if (name != wanted) return;
      SetFromText(field, attribute.value(), {});
      known = true;
    });
    if (!known) Fail("a style has no value \"{}\"", wanted);
  }

  void Report(ptrdiff_t offset, std::string_view reason) const {
    const auto end = text_.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(text_));
    LogError("{}:{}: {}", kFile, 1 + std::count(text_.begin(), end, '\n'), reason);
  }

  std::string text_;
  pugi::xml_document document_;
};

}  // namespace

// Swaps the document but not the maps: a style that was already read keeps its old values.
void ReplaceTheme(std::string text) { Immortal<Theme>().Take(std::move(text)); }

const TextStyle& TextStyleNamed(std::string_view name) { return Immortal<Theme>().Named<TextStyle>("text", name); }

const FrameStyle& FrameStyleNamed(std::string_view name) {
  FrameStyle& style = Immortal<Theme>().Named<FrameStyle>("frame", name);
  style.name = name;
  return style;
}

void ParseValue(std::string_view text, const TextStyle*& value) { value = &TextStyleNamed(text); }

void ParseValue(std::string_view text, Edges& value) {
  const std::vector<std::string> words = Words(text);
  // One, two and four words divide 4; three leave 1, and five or more leave 4.
  if (words.empty() || 4 % words.size() != 0) Fail("\"{}\" is not one, two or four numbers", text);
  // The index wraps around, so "3 5" gives 3, 5, 3, 5.
  const auto side = [&](size_t index) { return ParseFloat(words[index % words.size()]); };
  value = {side(0), side(1), side(2), side(3)};
}

}  // namespace ember
