/*
 * Collects the handlers that static objects declare, sorts them into a table by opcode and runs
 * requests through it. The declared list is kept apart from the table, so Load can build the table
 * anew, which undoes later additions and removals. Handle turns what a handler throws into a reply
 * with an error.
 */
#include "game/records/service/dispatcher.h"

#include <unordered_map>

#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/base/symbol.h"
#include "engine/base/text.h"
#include "game/records/service/opcode_table.h"

namespace ember {
namespace {

struct DeclaredHandlers : std::vector<MessageHandler> {};

// Built from what is declared at that moment: a handler declared later is missing until the next
// Load.
struct Loaded {
  Loaded() {
    for (const MessageHandler& handler : Immortal<DeclaredHandlers>()) Append(handler);
  }
  void Append(MessageHandler handler) {
    // Comes first, so that a doubled opcode throws before the handler joins another type's list.
    opcodes.Add(*handler.type);
    handlers[handler.type->opcode].push_back(std::move(handler));
  }

  OpcodeTypeComponent opcodes;
  std::unordered_map<uint16_t, std::vector<MessageHandler>> handlers;
};

std::string NameOf(const std::type_info& type) { return Replace(ReadableSymbol(type.name()), "ember::", ""); }

const std::vector<MessageHandler>& HandlersOf(const RequestType& type, const Request& request) {
  const std::vector<MessageHandler>& handlers = Immortal<Loaded>().handlers[type.opcode];
  if (handlers.empty()) {
    LogError("消息没有处理: {} {}", type.opcode, type.print(request));
    Refuse(kDataError);
  }
  // Handlers cast the request without a check, so its type must be the one they were entered for.
  if (handlers.front().type->id != type.id) {
    LogError("消息类型转换错误: {} to {}", NameOf(type.id), NameOf(handlers.front().type->id));
    Refuse(kDataError);
  }
  return handlers;
}

Rec<Response> Refused(const RequestType& type, Refusal refusal) {
  // A fresh reply drops whatever a handler had filled in before it threw.
  const Rec<Response> reply = type.makeReply();
  reply->error = refusal.error;
  reply->message = refusal.message;
  if (refusal.message.empty()) return reply;
  const std::string text = fmt::format("call {} {}", NameOf(type.id), refusal.message);
  refusal.isFault ? LogError("{}", text) : LogMessage("{}", text);
  return reply;
}

}  // namespace

void RegisterHandlers::Declare(MessageHandler handler) { Immortal<DeclaredHandlers>().push_back(std::move(handler)); }

// The new table is complete before it replaces the old one, so a throw leaves the old one in use.
void MessageDispatcherComponent::Load() { Immortal<Loaded>() = Loaded(); }
const OpcodeTypeComponent& MessageDispatcherComponent::Opcodes() { return Immortal<Loaded>().opcodes; }
void MessageDispatcherComponent::Append(MessageHandler handler) { Immortal<Loaded>().Append(std::move(handler)); }
void MessageDispatcherComponent::RemoveHandlers(uint16_t opcode) { Immortal<Loaded>().handlers.erase(opcode); }

Rec<Response> MessageDispatcherComponent::Handle(const RequestType& type, const Request& request) {
  try {
    const Rec<Response> reply = type.makeReply();
    for (const MessageHandler& handler : HandlersOf(type, request)) handler.run(request, *reply);
    return reply;
  } catch (const Refusal& refusal) {
    return Refused(type, refusal);
  } catch (...) {
    LogFailure(NameOf(type.id), std::current_exception());
    return Refused(type, kDataError);
  }
}

}  // namespace ember
