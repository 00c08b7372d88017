// Screens, prefabs and scenes: trees of objects written as XML below content/screens/, prefabs/ and scenes/.
//
//   <screen name="Notes"> ... </screen>                  its root is a widget and a holder
//   <scene name="Yard"> ... </scene>                     each child is an object at the top level (scenes.h)
//   <prefabs folder="Prefabs/Light">                     several in one file; the folder goes before each name
//     <prefab name="Lantern" tag="Light">                as="row" makes the root that element instead of `object`
//       <Flicker speed="2" flame="Flame"/>               capitalised: a component with its fields, or enabled="false"
//       <object name="Flame" place="0 1 0"/>             lower case: an object (element.h)
//       <use part="Glow" color="ffcc66"/>                a shared part from content/parts/ (parts.h)
//     </prefab>
//   </prefabs>
//
// Every object takes name, tag, layer (a number, or a name of content/layers.xml), active, place, angles, scale, and
//   key="a"        enters it in the key list of the nearest holder above; "a;b" twice. Its name defaults to its key
//   holder="true"  gives it a key list, unless one of its components is one. The top object holds what no other does
// A field that is a reference names the nearest object with that name or key: the component's own object and what is
// below it first, then its parent's, and so on up. "." and ".." are the object and its parent, "a/b" is a path.
// A component named twice on one object is one component.
//
// What is wrong is logged once, as one line with file, line and reason, and the rest is built without that piece.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/copy.h"

namespace ember {

struct TemplateData;
// Null is none. Templates never end, so this is a plain value, and the cheapest way to make many instances.
using Template = const TemplateData*;

enum class TemplateKind { Screen, Prefab, Scene };

// By its whole path, or by the last part of it. None when missing; a miss is remembered like a hit.
Template FindTemplate(std::string_view name);
// For fields of components: throws for an unknown template; the empty text is none.
void ParseValue(std::string_view text, Template& value);
const std::string& PathOf(Template source);
TemplateKind KindOf(Template source);

// Named like the last part of the template's path, plus "(Clone)". None for none or a scene, and when the instance
// destroyed itself on creation.
Ref<Object> Instantiate(Template source, const Placement& placement = {});
// A missing name is logged once.
Ref<Object> Instantiate(std::string_view name, const Placement& placement = {});

// Is asked, once, for a name that no template bears. It answers with the text of one <prefab> or <screen>, which needs
// no name, or with the empty text:
//
//   const TemplateFallback kLamps([](std::string_view name) -> std::string { ... });
struct TemplateFallback {
  explicit TemplateFallback(std::function<std::string(std::string_view name)> answer);
};

// For tests: templates and <parts> from a text, any number of them. They replace those of the same name.
void AddTemplates(std::string text, std::string fileName = "text");
// Those of all files and added texts, sorted by path.
std::vector<Template> AllTemplates();
// Builds it without any callback and throws it away, so that whatever is wrong with it gets logged.
void CheckTemplate(Template source);
// Whether any template has an object of this name or key.
bool AnyTemplateNames(std::string_view nameOrKey);

}  // namespace ember
