// The library of templates. All files are read at the first question; parts are put in place at a template's first use.
#include "engine/store/template.h"

#include <algorithm>
#include <deque>
#include <map>

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/store/parts.h"
#include "engine/store/template_source.h"

namespace ember {
namespace {

// The transparent comparison lets find and contains take a string_view without building a string
// first.
template <class Value>
using ByName = std::map<std::string, Value, std::less<>>;

// What happens when a name is taken: among files the first one read stays and the second is
// reported, while an added text takes the name over.
enum class SameName { IsFault, Replaces };

// A type of its own, so that Immortal keeps this list apart from any other vector of functions.
struct Fallbacks : std::vector<std::function<std::string(std::string_view)>> {};

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole path comes back.
// "Prefabs/Light/Lantern" gives "Lantern".
std::string_view LastPart(std::string_view path) { return path.substr(path.rfind('/') + 1); }

std::optional<TemplateKind> KindOfElement(std::string_view element) {
  if (element == "screen") return TemplateKind::Screen;
  if (element == "prefab") return TemplateKind::Prefab;
  if (element == "scene") return TemplateKind::Scene;
  return std::nullopt;
}

// A group is no template itself. It only hands its folder and its children on to EnterAll.
bool IsGroup(std::string_view element) {
  return element == "screens" || element == "prefabs" || element == "scenes" || element == "parts";
}

// all_ owns every template ever kept, and byPath_ and answers_ only point into it. byPath_ holds
// what was written in files and added texts. answers_ remembers what Find returned, including null
// and templates made by a fallback.
class Library {
 public:
  Library() {
    for (const char* folder : {"parts", "screens", "prefabs", "scenes"}) {
      for (const auto& file : FilesBelow(ContentFolder() / folder, ".xml")) ReadFrom(file);
    }
  }

  // A new template may change any remembered answer, and a new part may stand in any finished
  // tree, so both are dropped and made again on demand. References from TreeOf end here, but
  // Template pointers stay good. One to a replaced template still shows its old content.
  void Add(std::vector<TemplateNode> nodes) {
    EnterAll(std::move(nodes), "", SameName::Replaces);
    answers_.clear();
    for (const TemplateData& source : all_) source.tree.reset();
  }

  // A null result is stored too, so a missing name costs one search and asks the fallbacks once
  // until Add clears the answers.
  Template Find(std::string_view name) {
    if (const auto known = answers_.find(name); known != answers_.end()) return known->second;
    const Template found = Search(name);
    answers_.emplace(name, found);
    return found;
  }

  const ByName<Template>& ByPath() const { return byPath_; }
  const ByName<TemplateNode>& Parts() const { return parts_; }

 private:
  void ReadFrom(const std::filesystem::path& file) {
    // Taken relative to the parent of the content folder, so the name in a log line starts with
    // the content folder itself.
    std::string name = file.lexically_relative(ContentFolder().parent_path());
    std::optional<std::string> text = ReadFile(file);
    if (!text) return LogError("{}: the file cannot be read", name);
    EnterAll(ReadNodes(std::move(*text), std::move(name)), "", SameName::IsFault);
  }

  // Walks nested groups and joins their folders: "Prefabs" around "Light" gives the prefix
  // "Prefabs/Light/". A group without a folder keeps the prefix it was given.
  void EnterAll(std::vector<TemplateNode> nodes, const std::string& folder, SameName sameName) {
    for (TemplateNode& node : nodes) {
      if (!IsGroup(node.kind)) {
        Enter(std::move(node), folder, sameName);
        continue;
      }
      const std::string inner = node.Take("folder");
      EnterAll(std::move(node.children), inner.empty() ? folder : folder + inner + "/", sameName);
    }
  }

  // Files one template or part, or reports it and drops it. Parts ignore the folder, so their
  // names must be unique across all folders, whereas templates are told apart by their whole path.
  void Enter(TemplateNode node, const std::string& folder, SameName sameName) {
    const bool isPart = node.kind == "part";
    if (!isPart && !KindOfElement(node.kind)) {
      return ReportFault(node.place, fmt::format("<{}> is no screen, prefab, scene or part", node.kind));
    }
    if (node.Value("name").empty()) return ReportFault(node.place, fmt::format("this {} has no name", node.kind));
    const std::string name = (isPart ? "" : folder) + std::string(node.Value("name"));
    if (sameName == SameName::IsFault && (isPart ? parts_.contains(name) : byPath_.contains(name))) {
      const SourcePlace first = isPart ? parts_.at(name).place : byPath_.at(name)->written.place;
      return ReportFault(node.place, fmt::format("{} stands at {}:{} already", name, first.file, first.line));
    }
    if (isPart) {
      parts_.insert_or_assign(name, std::move(node));
    } else {
      // Only the pointer is exchanged. The TemplateData it pointed to before stays in all_,
      // because others may still hold it.
      byPath_[name] = Keep(name, std::move(node));
    }
  }

  // Turns the template's own element into that of its top object.
  Template Keep(std::string path, TemplateNode node) {
    // Both callers have checked the element with KindOfElement, so there is a value here.
    const TemplateKind kind = *KindOfElement(node.kind);
    node.Set({"name", std::string(LastPart(path)), node.place});
    // Set replaces an attribute of that name, so a screen is a holder even if its text says
    // otherwise.
    if (kind == TemplateKind::Screen) node.Set({"holder", "true", node.place});
    // Take removes "as" while reading it, so it is not left behind as an attribute of the top
    // object.
    if (kind == TemplateKind::Prefab) node.kind = node.Value("as").empty() ? "object" : node.Take("as");
    // A deque does not move its elements when it grows at the end, which keeps every Template
    // handed out so far valid.
    return &all_.emplace_back(TemplateData{std::move(path), kind, std::move(node)});
  }

  // Tries the whole path, then the last part, then the fallbacks in the order they were
  // registered. If several paths end in the same name, the first in sorted order wins: "A/Lamp"
  // comes before "B/Lamp".
  Template Search(std::string_view name) {
    if (const auto exact = byPath_.find(name); exact != byPath_.end()) return exact->second;
    for (const auto& [path, source] : byPath_) {
      if (LastPart(path) == name) return source;
    }
    for (const auto& answer : Immortal<Fallbacks>()) {
      std::string text;
      Guarded(name, [&] { text = answer(name); });
      // The first text that is not empty settles the search, even if no template can be made of
      // it.
      if (!text.empty()) return FromAnswer(name, std::move(text));
    }
    return nullptr;
  }

  // The result takes the name that was asked for and is not entered in byPath_, so AllTemplates
  // does not list it. A text that does not parse was already reported by ReadNodes, hence the
  // silent null.
  Template FromAnswer(std::string_view name, std::string text) {
    std::vector<TemplateNode> nodes = ReadNodes(std::move(text), fmt::format("fallback for {}", name));
    if (nodes.empty()) return nullptr;
    if (nodes.size() == 1 && KindOfElement(nodes[0].kind)) return Keep(std::string(name), std::move(nodes[0]));
    ReportFault(nodes.back().place, "this is not one template");
    return nullptr;
  }

  // Must stay a container with stable addresses, since Template is a plain pointer to an element.
  std::deque<TemplateData> all_;
  ByName<Template> byPath_;
  ByName<TemplateNode> parts_;
  ByName<Template> answers_;
};

// Looks through a node and everything below it, but skips components with all they contain. A key
// of "a;b" matches both "a" and "b".
bool Names(const TemplateNode& node, std::string_view name) {
  if (node.IsComponent()) return false;
  return node.Value("name") == name || std::ranges::count(Split(node.Value("key"), ';'), name) > 0 ||
         std::ranges::any_of(node.children, [&](const TemplateNode& child) { return Names(child, name); });
}

}  // namespace

// An empty name is answered without touching the library, so it does not cause the files to be
// read.
Template FindTemplate(std::string_view name) { return name.empty() ? nullptr : Immortal<Library>().Find(name); }

// The value is already null when an unknown name makes this fail.
void ParseValue(std::string_view text, Template& value) {
  value = FindTemplate(text);
  if (!value && !text.empty()) Fail("there is no template \"{}\"", text);
}

const std::string& PathOf(Template source) {
  if (!source) FailOnNone();
  return source->path;
}

TemplateKind KindOf(Template source) {
  if (!source) FailOnNone();
  return source->kind;
}

const TemplateNode* FindPart(std::string_view name) {
  const auto& parts = Immortal<Library>().Parts();
  const auto found = parts.find(name);
  return found == parts.end() ? nullptr : &found->second;
}

// Parts are looked up at first use and not while reading, so a template may use a part that is
// entered after it. The reference holds until the next AddTemplates.
const TemplateNode& TreeOf(Template source) {
  if (!source->tree) source->tree = WithPartsInPlace(source->written);
  return *source->tree;
}

// A scene has no single root to return, so it gives none. For the rest the objects are built
// first, and FinishInstance then completes the one root.
Ref<Object> Instantiate(Template source, const Placement& placement) {
  if (!source || source->kind == TemplateKind::Scene) return {};
  const auto roots = BuildObjects(source, placement.parent);
  return roots.empty() ? Ref<Object>() : FinishInstance(roots.front(), placement);
}

Ref<Object> Instantiate(std::string_view name, const Placement& placement) {
  const Template source = FindTemplate(name);
  if (!source) LogOnce(fmt::format("there is no template \"{}\"", name));
  return Instantiate(source, placement);
}

// Usable from a static object in any file, as the list is reached through Immortal. A name that
// has already missed is not put to a new fallback until AddTemplates clears the answers.
TemplateFallback::TemplateFallback(std::function<std::string(std::string_view)> answer) {
  Immortal<Fallbacks>().push_back(std::move(answer));
}

void AddTemplates(std::string text, std::string fileName) {
  // The library reads its files when it is first reached, so an added text replaces templates from
  // files even if nothing was looked up before.
  Immortal<Library>().Add(ReadNodes(std::move(text), std::move(fileName)));
}

std::vector<Template> AllTemplates() {
  std::vector<Template> all;
  for (const auto& [path, source] : Immortal<Library>().ByPath()) all.push_back(source);
  return all;
}

void CheckTemplate(Template source) {
  if (!source) FailOnNone();
  for (const Ref<Object>& root : BuildObjects(source)) Destroy(root);
}

// Searches the trees with their parts in place, so names inside shared parts count. The first call
// may have to build the tree of many templates.
bool AnyTemplateNames(std::string_view nameOrKey) {
  return std::ranges::any_of(AllTemplates(), [&](Template source) { return Names(TreeOf(source), nameOrKey); });
}

}  // namespace ember
