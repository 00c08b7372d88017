// The inside of templates: XML as a plain tree that remembers where each piece was written.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/store/template.h"

namespace ember {

struct SourcePlace {
  std::string_view file;  // kept for the life of the process
  int line = 0;
};

struct TemplateAttribute {
  std::string name;
  std::string value;
  SourcePlace place;
};

struct TemplateNode {
  std::string kind;
  std::string text;
  std::vector<TemplateAttribute> attributes;
  std::vector<TemplateNode> children;
  SourcePlace place;

  bool IsComponent() const { return kind.front() >= 'A' && kind.front() <= 'Z'; }
  const TemplateAttribute* Find(std::string_view name) const;
  // Empty for a missing attribute.
  std::string_view Value(std::string_view name) const;
  void Set(TemplateAttribute attribute);
  // Takes the attribute out and gives its value.
  std::string Take(std::string_view name);
};

struct TemplateData {
  std::string path;
  TemplateKind kind;
  TemplateNode written;
  mutable std::optional<TemplateNode> tree;  // with its parts in place, from the first use on
};

// The elements at the top level of a text; none when it does not parse.
std::vector<TemplateNode> ReadNodes(std::string text, std::string fileName);
// Each line is logged once, however many instances are made.
void ReportFault(SourcePlace place, std::string_view reason);

const TemplateNode* FindPart(std::string_view name);
const TemplateNode& TreeOf(Template source);
// The objects of a template, before any callback: one, or the top objects of a scene.
std::vector<Ref<Object>> BuildObjects(Template source, Ref<Object> parent = {});

}  // namespace ember
