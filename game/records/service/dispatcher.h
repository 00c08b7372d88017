// The table from opcode to handlers. A handler is a plain function without state that fills the reply; it stores only
// when nothing can fail any more. Each file enters its own:
//
//   void GetMailList(const C2G_GetMailList&, G2C_GetMailList& reply) { ... }
//   const RegisterHandlers kHandlers(&GetMailList, &DelMail);
#pragma once

#include <functional>

#include "game/records/message_base.h"
#include "game/records/service/refusal.h"

namespace ember {

class OpcodeTypeComponent;

struct MessageHandler {
  template <class T>
  static MessageHandler Of(std::function<void(const T&, typename T::Reply&)> run) {
    return {&kRequestType<T>, [run = std::move(run)](const Request& request, Response& reply) {
              run(static_cast<const T&>(request), static_cast<typename T::Reply&>(reply));
            }};
  }

  const RequestType* type;
  std::function<void(const Request&, Response&)> run;
};

class MessageDispatcherComponent {
 public:
  // Makes the opcode table and the handlers' anew from what the files have entered. Throws for a doubled opcode. The
  // first use does it too.
  static void Load();
  static const OpcodeTypeComponent& Opcodes();

  // After those that the request has.
  template <class T>
  static void RegisterHandler(std::function<void(const T&, typename T::Reply&)> run) {
    Append(MessageHandler::Of<T>(std::move(run)));
  }
  // In place of them.
  template <class T>
  static void ReplaceHandlers(std::function<void(const T&, typename T::Reply&)> run) {
    RemoveHandlers(T::Opcode);
    RegisterHandler<T>(std::move(run));
  }
  static void RemoveHandlers(uint16_t opcode);

  // Always gives a reply: after a refusal, a failure or without a handler an empty one with error and message.
  static Rec<Response> Handle(const RequestType& type, const Request& request);
  template <class T>
  static void Handle(const T& message) {
    Handle(kRequestType<T>, message);
  }

 private:
  static void Append(MessageHandler handler);
};

struct RegisterHandlers {
  template <class... T>
  explicit RegisterHandlers(void (*... run)(const T&, typename T::Reply&)) {
    (Declare(MessageHandler::Of<T>(run)), ...);
  }

 private:
  static void Declare(MessageHandler handler);
};

// The handler of a request that changes nothing and gets an empty reply.
template <class T>
void Accept(const T&, typename T::Reply&) {}

}  // namespace ember
