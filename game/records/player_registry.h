// What happens when the answering side sends the player away. The service on the device never does.
#pragma once

#include <cstdint>
#include <functional>

#include "game/records/message_base.h"

namespace ember {

// It has no request and gets no reply.
struct G2C_PlayerOffline : OneWay<203> {
  int mPlayerOfflineType = 0;  // 1 idle for too long, 2 logged in elsewhere
};

class PlayerComponent {
 public:
  // An empty callback is ignored.
  static void SetOFFLineCallBack(std::function<void()> callback);
  static void OFFLinePlayer();
};

}  // namespace ember
