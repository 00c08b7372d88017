// How the traveller gets about: he presses as a hand does, waits for what is on its way, and puts aside whatever pops
// up. What he waits for in vain is thrown.
#pragma once

#include <functional>
#include <string_view>

#include "engine/object/object.h"

namespace ember::traveller {

void WaitFor(std::string_view what, const std::function<bool()>& condition);
bool CanPress(std::string_view name);
bool IsInLevel();

// Both wait until it can be pressed, and scroll it into sight. What the press brings up is left standing.
void Press(std::string_view name);
void Press(Object& widget);
// Of a list's active children, from 0, be it in sight or not.
Ref<Object> Listed(std::string_view list, size_t index);

// Closes rewards, ceremonies and level-ups and follows the tutorial's finger, until nothing more comes.
void Settle();
void PressAndSettle(std::string_view name);
// Throws for what `tidy` faults, once a day for each occasion.
void LookAround(std::string_view occasion);

// From the login screen; a new player gives his name. It ends in the hall, or in a level where the tutorial leads
// there. `asRecordsCome` is called when the login is answered, before anything else happens.
void EnterTheGame(const std::function<void()>& asRecordsCome = [] {});
// From the hall, through one of its buttons and back.
void Visit(std::string_view button, const std::function<void()>& errand);
// By the corner that leads back. It ends in a level where the tutorial leads there.
void GoHome();

}  // namespace ember::traveller
