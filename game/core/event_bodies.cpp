/*
 * Wraps the dialog's content in a record, the body type that its event demands.
 */
#include "game/core/event_bodies.h"

#include "engine/base/rec.h"
#include "game/core/events.h"

namespace ember {

void ShowNotice(NoticeAction notice) { SendEvent(UINotifEnum::OPEN_COMMON_PANEL, New(std::move(notice))); }

}  // namespace ember
