/*
 * Helpers that hold no state between calls: they switch objects and controls, pick children,
 * replace event handlers, and form numbers, times and text. ShowChildrenWhere carries the
 * SetChildActive functions, ReplaceHandlers the SetListener overloads, and SetInteractable those
 * SetOpenOneAndCloseOneObj overloads that take controls. These pass over null references, so a
 * screen may hand in a widget that its template lacks.
 */
#include "game/framework/ui_tools.h"

#include <algorithm>

#include "engine/base/date.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"

namespace ember::UIToolsHelper {
namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

void SetInteractable(Ref<Control> control, bool interactable) {
  if (control) control->interactable = interactable;
}

void ShowChildrenWhere(Ref<Object> parent, const std::function<bool(int index, const Object& child)>& shows) {
  if (!parent) return;
  int index = 0;
  for (const Ref<Object>& child : parent->Children()) {
    if (child) child->SetActive(shows(index, *child));
    // Counts null entries too, so the index stays the child's place in the list.
    ++index;
  }
}

template <class... Args>
void ReplaceHandlers(Handlers<Args...>& handlers, std::function<void(Args...)> handler) {
  // Drops what others have added as well, so the new handler is the sole one. An empty handler
  // leaves the widget with none.
  handlers.Clear();
  if (handler) handlers.Add(std::move(handler));
}

}  // namespace

void SetGoActive(Ref<Object> object, bool active) {
  if (object) object->SetActive(active);
}

void SetGoActive(Ref<Component> widget, bool active) {
  if (widget) widget->Owner().SetActive(active);
}

// Needs a button whose own object also carries an Image.
void ShowPromise(Ref<Button> button, bool kept) { button->Owner().Get<Image>()->SetStyle(kept ? "main" : "plain"); }

void SetOpenOneAndCloseOneObj(Ref<Object> one, bool flag, const std::vector<Ref<Object>>& others) {
  SetGoActive(one, flag);
  for (const Ref<Object>& other : others) SetGoActive(other, !flag);
}

void SetOpenOneAndCloseOneObj(Ref<Image> one, bool flag, const std::vector<Ref<Image>>& others) {
  SetGoActive(one, flag);
  for (const Ref<Image>& other : others) SetGoActive(other, !flag);
}

void SetOpenOneAndCloseOneObj(Ref<Control> one, bool flag, const std::vector<Ref<Control>>& others) {
  SetInteractable(one, flag);
  for (const Ref<Control>& other : others) SetInteractable(other, !flag);
}

// Pairs others, in order, with the keys of amounts except type. With type 2 and keys 1, 2 and 3,
// others[0] belongs to key 1 and others[1] to key 3. First the others get the opposite of flag,
// then those with an amount above 0 get flag itself: with flag true and amounts of 5 for key 1 and
// 0 for key 3, others[0] is enabled and others[1] stays disabled.
void SetOpenOneAndCloseOneObj(Ref<Control> one, bool flag, int type, const OrderedMap<int, int>& amounts,
                              const std::vector<Ref<Control>>& others) {
  SetOpenOneAndCloseOneObj(one, flag, others);
  auto other = others.begin();
  for (const auto& [key, amount] : amounts) {
    // The key equal to type does not advance other, which keeps the pairing; keys beyond the last
    // control are passed over.
    if (key == type || other == others.end()) continue;
    if (amount > 0) SetInteractable(*other, flag);
    ++other;
  }
}

void SetChildActiveByNum(Ref<Object> parent, int count, bool flag) {
  // With five children and a count of 2, true shows children 0 and 1 and hides the rest; false
  // shows 2, 3 and 4 instead.
  ShowChildrenWhere(parent, [=](int i, const Object&) { return (i < count) == flag; });
}

void SetChildActiveByIndex(Ref<Object> parent, int index, bool flag) {
  // True shows that child alone, false all but that one. An index that no child has, such as -1,
  // hides them all with true.
  ShowChildrenWhere(parent, [=](int i, const Object&) { return (i == index) == flag; });
}

void SetChildActiveByIndex(Ref<Object> parent, std::string_view name) {
  ShowChildrenWhere(parent, [=](int, const Object& child) { return child.Name() == name; });
}

void OnDestroyAllChild(Ref<Object> parent) {
  if (parent) DestroyChildren(*parent);
}

bool IsTransformationName(const Object& parent, std::string_view name) {
  return OnDesryTransformationIndex(parent, name) >= 0;
}

int OnDesryTransformationIndex(const Object& parent, std::string_view name) {
  for (const Object* child : parent.PeekChildren()) {
    // Matches a part of the name, and the first fit wins: "Hero" finds "Hero_2" but passes over
    // "HeroCamp".
    if (Contains(child->Name(), name) && !Contains(child->Name(), "Camp")) return child->SiblingIndex();
  }
  return -1;
}

void OnDesryTransformationName(const Object& parent, std::string_view name) {
  // Removes the first match alone; the test keeps -1 from reaching Child.
  if (const int index = OnDesryTransformationIndex(parent, name); index >= 0) Destroy(parent.Child(index));
}

void SetListener(Ref<Button> button, std::function<void()> handler) {
  if (button) ReplaceHandlers(button->clicked, std::move(handler));
}

void SetListener(Ref<Slider> slider, std::function<void(float)> handler) {
  if (slider) ReplaceHandlers(slider->changed, std::move(handler));
}

void SetListener(Ref<Scrollbar> scrollbar, std::function<void(float)> handler) {
  if (scrollbar) ReplaceHandlers(scrollbar->changed, std::move(handler));
}

void SetListener(Ref<Toggle> toggle, std::function<void(bool)> handler) {
  if (toggle) ReplaceHandlers(toggle->changed, std::move(handler));
}

void SetListener(Ref<InputField> field, std::function<void(const std::string&)> handler) {
  if (field) ReplaceHandlers(field->changed, std::move(handler));
}

void Tell(std::string_view languageKey) { ShowTips(Tables().GetLanguageByKey(languageKey)); }

std::string GetLargeNumberOf(int number) {
  // Negative numbers, however large, also take this branch. From ten million on, the number is
  // counted in units of 10,000.
  if (number < 10'000'000) return std::to_string(number);
  return fmt::format("{}w", Truncate(static_cast<float>(number) / 10'000.f));
}

bool IsInteger(std::string_view text) { return TryParseInt(text).has_value(); }

std::string GetFurtureTimeOnlyHourAndMin(int64_t seconds) {
  // Whole divisions drop the left-over seconds: 3599 gives 59 minutes, 7500 gives 2 hours and 5
  // minutes.
  if (seconds < kHour) return fmt::format("{}分", seconds / kMinute);
  return fmt::format("{}时{}分", seconds / kHour, seconds % kHour / kMinute);
}

std::string GetTimeNoSecond(int64_t seconds) {
  // Less than an hour shows as 0 hours; 90000 seconds give 1 day and 1 hour.
  if (seconds < kDay) return fmt::format("{}时", seconds / kHour);
  return fmt::format("{}天{}时", seconds / kDay, seconds % kDay / kHour);
}

std::string GetFurtureTime(int64_t seconds) { return LongTimeText(UtcDate(seconds)); }

int GetStrLength(std::string_view text) {
  int width = 0;
  // Counts decoded characters, not bytes: ASCII is 1 wide except "?", which is 2 like everything
  // beyond ASCII. "a?中" gives 1 + 2 + 2 = 5.
  for (const char32_t character : Decode(text)) width += character < 128 && character != U'?' ? 1 : 2;
  return width;
}

std::string SubString(std::string_view text, int width) {
  std::u32string kept;
  for (const char32_t character : Decode(text)) {
    // The narrow range reaches to 255 here and includes "?", so widths can differ from those of
    // GetStrLength: "é" takes 1 here and 2 there.
    width -= character <= 255 ? 1 : 2;
    // Stops at the first character that does not fit, even if a later one would: "a中b" with width
    // 2 gives "a".
    if (width < 0) break;
    kept += character;
  }
  return Encode(kept);
}

int GetMaxValueList(const std::vector<int>& values) {
  const auto largest = std::ranges::max_element(values);
  // Gives a place, not a value, and the first among equals: {3, 7, 7} gives 1. An empty list and
  // one without a positive value give 0, the same as when the first entry is the largest.
  return largest != values.end() && *largest > 0 ? static_cast<int>(largest - values.begin()) : 0;
}

int GetMinValueList(const std::vector<int>& values) {
  // The place of the first smallest value: {4, 2, 2} gives 1. For an empty list both iterators are
  // equal, which gives 0.
  return static_cast<int>(std::ranges::min_element(values) - values.begin());
}

}  // namespace ember::UIToolsHelper
