/*
 * Turns XML text into TemplateNode trees in which each element and attribute knows its file and
 * line. ReadNodes stores the file name for good and lets a NodeReader parse the text. The nodes
 * copy their strings, so they outlive reader and document, while their places refer to the stored
 * name. Faults found here or later go through ReportFault, which logs each distinct line once.
 */
#include "engine/store/template_source.h"

#include <algorithm>
#include <pugixml.hpp>
#include <set>

#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace ember {
namespace {

// Elements of a set do not move, so a SourcePlace can hold a view of the name.
struct FileNames : std::set<std::string> {};
struct ReportedFaults : std::set<std::string> {};

// The parser works in place, so the address of a name tells where it stands in the text.
class NodeReader {
 public:
  NodeReader(std::string text, std::string_view file) : text_(std::move(text)), file_(file) {
    // Must happen before parsing, because the parser writes into this same buffer.
    for (size_t at = text_.find('\n'); at != text_.npos; at = text_.find('\n', at + 1)) lineEnds_.push_back(at);
  }

  std::vector<TemplateNode> ReadAll() {
    pugi::xml_document document;
    const auto parsed =
        document.load_buffer_inplace(text_.data(), text_.size(), pugi::parse_default, pugi::encoding_utf8);
    // The document itself is read like an element, and its children are the top-level elements.
    if (parsed) return Read(document).children;
    ReportFault(PlaceAt(parsed.offset), fmt::format("this is no XML: {}", parsed.description()));
    return {};
  }

 private:
  SourcePlace PlaceAt(size_t offset) const {
    return {file_, static_cast<int>(std::ranges::lower_bound(lineEnds_, offset) - lineEnds_.begin()) + 1};
  }

  TemplateNode Read(pugi::xml_node xml) const {
    TemplateNode node{.kind = xml.name(), .place = PlaceAt(xml.offset_debug())};
    for (const pugi::xml_attribute attribute : xml.attributes()) {
      const SourcePlace place = PlaceAt(attribute.name() - text_.data());
      // The first of two equal attributes stays, which keeps names unique within a node.
      if (node.Find(attribute.name())) {
        ReportFault(place, fmt::format("the attribute {} stands twice", attribute.name()));
      } else {
        node.attributes.push_back({attribute.name(), attribute.value(), place});
      }
    }
    std::string text;
    for (const pugi::xml_node child : xml.children()) {
      if (child.type() == pugi::node_element) node.children.push_back(Read(child));
      // An element's own value is empty, so this joins just the text around the children.
      text += child.value();
    }
    node.text = Trim(text);
    return node;
  }

  std::string text_;
  std::string_view file_;
  std::vector<size_t> lineEnds_;
};

}  // namespace

// The pointer holds until the attributes are next changed by Set or Take.
const TemplateAttribute* TemplateNode::Find(std::string_view name) const {
  for (const TemplateAttribute& attribute : attributes) {
    if (attribute.name == name) return &attribute;
  }
  return nullptr;
}

std::string_view TemplateNode::Value(std::string_view name) const {
  const TemplateAttribute* attribute = Find(name);
  return attribute ? attribute->value : std::string_view();
}

// Removes any attribute of that name first, so names stay unique. The new one goes to the end.
void TemplateNode::Set(TemplateAttribute attribute) {
  Take(attribute.name);
  attributes.push_back(std::move(attribute));
}

std::string TemplateNode::Take(std::string_view name) {
  // Copied before the erase, since Value only gives a view into the attribute.
  std::string value(Value(name));
  std::erase_if(attributes, [&](const TemplateAttribute& attribute) { return attribute.name == name; });
  return value;
}

std::vector<TemplateNode> ReadNodes(std::string text, std::string fileName) {
  return NodeReader(std::move(text), *Immortal<FileNames>().insert(std::move(fileName)).first).ReadAll();
}

void ReportFault(SourcePlace place, std::string_view reason) {
  const auto [line, isNew] =
      Immortal<ReportedFaults>().insert(fmt::format("{}:{}: {}", place.file, place.line, reason));
  if (isNew) LogError("{}", *line);
}

}  // namespace ember
