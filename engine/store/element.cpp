// Builds the objects of a template in two passes: first all objects, components and keys, then the components' values,
// which may refer to any object of the tree. Each piece is tried by itself, so a fault costs only that piece.
#include "engine/store/element.h"

#include <algorithm>
#include <map>

#include "engine/base/immortal.h"
#include "engine/base/text.h"
#include "engine/object/key_list.h"
#include "engine/object/types.h"
#include "engine/space/layers.h"
#include "engine/store/template_source.h"

namespace ember {
namespace {

struct ElementKinds : std::map<std::string, std::function<void(Element&)>, std::less<>> {};

const RegisterElement kPlainObject("object", [](Element&) {});

// Text that parses as a number is the layer itself, so "8" means layer 8; anything else is looked
// up as a layer's name.
void SetLayer(Object& object, std::string_view numberOrName) {
  const std::optional<int> number = TryParseInt(numberOrName);
  object.SetLayer(number ? *number : Layers().Number(numberOrName));
}

struct CommonAttribute {
  std::string_view name;
  void (*set)(Object&, std::string_view value);
};

// Those without a function are read where the object is made.
constexpr CommonAttribute kCommonAttributes[] = {
    {"name", nullptr},
    {"key", nullptr},
    {"holder", nullptr},
    {"tag", [](Object& object, std::string_view value) { object.SetTag(std::string(value)); }},
    {"layer", &SetLayer},
    {"active", [](Object& object, std::string_view value) { object.SetActive(Parsed<bool>(value)); }},
    {"place", [](Object& object, std::string_view value) { object.SetLocalPosition(Parsed<Vec3>(value)); }},
    {"angles", [](Object& object, std::string_view value) { object.SetLocalAngles(Parsed<Vec3>(value)); }},
    {"scale", [](Object& object, std::string_view value) { object.SetLocalScale(Parsed<Vec3>(value)); }},
};

// An explicit name wins. Otherwise the first key serves, so key="lamp;light" names the object
// "lamp"; with neither, it is called after its element.
std::string_view NameOf(const TemplateNode& node) {
  if (const TemplateAttribute* name = node.Find("name")) return name->value;
  const std::string_view keys = node.Value("key");
  return keys.empty() ? std::string_view(node.kind) : keys.substr(0, keys.find(';'));
}

KeyList& KeyListOf(Object& holder) {
  const Ref<KeyList> list = holder.Get<KeyList>();
  return list ? *list : holder.Attach<KeyList>();
}

// Takes the first component of exactly this type before it attaches a new one. A component tag
// inside an element whose function has already attached that type thus sets values on the existing
// component instead of making a second.
Component& ComponentOf(Object& object, const ComponentType& type) {
  for (Component* component : object.PeekComponents()) {
    if (&component->Type() == &type) return *component;
  }
  return object.Attach(type);
}

class Builder {
 public:
  explicit Builder(Template source) : source_(source) {}

  // The order matters: settings come before finishes, so that a WhenBuilt function sees the values
  // in place. The roots are moved out last, because resolving references in both loops still
  // searches them. The parent counts for a single object only; the objects of a scene are made
  // without one.
  std::vector<Ref<Object>> Build(Ref<Object> parent) {
    const TemplateNode& tree = TreeOf(source_);
    if (source_->kind == TemplateKind::Scene) {
      BuildScene(tree);
    } else {
      BuildObject(tree, parent, nullptr);
    }
    for (const Setting& setting : settings_) Apply(setting);
    for (const Finish& finish : finishes_) {
      Try(finish.node->place, finish.node->kind, [&] { finish.call(FinderFrom(*finish.object)); });
    }
    return std::move(roots_);
  }

 private:
  // An attribute for the first of some of an object's components that has such a field.
  struct Setting {
    const TemplateNode* node;
    const TemplateAttribute* attribute;
    Object* object;
    // A range of positions in the object's component list. A component tag stores its own position
    // and 1; an element's attribute stores 0 and the number of components present after the
    // element's function ran.
    size_t firstComponent, components;
  };
  struct Finish {
    const TemplateNode* node;
    Object* object;
    std::function<void(const ObjectFinder&)> call;
  };

  struct OpenElement final : Element {
    OpenElement(Builder& builder, const TemplateNode& node, Object& object)
        : builder(builder), node(node), object(object), inner(&object), isRead(node.attributes.size()) {}

    Object& Owner() const override { return object; }
    std::string_view Kind() const override { return node.kind; }
    std::string_view Text() const override {
      isTextRead = true;
      return node.text;
    }
    bool Has(std::string_view name) const override { return node.Find(name); }
    bool With(std::string_view name, const std::function<void(std::string_view)>& take) override {
      const TemplateAttribute* attribute = node.Find(name);
      if (!attribute) return false;
      // Marked before take runs, so a value that does not fit is reported once, here, and is not
      // passed on as a setting as well. The position is the attribute's distance from the start of
      // the node's list.
      isRead[attribute - node.attributes.data()] = true;
      return builder.Try(attribute->place, name, [&] { take(attribute->value); });
    }
    void PutChildrenInto(Object& target) override { inner = &target; }
    void WhenBuilt(std::function<void(const ObjectFinder&)> finish) override {
      // Keeps the node and the object but not this OpenElement, which is gone once BuildObject
      // returns, long before the finishes run.
      builder.finishes_.push_back({&node, &object, std::move(finish)});
    }

    Builder& builder;
    const TemplateNode& node;
    Object& object;
    Object* inner;
    std::vector<bool> isRead;
    mutable bool isTextRead = false;
  };

  void Report(SourcePlace place, std::string_view reason) const {
    ReportFault(place, fmt::format("{} (in {})", reason, source_->path));
  }

  template <class Work>
  bool Try(SourcePlace place, std::string_view what, const Work& work) const {
    // A std::exception ends just the work passed in: it is reported with its place and the caller
    // goes on. What the work did before it threw stays done.
    try {
      work();
      return true;
    } catch (const std::exception& failure) {
      Report(place, fmt::format("{}: {}", what, failure.what()));
      return false;
    }
  }

  void BuildScene(const TemplateNode& scene) {
    for (const TemplateAttribute& attribute : scene.attributes) {
      if (attribute.name != "name") Report(attribute.place, "<scene> has no attribute " + attribute.name);
    }
    for (const TemplateNode& child : scene.children) {
      if (child.IsComponent()) {
        Report(child.place, fmt::format("<{}> needs an object around it", child.kind));
      } else {
        BuildObject(child, {}, nullptr);
      }
    }
  }

  // Only top objects have no holder above them.
  void BuildObject(const TemplateNode& node, Ref<Object> parent, Object* holder) {
    const auto kind = Immortal<ElementKinds>().find(node.kind);
    // Returning here also skips everything below the node, since its children are visited further
    // down.
    if (kind == Immortal<ElementKinds>().end()) return Report(node.place, "there is no element <" + node.kind + ">");
    Object& object = *Object::Make(std::string(NameOf(node)), parent);
    if (!holder) roots_.push_back(object);

    OpenElement element(*this, node, object);
    SetCommonAttributes(element);
    // If the element's function threw, it may have stopped before reading all its attributes.
    // Passing the rest on would then report attributes as unknown that it does know, so they are
    // dropped.
    if (Try(node.place, node.kind, [&] { kind->second(element); })) PassOnUnread(element);
    for (const TemplateNode& child : node.children) {
      if (child.IsComponent()) BuildComponent(child, object);
    }

    // Done while holder is still the one above: an object's key belongs to the list over it, not
    // to its own.
    EnterKeys(node, object, holder);
    if (element.Value("holder", false)) KeyListOf(object);
    // From here down, keys go to this object if it is at the top or has a KeyList, whether that
    // came from the holder attribute, a component tag or the element's function. A top object
    // without a list gets one when the first key below it is entered.
    if (!holder || object.Get<KeyList>()) holder = &object;
    for (const TemplateNode& child : node.children) {
      if (!child.IsComponent()) BuildObject(child, element.inner, holder);
    }
  }

  void SetCommonAttributes(OpenElement& element) const {
    for (size_t i = 0; i < element.node.attributes.size(); ++i) {
      const TemplateAttribute& attribute = element.node.attributes[i];
      const auto common = std::ranges::find(kCommonAttributes, attribute.name, &CommonAttribute::name);
      if (common == std::end(kCommonAttributes)) continue;
      // Marked even if there is no function or the value fails, so PassOnUnread does not look for
      // a component field of that name.
      element.isRead[i] = true;
      if (common->set) Try(attribute.place, attribute.name, [&] { common->set(element.object, attribute.value); });
    }
  }

  void PassOnUnread(const OpenElement& element) {
    const TemplateNode& node = element.node;
    for (size_t i = 0; i < node.attributes.size(); ++i) {
      if (element.isRead[i]) continue;
      // The component count is taken now, before the node's component tags are built. Components
      // that those tags add later are therefore not searched for the element's attributes.
      settings_.push_back({&node, &node.attributes[i], &element.object, 0, element.object.PeekComponents().size()});
    }
    if (!element.isTextRead && !node.text.empty()) Report(node.place, "<" + node.kind + "> takes no text");
  }

  void BuildComponent(const TemplateNode& node, Object& object) {
    const ComponentType* type = FindComponentType(node.kind);
    if (!type) return Report(node.place, "there is no component " + node.kind);
    // Reported, but the component is still built with its attributes.
    if (!node.children.empty() || !node.text.empty()) Report(node.place, "<" + node.kind + "> takes only attributes");
    Component& component = ComponentOf(object, *type);
    const size_t index = std::ranges::find(object.PeekComponents(), &component) - object.PeekComponents().begin();
    for (const TemplateAttribute& attribute : node.attributes) {
      if (attribute.name == "enabled") {
        // Set at once, unlike the other attributes, which wait in settings_ until the tree stands
        // because they may refer to objects not made yet.
        Try(attribute.place, attribute.name, [&] { component.SetEnabled(Parsed<bool>(attribute.value)); });
      } else {
        settings_.push_back({&node, &attribute, &object, index, 1});
      }
    }
  }

  void EnterKeys(const TemplateNode& node, Object& object, Object* holder) {
    const TemplateAttribute* keys = node.Find("key");
    if (!keys) return;
    for (const std::string& written : Split(keys->value, ';')) {
      // An empty entry stands for the object's own name.
      const std::string key(written.empty() ? object.Name() : Trim(written));
      // Recorded even for a top object, which has no holder, and for a key that stands twice.
      // References inside the template search this list, not the KeyLists.
      keys_.emplace_back(key, &object);
      if (!holder) continue;
      KeyList& list = KeyListOf(*holder);
      // The first object keeps the key in the list; the later one is reported and left out.
      if (list.Find(key)) {
        Report(keys->place, fmt::format("the key \"{}\" stands twice below {}", key, holder->Name()));
      } else {
        list.Enter(key, object);
      }
    }
  }

  void Apply(const Setting& setting) const {
    const auto& [name, value, place] = *setting.attribute;
    const ObjectFinder find = FinderFrom(*setting.object);
    Try(place, name, [&] {
      for (Component* component :
           setting.object->PeekComponents().subspan(setting.firstComponent, setting.components)) {
        const auto setField = component->Type().setField;
        // The first component that accepts the name ends the search, and this return also skips
        // the report below. If setField throws, Try reports it and the remaining components are
        // not asked.
        if (setField && setField(*component, name, value, find)) return;
      }
      Report(place, fmt::format("<{}> has no attribute {}", setting.node->kind, name));
    });
  }

  // The function returned refers to this Builder and to the start object, so it must not be kept
  // beyond Build.
  ObjectFinder FinderFrom(Object& start) const {
    return [this, &start](std::string_view path) {
      Ref<Object> found;
      for (const std::string& step : Split(path, '/')) {
        // Just the first step searches the surroundings; later ones go strictly to a child or the
        // parent. "panel/../title" finds the nearest "panel", goes up to its parent and takes that
        // one's child "title". A step that finds nothing throws, so found is empty here at the
        // first step alone.
        found = found ? (step == ".." ? ParentInside(*found) : found->Child(step)) : Nearest(start, step);
        if (!found) Fail("there is no object \"{}\"", path);
      }
      return found;
    };
  }

  // References never leave the template.
  Ref<Object> ParentInside(Object& object) const {
    // A root may well have a parent, the one given to Build, but counts as having none, so neither
    // ".." nor the outward search climbs out.
    return std::ranges::count(roots_, Ref(object)) > 0 ? Ref<Object>() : object.Parent();
  }

  Ref<Object> Nearest(Object& start, std::string_view name) const {
    if (name == ".") return start;
    if (name == "..") return ParentInside(start);
    // Searches the start and all below it, then the same from each object above it. A match close
    // by thus hides one of the same name farther out. The loop after this one reaches the other
    // roots of a scene.
    for (Ref<Object> scope = start; scope; scope = ParentInside(*scope)) {
      if (const Ref<Object> found = FindWithin(*scope, name)) return found;
    }
    for (const Ref<Object>& root : roots_) {
      if (const Ref<Object> found = FindWithin(*root, name)) return found;
    }
    return {};
  }

  Ref<Object> FindWithin(Object& scope, std::string_view name) const {
    // Within one scope a key beats an object's name, and the key entered first beats later ones. A
    // plain name in an inner scope still wins over a key farther out, as Nearest tries the inner
    // scope first.
    for (const auto& [key, object] : keys_) {
      if (key == name && object->IsWithin(scope)) return object;
    }
    return scope.FindHereOrBelow(name);
  }

  Template source_;
  std::vector<Ref<Object>> roots_;
  std::vector<std::pair<std::string, Object*>> keys_;
  std::vector<Setting> settings_;
  std::vector<Finish> finishes_;
};

}  // namespace

RegisterElement::RegisterElement(std::string_view kind, std::function<void(Element&)> build) {
  // Registrations at namespace scope, such as kPlainObject, run during static initialisation,
  // where nothing can catch an exception: a kind registered twice there ends the program at its
  // start.
  if (!Immortal<ElementKinds>().emplace(kind, std::move(build)).second) Fail("two elements are named {}", kind);
}

std::vector<Ref<Object>> BuildObjects(Template source, Ref<Object> parent) { return Builder(source).Build(parent); }

}  // namespace ember
