/*
 * Checks resumable downloads and the request for a recommended server against scripted replies,
 * with real files in the data folder. Serve installs a client that notes the starting byte of each
 * request and hands out the prepared replies in order, and then adds the component that works with
 * it. The tests let frames pass and compare the requests, the partial file, the finished file and
 * the log. Serve has to come before a download starts, and each request needs a reply of its own.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/framework/download/http_request_sdk.h"
#include "game/framework/download/recommended_server.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;

// A reply that comes in pieces. The head goes with every piece, and the end is reported together
// with the last bytes. With ends set to false the end never comes, which plays a server that falls
// silent.
struct Answer : HttpTransfer {
  Answer(HttpHead head, std::string body, bool ends = true) : head(head), body(std::move(body)), ends(ends) {}
  HttpNews Take(size_t mostBytes) override {
    const std::string bytes = body.substr(0, mostBytes);
    body.erase(0, mostBytes);
    return {head, bytes, ends && body.empty()};
  }

  HttpHead head;
  std::string body;
  bool ends;
};

struct Server : HttpClient {
  std::unique_ptr<HttpTransfer> Get(const HttpRequest& request) override {
    asked.push_back(request.fromByte.value_or(-1));
    // The request was noted just before, so the first one takes reply 0. One request too many
    // makes at() throw. The reply is copied, which leaves the prepared one whole.
    return std::make_unique<Answer>(answers.at(asked.size() - 1));
  }

  std::vector<Answer> answers;
  std::vector<int64_t> asked;  // -1: without a range
};

struct Download : testing::Test {
  void Serve(std::vector<Answer> answers) {
    auto made = std::make_unique<Server>();
    // The pointer is taken before ownership moves to the client's new holder, and is good only
    // until the client is replaced again.
    server = made.get();
    server->answers = std::move(answers);
    ReplaceHttpClient(std::move(made));
    Object::Make("Downloader")->Add<HttpRequestSDK>();
  }

  Server* server = nullptr;
  // The name is the last part of the path, unescaped and without the query, even though that
  // contains a slash. The partial file swaps the extension for .temp.
  const std::filesystem::path file = DataFolder() / "new game.pak", partial = DataFolder() / "new game.temp";
  const std::string address = "https://example.org/files/new%20game.pak?from=a/b";
};

TEST_F(Download, EndsWithTheWholeFileOrKeepsWhatItHas) {
  // A head holds the status, the length of the body, the first byte and the size of the whole
  // file, so 206, 4, 2, 6 means four bytes from byte 2 of six. A 416 that gives the size 6
  // completes six bytes on disk, but eleven are thrown away and fetched anew without a range.
  const struct {
    const char* what;
    std::string before;
    std::vector<Answer> answers;
    std::vector<int64_t> asked;
    std::optional<std::string> left;  // in the partial file; none after success
  } cases[] = {
      {"whole", "", {{{200, 6}, "abcdef"}}, {-1}, {}},
      {"resumed", "ab", {{{206, 4, 2, 6}, "cdef"}}, {2}, {}},
      {"range ignored", "xy", {{{200, 6}, "abcdef"}}, {2}, {}},
      {"complete already", "abcdef", {{{416, 0, {}, 6}, ""}}, {6}, {}},
      {"longer than the file", "stale bytes", {{{416, 0, {}, 6}, ""}, {{200, 6}, "abcdef"}}, {11, -1}, {}},
      {"range refused twice", "ab", {{{416}, ""}, {{416}, ""}}, {2, -1}, "ab"},
      {"not found", "ab", {{{404, 4}, "gone"}}, {2}, "ab"},
      {"another start", "ab", {{{206, 5, 1, 6}, "bcdef"}}, {2}, "ab"},
      {"less than the rest", "ab", {{{206, 2, 2, 6}, "cd"}}, {2}, "abcd"},
      {"no length", "ab", {{{200}, "abcdef"}}, {2}, "ab"},
      {"cut off", "ab", {{{206, 4, 2, 6}, "c"}}, {2}, "abc"},
      {"silent", "ab", {{{206, 4, 2, 6}, "c", false}}, {2}, "abc"},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    // Each case runs in a process of its own, so no client, component or running download carries
    // over to the next.
    const auto life = [&] {
      WriteFile(file, "older");
      WriteFile(partial, each.before);
      Serve(each.answers);
      const LogCatcher log;
      HttpDownloadItem item(address, DataFolder());
      int successes = 0;
      // The second start comes while the first is running and must change nothing: no further
      // request and no second success.
      for (int i = 0; i < 2; ++i) item.StartDownload([&] { ++successes; });
      // This is longer than a silent server is waited for, so that case has failed by the time of
      // the checks.
      RunSeconds(31);
      EXPECT_EQ(server->asked, each.asked);
      EXPECT_EQ(ReadFile(partial), each.left);
      EXPECT_EQ(ReadFile(file), each.left ? "older" : "abcdef");
      EXPECT_EQ(successes, each.left ? 0 : 1);
      EXPECT_EQ(log.Problems().size(), each.left ? 1u : 0u);
      EXPECT_FALSE(item.isStartDownload());
    };
    EXPECT_TRUE(RunInOwnProcess(life));
  }
}

TEST_F(Download, WritesALittleEachFrameAndCanBeStartedAgain) {
  // The first reply promises 81'920 bytes but ends after 40'960, so the download stops halfway and
  // the second start asks for the rest. With 20'480 bytes a frame, each half takes two frames.
  Serve({{{200, 81'920}, std::string(40'960, 'a')}, {{206, 40'960, 40'960, 81'920}, std::string(40'960, 'b')}});
  HttpDownloadItem item(address, DataFolder());
  item.StartDownload({});
  RunFrames();
  EXPECT_TRUE(item.isStartDownload());
  EXPECT_EQ(file_size(partial), 20'480u);
  EXPECT_EQ(item.GetProcess(), 0.25f);
  EXPECT_EQ(item.GetLength(), 81'920);
  EXPECT_EQ(item.GetLengthOnceS(), 20'480);
  RunFrames(2);
  item.StartDownload({});
  RunFrames(3);
  EXPECT_EQ(file_size(file), 81'920u);
}

TEST_F(Download, ResumesBeyondFourGigabytesAndFailsWhenItCannotWrite) {
  // The size lies above 4'294'967'296, so it would be cut down if it passed through 32 bits
  // anywhere.
  constexpr int64_t kHave = 5'000'000'000;
  WriteFile(partial, "");
  resize_file(partial, kHave);
  Serve({{{206, 1, kHave, kHave + 1}, "z"}});
  HttpDownloadItem item(address, DataFolder());
  item.StartDownload([] { FAIL(); });
  remove(partial);
  // A folder in the place of the partial file makes writing fail. The request has already taken
  // its starting byte from the old file.
  create_directory(partial);
  const LogCatcher log;
  RunFrames(2);
  EXPECT_THAT(server->asked, ElementsAre(kHave));
  EXPECT_TRUE(log.Has("the download failed"));
}

TEST_F(Download, RefusesAnAddressThatNamesNoFileOfItsFolder) {
  Serve({});
  // The name is judged after unescaping, so an escaped dot, slash, backslash or zero byte is
  // refused like a plain one. Serve has no replies here, so these addresses must fail before any
  // request.
  for (const char* path : {"", "/", "/a/?b", "/.", "/%2e%2E", "/..%2fa", "/a%5Cb", "/a%00"}) {
    const LogCatcher log;
    HttpDownloadItem(fmt::format("https://example.org{}", path), DataFolder()).StartDownload({});
    EXPECT_TRUE(log.Has("names no file")) << path;
  }
}

TEST_F(Download, TheComponentFetchesTheBuildsAddress) {
  // Set before Serve, since the component added there starts fetching by itself.
  TheBuildSettings().updateAddress = address;
  const LogCatcher log;
  Serve({{{200, 500'000}, std::string(500'000, 'a')}});
  RunSeconds(1);
  // The logged size is 19 frames of 20'480 bytes, on the way to 500'000.
  EXPECT_TRUE(exists(DataFolder() / "Downloads/new game.pak") && log.Has("已下载大小---389120") &&
              log.Has("DownloadFinish"));
  const std::pair<int64_t, const char*> sizes[] = {{1023, "1023B"}, {1024, "1KB"}, {1 << 30, "1G"}, {1LL << 40, ""}};
  for (const auto& [bytes, text] : sizes) EXPECT_EQ(HttpRequestSDK::CurrentLength(bytes), text);
}

TEST_F(Download, ARecommendedServerIsNotedOnlyForWhoeverHasNone) {
  const LogCatcher log;
  // The number after the 404 is ignored, and the next one is picked out of the text around it. The
  // 13 must not replace the 12, because by then a server of the player's own is stored.
  Serve({{{404}, "id 3"}, {{200}, "\"id\": 12\n"}, {{200}, "13"}});
  const auto ask = [] {
    FindComponent<HttpRequestSDK>()->StartRoutine(DownLoadFile("https://example.org/server"));
    RunFrames(3);
    return Preferences::GetInt(PreferenceKey::kRecommendedServer);
  };
  EXPECT_EQ(ask(), 0);
  EXPECT_EQ(ask(), 12);
  Preferences::SetText(PreferenceKey::kServerId, "1");
  EXPECT_EQ(ask(), 12);
  EXPECT_EQ(log.Problems().size(), 1);
}

}  // namespace
}  // namespace ember
