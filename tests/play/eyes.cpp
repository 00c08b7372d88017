/*
 * Turns the written name of a widget into the objects it may mean and reads what they show.
 * WidgetsNamed does the searching: WidgetNamed takes its first find, SeeWidget adds the demand
 * that it can be seen, and the readers of texts, numbers and button styles build on SeeWidget.
 * Where a search finds several, the seen ones come first, so taking the first is enough. Found
 * objects are not kept between calls, so a name is looked up in the scene as it stands at that
 * moment.
 */
#include "tests/play/eyes.h"

#include <algorithm>
#include <ranges>
#include <regex>

#include "engine/base/failure.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/object/key_list.h"
#include "engine/object/scene.h"
#include "engine/store/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/sight.h"
#include "engine/ui/theme.h"
#include "tests/play/script.h"

namespace ember {
namespace {

using Objects = std::vector<Ref<Object>>;

// One part of a name between slashes: MailList[2].
struct NameStep {
  std::string name;
  std::vector<int> children;
};

// "MailList[2][1]" splits at the opening brackets into "MailList", "2]" and "1]"; without the
// closing brackets that gives the name MailList and the children 2 and 1, to be followed in that
// order.
NameStep ParseStep(std::string_view text) {
  const std::vector<std::string> pieces = Split(text, '[');
  NameStep step{pieces.front(), {}};
  for (const std::string& index : pieces | std::views::drop(1)) {
    step.children.push_back(ParseInt(Replace(index, "]", "")));
  }
  return step;
}

// What stands in the world counts as seen while it is active.
std::optional<std::string> WhyNotSeen(const Object& object) {
  // Empty means seen. Objects on a canvas, and inactive ones in the world, are left for WhyUnseen
  // to judge.
  return !object.IsOnCanvas() && object.IsActiveInScene() ? std::nullopt : WhyUnseen(object);
}

bool IsSeen(Ref<Object> object) { return !WhyNotSeen(*object); }

// Unseen objects stay in the list, behind the seen ones, so that a caller can still say why they
// are not seen. The partition is stable: within both groups the order of the search holds.
Objects SeenFirst(Objects objects) {
  if (objects.size() > 1) std::ranges::stable_partition(objects, IsSeen);
  return objects;
}

// A parent comes before its children, and the search goes on below a match, so nested objects of
// the same name are found too. Without "(Clone)", an instance answers to the plain name.
void CollectNamed(Object& object, std::string_view name, Objects& found) {
  if (Replace(object.Name(), "(Clone)", "") == name) found.push_back(object);
  for (Object* child : object.PeekChildren()) CollectNamed(*child, name, found);
}

Objects ByName(Object& scope, std::string_view name) {
  Objects found;
  CollectNamed(scope, name, found);
  return SeenFirst(found);
}

// The scope's own key holds over those of the holders inside it.
Objects ByKey(Object& scope, std::string_view key) {
  Objects found;
  for (const Ref<KeyList>& holder : scope.GetAllBelow<KeyList>(Hidden::Include)) {
    const Ref<Object> object = holder->Find(key);
    // This drops what was found so far and returns the one object even if it is unseen.
    if (object && &holder->Owner() == &scope) return {object};
    if (object) found.push_back(object);
  }
  return SeenFirst(found);
}

// Keys are tried in all scopes before names in any, so a key in the last scope beats a name in the
// first. The finds of the first scope that has some are returned alone, never merged with those of
// later scopes.
Objects InFirstThatHas(const Objects& scopes, std::string_view name) {
  for (const auto search : {ByKey, ByName}) {
    for (const Ref<Object>& scope : scopes) {
      if (Objects found = search(*scope, name); !found.empty()) return found;
    }
  }
  return {};
}

// A screen is an active direct child of a canvas. Reversing the whole list puts the last child of
// the last canvas first.
Objects OpenScreensFromTop() {
  Objects screens;
  for (const Ref<Canvas>& canvas : Canvases()) {
    std::ranges::copy_if(canvas->Owner().Children(), std::back_inserter(screens), &Object::IsActive);
  }
  std::ranges::reverse(screens);
  return screens;
}

// The roots are searched only when no open screen has the name, so a closed screen cannot take the
// place of an open one.
Objects Anywhere(std::string_view name) {
  const Objects found = InFirstThatHas(OpenScreensFromTop(), name);
  return found.empty() ? InFirstThatHas(RootObjects(), name) : found;
}

// Numbers count from 1 among the seen children of the first parent only, in reading order. With
// three children, 2 gives children[1], while 0 and 4 give an empty list instead of an error.
Objects NthChild(const Objects& parents, int number) {
  const Objects children = parents.empty() ? Objects() : SeenChildren(*parents.front());
  return number >= 1 && number <= std::ssize(children) ? Objects{children[number - 1]} : Objects();
}

Objects ByText(std::string_view pattern) {
  Objects found;
  for (const Shown& shown : ShownOnCanvases()) {
    const Label* const label = As<Label>(*shown.drawable);
    if (label && MatchesPattern(label->PlainText(), pattern)) found.push_back(label->Owner());
  }
  std::ranges::reverse(found);
  return SeenFirst(found);
}

std::vector<std::string> SeenTextsBelow(const Object& object) {
  std::vector<std::string> texts;
  for (const Ref<Label>& label : object.GetAllBelow<Label>()) {
    if (label->IsRunning() && !label->IsBlank() && IsSeen(label->Owner())) texts.push_back(label->PlainText());
  }
  return texts;
}

// The object's own field or label goes before anything below it. An empty input field therefore
// gives one empty text, not an empty list.
std::vector<std::string> TextsOf(const Object& object) {
  if (const Ref<InputField> field = object.Get<InputField>()) return {field->Text()};
  if (const Ref<Label> label = object.Get<Label>()) return {label->PlainText()};
  return SeenTextsBelow(object);
}

// For the message about something that is not there.
std::string WhatIsSeen() {
  constexpr size_t kMostTexts = 12;
  std::vector<std::string> screens, texts;
  for (const Ref<Object>& screen : OpenScreensFromTop()) {
    screens.push_back(Replace(screen->Name(), "(Clone)", ""));
    if (texts.size() < kMostTexts) std::ranges::copy(SeenTextsBelow(*screen), std::back_inserter(texts));
  }
  // The limit is checked only between screens, so 10 texts and 5 more make 15, cut here to 12. The
  // minimum keeps resize from padding a shorter list with empty texts.
  texts.resize(std::min(texts.size(), kMostTexts));
  return fmt::format("open: {}; texts: {}", Join(screens, ", "), Join(texts, " | "));
}

// Each step is checked by itself, without its numbers: it must be found somewhere or be named in a
// template. Whether one step lies inside the other is not checked.
void RequireKnown(std::string_view name) {
  for (const std::string& piece : Split(name, '/')) {
    const std::string word = ParseStep(piece).name;
    if (Anywhere(word).empty() && !AnyTemplateNames(word)) Fail("no template has {}", word);
  }
}

}  // namespace

std::vector<Ref<Object>> WidgetsNamed(std::string_view name) {
  if (IsQuoted(name)) return ByText(Unquoted(name));
  // Having no value marks the first step, which may be anywhere; later steps search inside the
  // finds of the one before. Once a step finds nothing the list stays empty, since there is no
  // scope left to search.
  std::optional<Objects> found;
  for (const std::string& piece : Split(name, '/')) {
    const NameStep step = ParseStep(piece);
    found = found ? InFirstThatHas(*found, step.name) : Anywhere(step.name);
    for (const int number : step.children) found = NthChild(*found, number);
  }
  return *found;
}

Ref<Object> WidgetNamed(std::string_view name) {
  const Objects found = WidgetsNamed(name);
  if (found.empty()) Fail("there is no {} ({})", name, WhatIsSeen());
  return found.front();
}

Ref<Object> SeeWidget(std::string_view name) {
  const Ref<Object> object = WidgetNamed(name);
  if (const auto reason = WhyNotSeen(*object)) Fail("{} is {}", name, *reason);
  return object;
}

bool CanSee(std::string_view name) {
  const Objects found = WidgetsNamed(name);
  // Only names are checked. A quoted text that is not there simply counts as not seen.
  if (found.empty() && !IsQuoted(name)) RequireKnown(name);
  return !found.empty() && IsSeen(found.front());
}

std::string ReadText(std::string_view name) { return Join(TextsOf(*SeeWidget(name)), " "); }

void SeeText(std::string_view name, std::string_view pattern) {
  std::vector<std::string> texts = TextsOf(*SeeWidget(name));
  // The joined text lets a pattern span several labels: "Level" and "3" also match as "Level 3".
  // It also makes sure that back() has an entry for the message when nothing is seen below.
  texts.push_back(Join(texts, " "));
  if (std::ranges::any_of(texts, [&](const std::string& text) { return MatchesPattern(text, pattern); })) return;
  Fail("{} shows \"{}\"", name, texts.back());
}

double ReadNumber(std::string_view name) {
  static const std::regex kNumber(R"((-?\d+(?:,\d{3})*(?:\.\d+)?)(万|亿)?)");
  const std::string text = ReadText(name);
  std::smatch match;
  if (!std::regex_search(text, match, kNumber)) Fail("{} shows \"{}\", which is no number", name, text);
  // "1,284" loses its comma and gives 1284; "1.2万" is captured as 1.2 and 万, which gives 1.2 *
  // 10,000 = 12,000.
  return ParseDouble(Replace(match.str(1), ",", "")) * (match[2] == "万" ? 1e4 : match[2] == "亿" ? 1e8 : 1);
}

// Compares addresses: the image must use the very style object that the lookup gives, and one with
// equal values would not count.
bool IsRed(std::string_view button) { return SeeWidget(button)->Get<Image>()->Style() == &FrameStyleNamed("main"); }

std::vector<Ref<Object>> SeenChildren(const Object& object) {
  const Ref<ScrollView> view = object.Get<ScrollView>();
  Objects children = view && view->content ? view->content->Owner().Children() : object.Children();
  std::erase_if(children, std::not_fn(IsSeen));
  const auto middle = [](Ref<Object> child) { return SeenBox(*child).Center(); };
  // Y grows upwards, so the greatest middle is the highest child.
  std::ranges::stable_sort(children, std::greater(), [&](Ref<Object> child) { return middle(child).y; });
  // A line holds all whose middle lies beside its highest one.
  for (auto first = children.begin(); first != children.end();) {
    const float bottom = SeenBox(**first).min.y;
    // If the highest child spans y from 80 to 120, one with its middle at 90 joins its line and
    // one at 70 starts the next. The search begins behind the first child, so each line holds at
    // least one and the loop always moves on.
    const auto end = std::find_if(first + 1, children.end(), [&](Ref<Object> c) { return middle(c).y < bottom; });
    std::ranges::stable_sort(first, end, {}, [&](Ref<Object> child) { return middle(child).x; });
    first = end;
  }
  return children;
}

}  // namespace ember
