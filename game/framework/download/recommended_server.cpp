/*
 * Collects a short text answer frame by frame, then logs it and stores the number in it as the
 * recommended server. A failure or an error status is only logged, and the preference stays as it
 * was.
 */
#include "game/framework/download/recommended_server.h"

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/store/http.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"

namespace ember {
namespace {

constexpr size_t kLongestAnswer = 4096;
constexpr int kFirstErrorStatus = 400;

void NoteServer(std::string answer) {
  // Drops everything but digits and dots, so "id: 12" becomes "12" before it is parsed.
  std::erase_if(answer, [](char c) { return c != '.' && (c < '0' || c > '9'); });
  LogMessage("推荐服务器id:{}", answer);
  // A player who already has a server keeps the preference untouched.
  if (!Preferences::GetText(PreferenceKey::kServerId).empty()) return;
  Preferences::SetInt(PreferenceKey::kRecommendedServer, ParseInt(answer));
}

}  // namespace

Routine DownLoadFile(std::string url) {
  const std::unique_ptr<HttpTransfer> transfer = Http().Get({url});
  std::string answer;
  HttpNews news;
  // The limit also ends the wait, so an endless answer can't hold the routine.
  while (!news.ended && answer.size() < kLongestAnswer) {
    co_await NextFrame();
    news = transfer->Take(kLongestAnswer);
    answer += news.bytes;
  }
  if (!news.failure.empty() || !news.head) co_return LogError("{}\n{}", news.failure, answer);
  if (news.head->status >= kFirstErrorStatus) co_return LogError("status {}\n{}", news.head->status, answer);
  NoteServer(answer);
}

}  // namespace ember
