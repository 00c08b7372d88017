// Each transfer has a multi handle of its own, which does only what can be done without waiting. Bytes queue up to a
// limit; beyond it the transfer is paused until they have been taken.
#include "engine/store/http.h"

#include <curl/curl.h>

#include <utility>

#include "engine/base/immortal.h"
#include "engine/base/number.h"

namespace ember {
namespace {

// Tested before a piece is added, not after, so the queue can exceed it by one piece: with 262143
// bytes queued, the next piece is still taken whole.
constexpr size_t kMostQueuedBytes = 256 << 10;
constexpr long kMostRedirects = 10;

class CurlTransfer final : public HttpTransfer {
 public:
  CurlTransfer(const HttpRequest& request, const std::filesystem::path& certificates) {
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, kMostRedirects);
    Set(CURLOPT_SSL_VERIFYPEER, 1L);
    Set(CURLOPT_SSL_VERIFYHOST, 2L);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // else ending a transfer waits for its name look-up
    Set(CURLOPT_ERRORBUFFER, reason_);
    Set(CURLOPT_WRITEFUNCTION, &Receive);
    Set(CURLOPT_WRITEDATA, this);
    // A fromByte of 100 becomes "100-", open to the end. libcurl copies string options, so the
    // temporary may go at once.
    if (request.fromByte) Set(CURLOPT_RANGE, (std::to_string(*request.fromByte) + "-").c_str());
    Trust(certificates);
    // After a refused option the handle is not added, so nothing is sent, and the first Take
    // reports the failure.
    if (!result_ && curl_multi_add_handle(multi_, easy_) != CURLM_OK) result_ = CURLE_FAILED_INIT;
  }

  ~CurlTransfer() override {
    // libcurl wants the easy handle out of the multi handle before either is cleaned up.
    curl_multi_remove_handle(multi_, easy_);
    curl_easy_cleanup(easy_);
    curl_multi_cleanup(multi_);
  }

  HttpNews Take(size_t mostBytes) override {
    // Once there is a result, calls just hand out what is queued. With 10 bytes left, Take(4)
    // gives 4, 4 and 2, and the third look has ended set.
    if (!result_) MoveOn();
    HttpNews news{head_, queued_.substr(0, mostBytes)};
    queued_.erase(0, mostBytes);
    news.ended = result_ && queued_.empty();
    if (news.ended && result_ != CURLE_OK) news.failure = *reason_ ? reason_ : curl_easy_strerror(*result_);
    return news;
  }

 private:
  // An option that is not taken might be one that keeps the transfer safe.
  void Set(CURLoption option, auto value) {
    // A later option that succeeds does not clear an earlier failure.
    if (const CURLcode result = curl_easy_setopt(easy_, option, value); result != CURLE_OK) result_ = result;
  }

  // Reading the system's bundle of all certificates takes several frames; from their folder only one is read.
  void Trust(const std::filesystem::path& certificates) {
    if (!certificates.empty()) {
      Set(CURLOPT_CAINFO, certificates.c_str());
      return Set(CURLOPT_CAPATH, static_cast<const char*>(nullptr));
    }
    char* folder = nullptr;
    curl_easy_getinfo(easy_, CURLINFO_CAPATH, &folder);
    // The bundle is given up only if libcurl knows a certificate folder; otherwise its default
    // stays in force.
    if (folder) Set(CURLOPT_CAINFO, static_cast<const char*>(nullptr));
  }

  void MoveOn() {
    // The flag is cleared before the call because curl_easy_pause may deliver held bytes at once
    // through Receive, which may set it again.
    if (queued_.size() < kMostQueuedBytes && std::exchange(paused_, false)) curl_easy_pause(easy_, CURLPAUSE_CONT);
    int count = 0;
    if (curl_multi_perform(multi_, &count) != CURLM_OK) result_ = CURLE_FAILED_INIT;
    if (const CURLMsg* done = curl_multi_info_read(multi_, &count)) result_ = done->data.result;
    // Read once. libcurl does not deliver the bodies of redirects it follows, so the first bytes
    // belong to the last answer. An empty body is covered by the successful end; a failure before
    // any bytes leaves the head missing.
    if (!head_ && (!queued_.empty() || result_ == CURLE_OK)) head_ = ReadHead();
  }

  static size_t Receive(char* bytes, size_t, size_t count, void* receiver) {
    auto& transfer = *static_cast<CurlTransfer*>(receiver);
    transfer.paused_ = transfer.queued_.size() >= kMostQueuedBytes;
    // Takes nothing of this piece; libcurl keeps it and delivers it again when the transfer goes
    // on.
    if (transfer.paused_) return CURL_WRITEFUNC_PAUSE;
    transfer.queued_.append(bytes, count);
    return count;
  }

  std::string_view Header(const char* name) const {
    curl_header* header = nullptr;
    // The -1 selects the last request of a redirect chain. The view points into libcurl's memory,
    // so ReadHead parses it right away.
    return curl_easy_header(easy_, name, 0, CURLH_HEADER, -1, &header) == CURLHE_OK ? header->value : "";
  }

  HttpHead ReadHead() const {
    long status = 0;
    curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
    HttpHead head{static_cast<int>(status), TryParseLong(Header("Content-Length"))};
    // "bytes 100-199/200", with * for what the server does not say.
    constexpr std::string_view kUnit = "bytes ";
    if (std::string_view range = Header("Content-Range"); range.starts_with(kUnit)) {
      range.remove_prefix(kUnit.size());
      head.rangeStart = TryParseLong(range.substr(0, range.find('-')));
      head.total = TryParseLong(range.substr(range.find('/') + 1));
    }
    return head;
  }

  CURL* easy_ = curl_easy_init();
  CURLM* multi_ = curl_multi_init();
  char reason_[CURL_ERROR_SIZE] = "";
  std::optional<HttpHead> head_;
  std::string queued_;
  bool paused_ = false;
  // Empty while the transfer runs; once it is set, Take no longer calls MoveOn.
  std::optional<CURLcode> result_;
};

class CurlClient final : public HttpClient {
 public:
  explicit CurlClient(std::filesystem::path certificates = {}) : certificates_(std::move(certificates)) {
    // libcurl counts these calls, so several clients may each make one.
    curl_global_init(CURL_GLOBAL_DEFAULT);
  }
  std::unique_ptr<HttpTransfer> Get(const HttpRequest& request) override {
    return std::make_unique<CurlTransfer>(request, certificates_);
  }

 private:
  std::filesystem::path certificates_;
};

using ChosenClient = std::unique_ptr<HttpClient>;

}  // namespace

HttpClient& Http() {
  if (!Immortal<ChosenClient>()) ReplaceHttpClient(std::make_unique<CurlClient>());
  return *Immortal<ChosenClient>();
}

// Destroys the client before it, so a reference from Http() must not be kept across this call.
// Transfers of a CurlClient do not refer back to it and go on.
void ReplaceHttpClient(std::unique_ptr<HttpClient> client) { Immortal<ChosenClient>() = std::move(client); }

std::unique_ptr<HttpClient> HttpClientTrusting(std::filesystem::path certificates) {
  return std::make_unique<CurlClient>(std::move(certificates));
}

}  // namespace ember
