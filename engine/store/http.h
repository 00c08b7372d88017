// Fetches files over https without ever waiting: whoever started a transfer takes what has arrived, once a frame. The
// address and every redirect must be https, and the certificate is checked. There is no time limit; destroying the
// transfer ends it.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace ember {

struct HttpRequest {
  std::string url;
  std::optional<int64_t> fromByte;  // asks for the range from here to the end
};

// Of the last answer, after all redirects.
struct HttpHead {
  int status = 0;
  std::optional<int64_t> length;      // of this answer's body
  std::optional<int64_t> rangeStart;  // both from Content-Range
  std::optional<int64_t> total;
};

// What one look at a transfer finds.
struct HttpNews {
  std::optional<HttpHead> head;  // in every look, from the one that brings the first bytes or the end at the latest
  std::string bytes;             // the next of the body
  bool ended = false;            // no more bytes will come
  std::string failure;           // why it ended badly. A status such as 404 is no failure
};

class HttpTransfer {
 public:
  virtual ~HttpTransfer() = default;
  // Moves the transfer on and takes at most so many bytes. What is not taken slows the sender down.
  virtual HttpNews Take(size_t mostBytes) = 0;
};

class HttpClient {
 public:
  virtual ~HttpClient() = default;
  // Never null: a request that cannot be made is a transfer that fails.
  virtual std::unique_ptr<HttpTransfer> Get(const HttpRequest& request) = 0;
};

// The real client, unless a test has put another in its place.
HttpClient& Http();
void ReplaceHttpClient(std::unique_ptr<HttpClient> client);
// A real client that trusts the certificates of this file instead of the system's.
std::unique_ptr<HttpClient> HttpClientTrusting(std::filesystem::path certificates);

}  // namespace ember
