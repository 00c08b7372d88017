// Against a real https server on this machine, which answers each path with the file of that name, head and all.
#include "engine/store/http.h"

#include <gmock/gmock.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/base/text.h"

namespace ember {
namespace {

using testing::HasSubstr;

// The 1,200,000-byte body of the redirect test takes at least 60 looks at this ceiling, so joining
// the pieces really is exercised.
constexpr size_t kBytesPerLook = 20'000;

class HttpTest : public testing::Test {
 protected:
  void SetUp() override {
    std::filesystem::create_directories(DataFolder());
    // Has to come before the server starts: openssl inherits this folder, where it writes key and
    // cert and looks up the files it serves.
    std::filesystem::current_path(DataFolder());
    // The shell prints its own process number first. The exec then puts the server in the shell's
    // place under that number, so the number can be used to stop it. Port 0 lets the system pick a
    // free port.
    server_ = popen(
        "exec 2>/dev/null; echo $$; openssl req -x509 -newkey ed25519 -nodes -subj /CN=test -keyout key -out cert "
        "-addext subjectAltName=IP:127.0.0.1 && exec openssl s_server -HTTP -accept 127.0.0.1:0 -key key -cert cert",
        "r");
    process_ = ParseInt(NextLine());
    for (std::string line; port_.empty() && !(line = NextLine()).empty();) {
      if (line.starts_with("ACCEPT")) port_ = Trim(Split(line, ':').back());
    }
    if (port_.empty()) GTEST_SKIP() << "the program openssl is missing";
  }
  // The signal goes first because pclose waits for the process to end, and the server would not
  // end by itself.
  void TearDown() override {
    kill(process_, SIGTERM);
    pclose(server_);
  }

  std::string Url(std::string_view path) const { return "https://127.0.0.1:" + port_ + "/" + std::string(path); }
  void Serve(const char* path, const std::string& answer) { WriteFile(DataFolder() / path, "HTTP/1.0 " + answer); }

  // All looks at one transfer, added up.
  HttpNews Fetch(const HttpRequest& request, HttpClient* client = nullptr) {
    const auto transfer = (client ? *client : *trusting_).Get(request);
    HttpNews all;
    while (!all.ended) {
      const HttpNews news = transfer->Take(kBytesPerLook);
      EXPECT_LE(news.bytes.size(), kBytesPerLook);
      EXPECT_TRUE(news.head || news.bytes.empty());
      // Bytes are added up, but the head is replaced at each look, so a transfer must repeat its
      // head until the end.
      all = {news.head, all.bytes + news.bytes, news.ended, news.failure};
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return all;
  }

  std::string port_;

 private:
  std::string NextLine() const {
    char line[200];
    return std::fgets(line, sizeof line, server_) ? line : "";
  }

  std::FILE* server_ = nullptr;
  int process_ = 0;
  std::unique_ptr<HttpClient> trusting_ = HttpClientTrusting("cert");
};

TEST_F(HttpTest, BringsALongRangeWholeThroughARedirect) {
  std::string body;
  // 200,000 different numbers of six digits make 1,200,000 bytes, so a piece that is lost, doubled
  // or swapped shows.
  for (int i = 0; i < 200'000; ++i) body += std::to_string(100'000 + i);
  Serve("old", "302 Found\r\nLocation: " + Url("new") + "\r\nContent-Length: 5\r\n\r\nmoved");
  // The last position is inclusive: 5,000,000,000 + 1,200,000 - 1 = 5,001,199,999. All positions
  // lie beyond 32 bits.
  Serve("new",
        "206 Part\r\nContent-Range: bytes 5000000000-5001199999/5001200000\r\nContent-Length: 1200000\r\n\r\n" + body);
  const HttpNews news = Fetch({Url("old"), 5'000'000'000});
  EXPECT_EQ(news.failure, "");
  ASSERT_TRUE(news.head);
  EXPECT_THAT(*news.head, testing::FieldsAre(206, 1'200'000, 5'000'000'000, 5'001'200'000));
  EXPECT_TRUE(news.bytes == body);
}

TEST_F(HttpTest, RefusedRangeIsAnAnswerAndAnEarlyEndAFailure) {
  // Asking from byte 70 of a 70-byte file leaves nothing to send. The answer gives the total but
  // no start, hence the nullopt below.
  Serve("done", "416 Beyond\r\nContent-Range: bytes */70\r\nContent-Length: 0\r\n\r\n");
  const HttpNews done = Fetch({Url("done"), 70});
  EXPECT_EQ(done.failure, "");
  EXPECT_THAT(done.head, testing::Optional(testing::FieldsAre(416, 0, std::nullopt, 70)));

  Serve("cut", "200 OK\r\nContent-Length: 10\r\n\r\nhalf");
  const HttpNews cut = Fetch({Url("cut")});
  EXPECT_EQ(cut.bytes, "half");
  EXPECT_NE(cut.failure, "");
}

TEST_F(HttpTest, TalksOnlyHttpsToWhomItCanTrust) {
  Serve("file", "200 OK\r\n\r\nsecret");
  Serve("down", "302 Found\r\nLocation: http://127.0.0.1:" + port_ + "/file\r\n\r\n");
  EXPECT_THAT(Fetch({"file:///etc/passwd"}).failure, HasSubstr("\"file\""));
  EXPECT_THAT(Fetch({"http://127.0.0.1:" + port_ + "/file"}).failure, HasSubstr("\"http\""));
  EXPECT_THAT(Fetch({Url("down")}).failure, HasSubstr("\"http\""));
  EXPECT_THAT(Fetch({Url("file")}, &Http()).failure, HasSubstr("certificate"));
  EXPECT_THAT(Fetch({"https://localhost:" + port_ + "/file"}).failure, HasSubstr("host name"));
}

}  // namespace
}  // namespace ember
