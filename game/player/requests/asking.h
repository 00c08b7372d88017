// What all request helpers share: the wait mask, the test for a refusal, and the base record's way into the model.
#pragma once

#include "game/data/base_fields.h"
#include "game/records/session.h"

namespace ember {

// The last two hide a mask that the caller may have shown.
enum class WaitMask { None, Around, HideAfterReply, HideAfterRefusal };

void ShowWaitMask(bool shown);
// A reply is a refusal when it has both an error and a message; the message is then shown.
bool Accepts(const Response& reply, WaitMask mask);

// The reply, or none after a refusal.
template <class T>
Task<Rec<typename T::Reply>> Ask(T request, WaitMask mask = WaitMask::None) {
  if (mask == WaitMask::Around) ShowWaitMask(true);
  const auto reply = co_await Session().Call(New(std::move(request)));
  co_return Accepts(*reply, mask) ? reply : nullptr;
}

// Logs what the operation throws.
Task<bool> FalseOnFailure(Task<bool> operation);

void TakePartOfBase(const PlayerBaseDataServer& sent, BaseFields fields);
// The model gets a new base record.
void TakeWholeBase(const PlayerBaseDataServer& sent);

}  // namespace ember
