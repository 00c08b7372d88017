#include "game/records/service/dispatcher.h"

#include <unordered_map>

#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/base/symbol.h"
#include "engine/base/text.h"

namespace ember {
namespace {

struct Handler {
  const std::type_info* takes;
  std::function<void(const Request&, Response&)> run;
};
using HandlerTable = std::unordered_map<uint16_t, Handler>;

std::string NameOf(const std::type_info& type) { return Replace(ReadableSymbol(type.name()), "ember::", ""); }

const Handler& HandlerOf(const RequestType& type, const Request& request) {
  const auto entry = Immortal<HandlerTable>().find(type.opcode);
  if (entry == Immortal<HandlerTable>().end()) {
    LogError("消息没有处理: {} {}", type.opcode, type.print(request));
    Refuse(kDataError);
  }
  if (*entry->second.takes != type.id) {
    LogError("消息类型转换错误: {} to {}", NameOf(type.id), NameOf(*entry->second.takes));
    Refuse(kDataError);
  }
  return entry->second;
}

Rec<Response> Refused(const RequestType& type, Refusal refusal) {
  const Rec<Response> reply = type.makeReply();
  reply->error = refusal.error;
  reply->message = refusal.message;
  return reply;
}

Rec<Response> Answer(const RequestType& type, const Request& request) {
  try {
    const Rec<Response> reply = type.makeReply();
    HandlerOf(type, request).run(request, *reply);
    return reply;
  } catch (const Refusal& refusal) {
    return Refused(type, refusal);
  } catch (...) {
    LogFailure(NameOf(type.id), std::current_exception());
    return Refused(type, kDataError);
  }
}

}  // namespace

void MessageDispatcherComponent::Enter(const RequestType& type, std::function<void(const Request&, Response&)> run) {
  Immortal<HandlerTable>().insert_or_assign(type.opcode, Handler{&type.id, std::move(run)});
}

Rec<Response> MessageDispatcherComponent::Handle(const RequestType& type, const Request& request) {
  const Rec<Response> reply = Answer(type, request);
  if (!reply->message.empty()) LogError("call {} {}", NameOf(type.id), reply->message);
  return reply;
}

}  // namespace ember
