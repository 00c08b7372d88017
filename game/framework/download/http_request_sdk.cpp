/*
 * Starts the download on waking if there is an address, and logs its progress from Step while the
 * answer is coming in.
 */
#include "game/framework/download/http_request_sdk.h"

#include "engine/base/files.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<HttpRequestSDK> kRegistered("HttpRequestSDK");

constexpr int kFramesPerReport = 20;

void DownloadFinish() { LogMessage("DownloadFinish！！！"); }

}  // namespace

void HttpRequestSDK::OnAwake() {
  LogMessage("{}", DataFolder().string());
  if (!BaseUrl.empty()) m_item.emplace(BaseUrl, DataFolder() / "Downloads").StartDownload(&DownloadFinish);
}

void HttpRequestSDK::Step() {
  // Runs from 0 to 19 and round again, so progress is logged at most once in twenty steps.
  count = (count + 1) % kFramesPerReport;
  if (count != 0 || !m_item || !m_item->isStartDownload()) return;
  LogMessage("下载进度------{}------已下载大小---{}", m_item->GetProcess(), m_item->GetCurrentLength());
}

std::string HttpRequestSDK::CurrentLength(int64_t bytes) {
  for (const char* unit : {"B", "KB", "MB", "G"}) {
    if (bytes < 1024) return fmt::format("{}{}", bytes, unit);
    // Whole division rounds down: 1536 bytes become "1KB".
    bytes /= 1024;
  }
  return "";
}

}  // namespace ember
