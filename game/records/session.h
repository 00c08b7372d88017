// Every read or change of the stored records is a request, answered on the device: one a frame, in the order of the
// calls, never in the frame of the call, and each exactly once. The caller goes on inside the session's step.
#pragma once

#include <deque>
#include <limits>
#include <map>
#include <memory>
#include <vector>

#include "engine/object/component.h"
#include "engine/time/task.h"
#include "game/records/message_base.h"

namespace ember {

class SessionComponent : public Component {
 public:
  static constexpr int kOrder = std::numeric_limits<int>::min();
  static inline Ref<SessionComponent> Instance;

  template <class T>
  Task<Rec<typename T::Reply>> Call(Rec<T> request) {
    return As<typename T::Reply>(Enqueue(kRequestType<T>, request));
  }
  // Lets the caller of the request with this rpcId go on. Throws when nobody waits for it.
  void OnResponse(Rec<Response> reply);

  // The next request's number.
  int RpcCount() { return rpc_id++; }
  bool HasWaitingRequests() const { return !requestMessages.empty(); }
  // The requests of this type that are not yet handled.
  template <class T>
  std::vector<Rec<T>> Waiting() const {
    std::vector<Rec<T>> waiting;
    for (const Queued& queued : requestMessages) {
      if (queued.type->id == typeid(T)) waiting.emplace_back(std::static_pointer_cast<T>(queued.request.Shared()));
    }
    return waiting;
  }
  // For when no next frame may come. Also answers those that the callers add meanwhile, up to a limit.
  void AnswerAll();

  void OnCreated() override { Instance = this; }
  void Step() override;
  void OnDestroyed() override;

 private:
  struct Queued {
    const RequestType* type;
    Rec<Request> request;
    int rpcId;
    int frame;
  };

  template <class Reply>
  static Task<Rec<Reply>> As(Task<Rec<Response>> answer) {
    const Rec<Response> reply = co_await answer;
    const auto typed = std::dynamic_pointer_cast<Reply>(reply.Shared());
    if (reply && !typed) Fail("the reply to request {} is of another type", reply->rpcId);
    co_return Rec<Reply>(typed);
  }
  Task<Rec<Response>> Enqueue(const RequestType& type, Rec<Request> request);
  void AnswerNext();

  int rpc_id = 0;
  std::deque<Queued> requestMessages;
  std::map<int, TaskSource<Rec<Response>>> RpcTaskSource;
};

// Starts the record service if no scene has done so.
SessionComponent& Session();

}  // namespace ember
