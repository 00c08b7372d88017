/*
 * Queues requests and brings the replies back to their callers. Enqueue numbers a request and
 * returns a task; Step hands the oldest to the dispatcher once a later frame has come, and
 * OnResponse finds the caller by that number. AnswerAll does the same without waiting for frames.
 */
#include "game/records/session.h"

#include <utility>

#include "engine/time/clock.h"
#include "game/records/service/dispatcher.h"

namespace ember {
namespace {

// A caller that asks again after each reply must not keep the program from ending.
constexpr int kMostAnswersAtOnce = 1000;

}  // namespace

Task<Rec<Response>> SessionComponent::Enqueue(const RequestType& type, Rec<Request> request) {
  const int rpcId = request->rpcId = RpcCount();
  requestMessages.push_back({&type, std::move(request), rpcId, Clock::Frame()});
  return RpcTaskSource[rpcId].GetTask();
}

void SessionComponent::OnResponse(Rec<Response> reply) {
  // Taken out before the caller goes on, so a second reply with this number finds nobody.
  auto caller = RpcTaskSource.extract(reply->rpcId);
  if (!caller) Fail("not fid rpcid :{}", reply->rpcId);
  caller.mapped().SetResult(std::move(reply));
}

void SessionComponent::AnswerNext() {
  // Moved off the queue first, since the caller may add requests while it is being answered.
  const Queued next = std::move(requestMessages.front());
  requestMessages.pop_front();
  const Rec<Response> reply = MessageDispatcherComponent::Handle(*next.type, *next.request);
  reply->rpcId = next.rpcId;
  OnResponse(reply);
}

void SessionComponent::Step() {
  if (HasWaitingRequests() && requestMessages.front().frame < Clock::Frame()) AnswerNext();
}

void SessionComponent::AnswerAll() {
  for (int answered = 0; answered < kMostAnswersAtOnce && HasWaitingRequests(); ++answered) AnswerNext();
}

void SessionComponent::OnDestroyed() {
  requestMessages.clear();
  // The loop owns the map, so callers cannot disturb it by touching the member.
  for (auto& [rpcId, caller] : std::exchange(RpcTaskSource, {})) caller.Abandon();
}

}  // namespace ember
