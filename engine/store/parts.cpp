/*
 * Replaces the use elements below a template's root by the content of their parts. Expanded turns
 * one written node into none, one or several, and ExpandedChildren joins the results; the two call
 * each other down the tree. At a use, PlacedPart expands its children in the scope around it,
 * sorts them by slot, and then expands the part in a scope of its own, a Use, from which
 * FilledSlot takes them. What no slot took is settled after that. Scopes are linked outward, which
 * is how a part that uses itself is found.
 */
#include "engine/store/parts.h"

#include <fmt/core.h>

#include <algorithm>
#include <map>

namespace ember {
namespace {

using Nodes = std::vector<TemplateNode>;

// One <use> while its part is being put in place.
struct Use {
  const TemplateNode& part;
  const TemplateNode& given;           // the <use> itself, with the $names of the part around it replaced
  std::map<std::string, Nodes> slots;  // its children by the name of their slot, until that slot takes them
  const Use* outer;
};

bool IsNameLetter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
}

// The text with each $name and ${name} replaced by what `valueOf` gives for it.
std::string ReplaceNames(std::string_view text, const auto& valueOf) {
  std::string result;
  for (size_t sign; (sign = text.find('$')) != text.npos;) {
    result += text.substr(0, sign);
    text.remove_prefix(sign + 1);
    const bool braced = text.starts_with('{') && text.find('}') != text.npos;
    // With "{name}s" left, end is 6 and the name is the four letters between the braces. A brace
    // that is not closed gives 0, and the sign stays as plain text.
    const size_t end = braced ? text.find('}') + 1 : std::ranges::find_if_not(text, IsNameLetter) - text.begin();
    if (end == 0) {
      result += '$';
      // "$$" loses its second sign here, while a sign before a blank just stays.
      text.remove_prefix(text.starts_with('$'));
      continue;
    }
    // What is put in is not searched again, so a $ in a given value stays.
    result += valueOf(braced ? text.substr(1, end - 2) : text.substr(0, end));
    text.remove_prefix(end);
  }
  return result += text;
}

bool Mentions(const TemplateNode& node, std::string_view name) {
  bool found = false;
  const auto note = [&](std::string_view mentioned) {
    found |= mentioned == name;
    return "";
  };
  ReplaceNames(node.text, note);
  for (const TemplateAttribute& attribute : node.attributes) ReplaceNames(attribute.value, note);
  return found || std::ranges::any_of(node.children, [&](const TemplateNode& child) { return Mentions(child, name); });
}

const TemplateAttribute* DefaultOf(const TemplateNode& part, std::string_view name) {
  // This attribute is what the part itself is called, so it is no default for $name.
  return name == "name" ? nullptr : part.Find(name);
}

// A value that the <use> gave is blamed on the <use>, so `place` moves there.
std::string Filled(std::string_view text, const Use& use, SourcePlace& place) {
  return ReplaceNames(text, [&](std::string_view name) -> std::string_view {
    // The given attribute comes first, then the text, then the part's default. An attribute
    // written empty on the use still beats the default.
    if (const TemplateAttribute* given = use.given.Find(name)) {
      place = given->place;
      return given->value;
    }
    if (name == "text" && !use.given.text.empty()) return use.given.text;
    if (const TemplateAttribute* otherwise = DefaultOf(use.part, name)) return otherwise->value;
    ReportFault(use.given.place, fmt::format("the part {} needs a value for ${}", use.part.Value("name"), name));
    return {};
  });
}

// The element without its children; none when its `if` or `unless` leaves it out.
std::optional<TemplateNode> FilledElement(const TemplateNode& written, const Use* use) {
  TemplateNode node{.kind = written.kind, .text = written.text, .place = written.place};
  for (TemplateAttribute attribute : written.attributes) {
    // Tells an attribute that was written empty, and stays, from one that its $names emptied,
    // which is dropped.
    const bool wasEmpty = attribute.value.empty();
    if (use) attribute.value = Filled(attribute.value, *use, attribute.place);
    if (attribute.name == "if" || attribute.name == "unless") {
      const bool holds = !attribute.value.empty() && attribute.value != "false";
      // An unless of "false" does not hold and so keeps the element; an if of "false" drops it.
      if (holds != (attribute.name == "if")) return std::nullopt;
    } else if (wasEmpty || !attribute.value.empty()) {
      node.attributes.push_back(std::move(attribute));
    }
  }
  SourcePlace ofText = written.place;
  if (use) node.text = Filled(written.text, *use, ofText);
  return node;
}

void Append(Nodes& to, Nodes nodes) { std::ranges::move(nodes, std::back_inserter(to)); }

Nodes Expanded(const TemplateNode& written, Use* use);

Nodes ExpandedChildren(const TemplateNode& written, Use* use) {
  Nodes all;
  for (const TemplateNode& child : written.children) Append(all, Expanded(child, use));
  return all;
}

// Gives the part's first object what the <use> says beyond its $names.
void HandOver(const Use& use, Nodes& placed) {
  const auto first = std::ranges::find_if_not(placed, &TemplateNode::IsComponent);
  for (const TemplateAttribute& attribute : use.given.attributes) {
    if (DefaultOf(use.part, attribute.name) || Mentions(use.part, attribute.name)) continue;
    if (first == placed.end()) {
      ReportFault(attribute.place, fmt::format("the part {} has no ${}", use.part.Value("name"), attribute.name));
      continue;
    }
    // A slot attribute can go this way too: PlacedPart of an enclosing use then finds it on this
    // object.
    first->Set(attribute);
    if (attribute.name == "key" && !use.given.Find("holder")) first->Set({"holder", "true", attribute.place});
  }
  if (first != placed.end() && !use.given.text.empty() && !Mentions(use.part, "text")) first->text = use.given.text;
}

bool IsInside(const Use* use, const TemplateNode& part) {
  // Compares addresses along the whole chain, so A in B in A is found as well. Otherwise the
  // expansion would not end.
  return use && (&use->part == &part || IsInside(use->outer, part));
}

Nodes PlacedPart(const TemplateNode& written, TemplateNode given, Use* outer) {
  const std::string name = given.Take("part");
  const TemplateNode* part = FindPart(name);
  if (!part || IsInside(outer, *part)) {
    ReportFault(given.place, part ? "the part " + name + " uses itself" : "there is no part \"" + name + "\"");
    return {};
  }

  Use use{*part, given, {}, outer};
  Nodes forFirstObject;
  // The children belong to the scope around the use, so their $names are filled from outer and not
  // from this part.
  for (TemplateNode& child : ExpandedChildren(written, outer)) {
    (child.IsComponent() ? forFirstObject : use.slots[child.Take("slot")]).push_back(std::move(child));
  }
  // Empties use.slots as it goes, through FilledSlot, so the leftovers below are known only after
  // it.
  Nodes placed = ExpandedChildren(*part, &use);
  HandOver(use, placed);

  if (auto unnamed = use.slots.extract("")) Append(forFirstObject, std::move(unnamed.mapped()));
  for (const auto& [slot, nodes] : use.slots) {
    // A list in slots got a node as soon as it was made, so there is a front.
    ReportFault(nodes.front().place, fmt::format("the part {} has no slot \"{}\"", name, slot));
  }
  const auto first = std::ranges::find_if_not(placed, &TemplateNode::IsComponent);
  // Without an object they join the result and go to whatever holds the use.
  Append(first == placed.end() ? placed : first->children, std::move(forFirstObject));
  return placed;
}

Nodes FilledSlot(const TemplateNode& written, const TemplateNode& slot, Use& use) {
  auto given = use.slots.extract(std::string(slot.Value("name")));
  // The first slot of a name takes the children, so a second one shows its own content. Given
  // children are already expanded; the slot's own still need this part's values.
  Nodes nodes = given ? std::move(given.mapped()) : ExpandedChildren(written, &use);
  // A part may pass its children on into a named slot of a part that it uses.
  if (const TemplateAttribute* onward = slot.Find("slot")) {
    for (TemplateNode& node : nodes) node.Set(*onward);
  }
  return nodes;
}

Nodes Expanded(const TemplateNode& written, Use* use) {
  std::optional<TemplateNode> node = FilledElement(written, use);
  // Comes before the children, so nothing below an element that is left out is expanded or
  // reported.
  if (!node) return {};
  // Outside a part, a slot is an ordinary element.
  if (node->kind == "slot" && use) return FilledSlot(written, *node, *use);
  if (node->kind == "use") return PlacedPart(written, std::move(*node), use);
  node->children = ExpandedChildren(written, use);
  Nodes one;
  one.push_back(std::move(*node));
  return one;
}

}  // namespace

TemplateNode WithPartsInPlace(const TemplateNode& written) {
  // The root is copied as written: its own attributes are neither filled nor tested. The null says
  // that its children stand outside any part, where $names are left alone.
  return {written.kind, written.text, written.attributes, ExpandedChildren(written, nullptr), written.place};
}

}  // namespace ember
