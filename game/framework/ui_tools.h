// What the screens of every kind share: switching widgets, binding handlers, number and time texts (ui_tools.cpp),
// reward widgets (widgets/reward_widget.cpp) and the resource bar (widgets/resource_bar.cpp). Nothing here keeps state.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

namespace ember::UIToolsHelper {

// Switching. A widget that is none is left out.

void SetGoActive(Ref<Object> object, bool active);
void SetGoActive(Ref<Component> widget, bool active);

// The red of a main button promises success, so it is plain while its press would be refused.
void ShowPromise(Ref<Button> button, bool kept);

// The one gets the flag, the others its opposite: objects and images are shown, controls made interactable.
void SetOpenOneAndCloseOneObj(Ref<Object> one, bool flag, const std::vector<Ref<Object>>& others);
void SetOpenOneAndCloseOneObj(Ref<Image> one, bool flag, const std::vector<Ref<Image>>& others);
void SetOpenOneAndCloseOneObj(Ref<Control> one, bool flag, const std::vector<Ref<Control>>& others);
// Afterwards the i-th entry whose key is not `type` gives the i-th of the others the flag, if its amount is above 0.
void SetOpenOneAndCloseOneObj(Ref<Control> one, bool flag, int type, const OrderedMap<int, int>& amounts,
                              const std::vector<Ref<Control>>& others);

// The children that are meant get the flag, all others its opposite: the first `count`, one by index, those of a name.
void SetChildActiveByNum(Ref<Object> parent, int count, bool flag = true);
void SetChildActiveByIndex(Ref<Object> parent, int index, bool flag = true);
void SetChildActiveByIndex(Ref<Object> parent, std::string_view name);
void OnDestroyAllChild(Ref<Object> parent);

// About the first child whose name contains `name` and does not contain "Camp". Its index is -1 when there is none.
bool IsTransformationName(const Object& parent, std::string_view name);
int OnDesryTransformationIndex(const Object& parent, std::string_view name);
void OnDesryTransformationName(const Object& parent, std::string_view name);

// Each replaces all handlers of the widget. Called from one of them, the running call still finishes.

void SetListener(Ref<Button> button, std::function<void()> handler);
void SetListener(Ref<Slider> slider, std::function<void(float)> handler);
void SetListener(Ref<Scrollbar> scrollbar, std::function<void(float)> handler);
void SetListener(Ref<Toggle> toggle, std::function<void(bool)> handler);
void SetListener(Ref<InputField> field, std::function<void(const std::string&)> handler);

// Texts and numbers

// The toast (ShowTips), with a text of the table Language.
void Tell(std::string_view languageKey);

// From ten millions on in ten thousands: "1234w".
std::string GetLargeNumberOf(int number);
bool IsInteger(std::string_view text);
// "1时1分" or "59分"; "1天1时" or "23时"; "HH:mm:ss" of that moment in UTC.
std::string GetFurtureTimeOnlyHourAndMin(int64_t seconds);
std::string GetTimeNoSecond(int64_t seconds);
std::string GetFurtureTime(int64_t seconds);
// The width on a screen: 1 for an ASCII character, 2 for any other and for "?".
int GetStrLength(std::string_view text);
inline int Length(std::string_view text) { return GetStrLength(text); }
// The longest beginning of at most this width, where a character up to code 255 counts 1 and any other 2.
std::string SubString(std::string_view text, int width);
// The index of the first largest value above 0, else 0; and of the first smallest value.
int GetMaxValueList(const std::vector<int>& values);
int GetMinValueList(const std::vector<int>& values);

// Reward widgets: the part RewardItem of content/parts/game.xml

// Shows one entry of a reward list, "type:id:count". One that cannot be shown hides the widget and is logged.
void ShowPrsRes(Ref<Object> widget, std::string_view entry);
// Empties the list, and gives it a copy of `item` for each entry of the reward list.
void ShowRewardList(Ref<Object> list, Ref<Object> item, std::string_view rewards);
void ShowStarAndlv(Ref<Object> widget, int stars, int level);
// The image of its quality frame.
Ref<Image> GetRewardAwardLvImg(Ref<Object> widget);
int GetRewardQuality(int type, int id);
void ApplyRewardQualityBg(int type, int id, Ref<Image> frame);

}  // namespace ember::UIToolsHelper
