// The table from opcode to handler. A handler is a plain function without state that fills the reply; it stores only
// when nothing can fail any more. Each file enters its own:
//
//   void GetMailList(const C2G_GetMailList&, G2C_GetMailList& reply) { ... }
//   const RegisterHandlers kHandlers(&GetMailList, &DelMail);
#pragma once

#include <functional>

#include "game/records/message.h"
#include "game/records/service/refusal.h"

namespace ember {

class MessageDispatcherComponent {
 public:
  // It takes the place of an earlier handler of this opcode.
  template <class T>
  static void RegisterHandler(std::function<void(const T&, typename T::Reply&)> run) {
    Enter(kRequestType<T>, [run = std::move(run)](const Request& request, Response& reply) {
      run(static_cast<const T&>(request), static_cast<typename T::Reply&>(reply));
    });
  }

  // Always gives a reply: after a refusal, a failure or without a handler an empty one with error and message.
  static Rec<Response> Handle(const RequestType& type, const Request& request);

 private:
  static void Enter(const RequestType& type, std::function<void(const Request&, Response&)> run);
};

struct RegisterHandlers {
  template <class... T>
  explicit RegisterHandlers(void (*... run)(const T&, typename T::Reply&)) {
    (MessageDispatcherComponent::RegisterHandler<T>(run), ...);
  }
};

// The handler of a request that changes nothing and gets an empty reply.
template <class T>
void Accept(const T&, typename T::Reply&) {}

}  // namespace ember
