// Downloads the update package into a folder of its own as soon as it is created. No scene carries it yet.
#pragma once

#include <optional>
#include <string>

#include "game/core/build_settings.h"
#include "game/core/singletons.h"
#include "game/framework/download/download_item.h"

namespace ember {

class HttpRequestSDK : public SingleInstanceComponent<HttpRequestSDK> {
 public:
  void Step() override;
  // "1023B", "1KB", "5MB", "1G"; empty from 1024 G on.
  static std::string CurrentLength(int64_t bytes);

  EMBER_FIELDS(BaseUrl)

  std::string BaseUrl = TheBuildSettings().updateAddress;  // empty: nothing to download

 private:
  void OnAwake() override;

  std::optional<HttpDownloadItem> m_item;
  int count = 0;  // frames
};

}  // namespace ember
