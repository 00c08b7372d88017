/*
 * Turns an incoming G2C_PlayerOffline into a call of one stored callback, which must have been set
 * before the message comes, or nothing happens. Only type 2 leads to the call; other types are
 * just logged.
 */
#include "game/records/player_registry.h"

#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "game/records/service/dispatcher.h"

namespace ember {
namespace {

constexpr int kIdleTooLong = 1;
constexpr int kLoggedInElsewhere = 2;

struct Registry {
  std::function<void()> offlineCallBack;
};

void GoOffline(const G2C_PlayerOffline& message, Response&) {
  LogMessage("收到了服务端的下线指令");
  if (message.mPlayerOfflineType == kIdleTooLong) LogMessage("由于长时间未执行操作而离线");
  if (message.mPlayerOfflineType != kLoggedInElsewhere) return;
  LogMessage("由于账号被顶而离线");
  PlayerComponent::OFFLinePlayer();
}

const RegisterHandlers kHandlers(&GoOffline);

}  // namespace

void PlayerComponent::SetOFFLineCallBack(std::function<void()> callback) {
  if (callback) Immortal<Registry>().offlineCallBack = std::move(callback);
}

void PlayerComponent::OFFLinePlayer() {
  // It calls a copy, so a callback that sets another one does not destroy itself while running.
  if (const auto callback = Immortal<Registry>().offlineCallBack) callback();
}

}  // namespace ember
