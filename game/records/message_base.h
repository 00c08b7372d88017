// What all requests and replies have in common. They never leave the process, so they are plain records; a request
// lists its fields only to be printed.
#pragma once

#include <cstdint>
#include <string>
#include <typeinfo>

#include "engine/base/rec.h"
#include "engine/store/json.h"

namespace ember {

namespace ErrorCode {
inline constexpr int ERR_Success = 0;
inline constexpr int ERR_NickAlreadyRegister = 210005;
inline constexpr int ERR_NotNickUser = 210006;  // no role is stored yet
inline constexpr int ERR_DBException = 210008;  // stored data or tables are missing or wrong
inline constexpr int ERR_GoldNotEnough = 210010;
inline constexpr int ERR_HaveNotPVPData = 210011;
}  // namespace ErrorCode

struct Request {
  int rpcId = 0;  // given by the session
  void Fields(auto&) {}
};

struct Response {
  virtual ~Response() = default;

  int rpcId = 0;
  int error = ErrorCode::ERR_Success;
  std::string message;  // for the player
};

// The number after a request's opcode is that of its reply.
template <class ReplyType, uint16_t kOpcode>
struct RequestFor : Request {
  using Reply = ReplyType;
  static constexpr uint16_t Opcode = kOpcode;
};

// A message that nobody answers.
template <uint16_t kOpcode>
using OneWay = RequestFor<Response, kOpcode>;

// What session and dispatcher know of a type of request without being templates.
struct RequestType {
  uint16_t opcode;
  const std::type_info& id;
  const std::type_info& replyId;
  Rec<Request> (*make)();
  Rec<Response> (*makeReply)();
  std::string (*print)(const Request&);  // secrets are masked
};

template <class T>
inline constexpr RequestType kRequestType{
    T::Opcode,
    typeid(T),
    typeid(typename T::Reply),
    []() -> Rec<Request> { return New<T>(); },
    []() -> Rec<Response> { return New<typename T::Reply>(); },
    [](const Request& request) { return LogText(static_cast<const T&>(request)); }};

}  // namespace ember
