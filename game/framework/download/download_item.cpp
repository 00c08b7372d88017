/*
 * Runs a download as a routine that asks once and then takes a limited piece of the answer each
 * frame. Begin finds out how much of the file is already on disk, Ask requests the rest, Receive
 * appends what arrives, and Finish gives the partial file its final name. Accept has to judge the
 * answer's head before the first byte is written, because it decides whether the old bytes are
 * kept. Failures in these steps end up in Download, which logs them and clears the state for
 * another start.
 */
#include "game/framework/download/download_item.h"

#include <algorithm>
#include <charconv>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "game/framework/download/http_request_sdk.h"

namespace ember {
namespace {

// Limits the work of a frame, and with it the speed: at 60 frames a second, 1,228,800 bytes a
// second at most.
constexpr size_t kBytesPerFrame = 20'480;
// Counted from the last bytes that arrived, not from the start, so a slow but steady download may
// take longer.
constexpr double kPatienceSeconds = 30;
constexpr int kWhole = 200, kPartial = 206, kRangeBeyondEnd = 416;

// Turns "a%20b" into "a b". A percent sign without two hex digits after it stays as it is, as in
// "%zz" or a final "%4".
std::string Unescaped(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    unsigned char byte = 0;
    const char* digits = text.data() + i + 1;
    const bool escaped =
        text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
    plain += escaped ? static_cast<char>(byte) : text[i];
    if (escaped) i += 2;
  }
  return plain;
}

// The last part of the address's path. It comes from outside, so it must not lead out of the folder.
std::string FileNameOf(std::string_view url) {
  url = url.substr(0, url.find_first_of("?#"));
  if (const size_t scheme = url.find("://"); scheme != url.npos) url.remove_prefix(scheme + 3);
  const size_t slash = url.rfind('/');
  const std::string name = slash == url.npos ? "" : Unescaped(url.substr(slash + 1));
  // Checked after unescaping, because "..%2Fx" shows its slash only then.
  if (name.empty() || name == "." || name == ".." || name.find_first_of({'/', '\\', '\0'}) != name.npos) {
    Fail("the address names no file");
  }
  return name;
}

}  // namespace

HttpDownloadItem::HttpDownloadItem(std::string url, std::filesystem::path folder)
    : m_srcUrl(std::move(url)), m_savePath(std::move(folder)) {}

float HttpDownloadItem::GetProcess() const {
  // The length is 0 until the head is accepted, and must not be divided by.
  if (m_fileLength <= 0) return 0;
  return std::clamp(static_cast<float>(m_currentLength) / static_cast<float>(m_fileLength), 0.f, 1.f);
}

void HttpDownloadItem::StartDownload(std::function<void()> callback) {
  // While a download runs, a second call does nothing and its callback is dropped.
  if (!routine_) routine_ = HttpRequestSDK::Instance->StartRoutine(Download(std::move(callback)));
}

Routine HttpDownloadItem::Download(std::function<void()> callback) {
  bool complete = false;
  try {
    for (Begin(); !complete; complete = Receive()) co_await NextFrame();
  } catch (const std::exception& failure) {
    LogError("the download failed: {}", failure.what());
  }
  transfer_ = nullptr;
  // Cleared before the callback runs, so that the callback can start the item again.
  routine_ = nullptr;
  if (complete && callback) callback();
}

void HttpDownloadItem::Begin() {
  m_saveFilePath = m_savePath / FileNameOf(m_srcUrl);
  // The partial file of "pack.zip" is "pack.temp".
  m_tempSaveFilePath = std::filesystem::path(m_saveFilePath).replace_extension(".temp");
  m_currentLength = exists(m_tempSaveFilePath) ? static_cast<int64_t>(file_size(m_tempSaveFilePath)) : 0;
  Ask(m_currentLength);
}

void HttpDownloadItem::Ask(int64_t fromByte) {
  m_isStartDownload = false;
  m_fileLength = 0;
  askedFrom_ = fromByte;
  lastNews_ = Clock::Steady();
  // From 0 no range is sent, which asks for the whole file.
  transfer_ = Http().Get({m_srcUrl, fromByte > 0 ? std::optional(fromByte) : std::nullopt});
}

bool HttpDownloadItem::Receive() {
  const HttpNews news = transfer_->Take(kBytesPerFrame);
  m_lengthOnceS = 0;
  // The partial file may already be whole: with 1000 of 1000 bytes there is nothing from byte 1000
  // on, and only the rename is left. If the total differs, the download starts again from 0. That
  // can't loop, since askedFrom_ is then 0 and the same status fails in Accept.
  if (news.head && news.head->status == kRangeBeyondEnd && askedFrom_ > 0) {
    m_fileLength = askedFrom_;
    if (news.head->total == askedFrom_) return Finish();
    Ask(0);
    return false;
  }
  if (news.head && !m_isStartDownload) Accept(*news.head);
  if (!news.bytes.empty()) {
    // Checked before writing, so surplus bytes never reach the file.
    if (m_currentLength + std::ssize(news.bytes) > m_fileLength) Fail("more arrives than was announced");
    AppendToFile(m_tempSaveFilePath, news.bytes);
    m_lengthOnceS = static_cast<int>(news.bytes.size());
    m_currentLength += m_lengthOnceS;
    lastNews_ = Clock::Steady();
  }
  // Stands before the test for the end, since the last bytes and the end can come in the same
  // news. An empty file finishes here as well.
  if (m_isStartDownload && m_currentLength == m_fileLength) return Finish();
  if (news.ended) Fail("it ended too early. {}", news.failure);
  if (Clock::Steady() - lastNews_ >= kPatienceSeconds) Fail("nothing has arrived for {} seconds", kPatienceSeconds);
  return false;
}

void HttpDownloadItem::Accept(const HttpHead& head) {
  // A server may ignore the range and send the whole file with status 200. The old bytes are then
  // thrown away, else the new ones would be appended to them.
  const bool continues = head.status == kPartial && askedFrom_ > 0 && head.rangeStart == askedFrom_;
  if (!continues && head.status != kWhole) Fail("the answer with status {} is not what was asked for", head.status);
  if (!head.length) Fail("the answer names no length");
  if (!continues) {
    WriteFile(m_tempSaveFilePath, "");
    m_currentLength = 0;
  }
  // Without a total it is computed: 600 bytes on disk and 400 to come make 1000.
  m_fileLength = head.total.value_or(m_currentLength + *head.length);
  m_isStartDownload = true;
}

bool HttpDownloadItem::Finish() {
  // Measures the file itself, not the counter, before it gets the final name.
  if (static_cast<int64_t>(file_size(m_tempSaveFilePath)) != m_fileLength) Fail("the partial file has another size");
  rename(m_tempSaveFilePath, m_saveFilePath);
  return true;
}

}  // namespace ember
