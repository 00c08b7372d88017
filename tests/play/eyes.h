// What a player sees, by the names of scenarios (docs/scenarios.md): `getBtn`, `MailPanel/getBtn`,
// `MailList[2]/mailbtn`, or a text in its quotes. What does not hold is thrown, with what was seen instead.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/object.h"

namespace ember {

// All that the name may mean, the likeliest first.
std::vector<Ref<Object>> WidgetsNamed(std::string_view name);
// The likeliest, seen or not. Throws when there is none.
Ref<Object> WidgetNamed(std::string_view name);
// Throws when it cannot be seen.
Ref<Object> SeeWidget(std::string_view name);
// Throws for a name that no template has, so that a slip of the pen does not pass as gone.
bool CanSee(std::string_view name);

// Without colour tags: that of a label or an input field, else the texts seen below it, joined by blanks.
std::string ReadText(std::string_view name);
// Throws unless that text, or one of the texts seen below it, matches the pattern.
void SeeText(std::string_view name, std::string_view pattern);
// The first number in its text: 1,284 or -2.5 or 1.2万.
double ReadNumber(std::string_view name);
// As a main button is while its press would be granted.
bool IsRed(std::string_view button);

// In reading order. Those of a scroll view are the children of its content.
std::vector<Ref<Object>> SeenChildren(const Object& object);

}  // namespace ember
