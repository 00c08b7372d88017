#include "engine/store/preferences.h"

#include <gmock/gmock.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/base/files.h"
#include "tests/support/support.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

fs::path File() { return DataFolder() / "preferences.db"; }

// A life of the program that is killed at its end.
void LiveAndDie(const std::function<void()>& life) {
  EXPECT_FALSE(RunInOwnProcess([&] {
    life();
    raise(SIGKILL);
  }));
}

TEST(Preferences, KeepKindAndValueAcrossARestart) {
  const std::string text = std::string(100'000, 'x') + "余烬" + '\0' + "'\xff";
  Preferences::SetInt("whole", INT32_MIN);
  Preferences::SetFloat("float", 2);
  Preferences::SetText("digits", "12");
  Preferences::SetText("long", text);
  Preferences::SetText("empty", "");
  Preferences::SetInt("removed", 1);
  RunFrames();
  Preferences::Remove("removed");
  Preferences::Close();

  EXPECT_EQ(Preferences::GetInt("whole"), INT32_MIN);
  EXPECT_EQ(Preferences::GetFloat("float"), 2);
  EXPECT_EQ(Preferences::GetText("digits"), "12");
  EXPECT_EQ(Preferences::GetInt("digits", -1), -1);
  EXPECT_TRUE(Preferences::GetText("long") == text);
  EXPECT_EQ(Preferences::GetText("empty", "missing"), "");
  EXPECT_FALSE(Preferences::Has("removed") || Preferences::WasSetAside());
}

TEST(Preferences, RefusedValueThrowsAndKeepsTheOld) {
  Preferences::LimitTexts(3);
  Preferences::SetText("key", "old");
  EXPECT_THROW(Preferences::SetText("key", "newer"), Failure);
  EXPECT_THROW(Preferences::SetFloat("key", NAN), Failure);
  EXPECT_EQ(Preferences::GetText("key"), "old");
}

TEST(Preferences, KillKeepsEndedFramesAndNothingOfAHeldAction) {
  LiveAndDie([] {
    bool busy = true;
    Preferences::HoldCommitsWhile([&] { return busy; });
    Preferences::SetInt("paused", 1);
    Preferences::Commit();
    Preferences::SetInt("paid", 1);
    RunFrames();
    Preferences::SetInt("got", 1);
    busy = false;
    RunFrames();
    busy = true;
    Preferences::SetInt("paid", 2);
    RunSeconds(2);
  });
  for (const char* key : {"paused", "paid", "got"}) EXPECT_EQ(Preferences::GetInt(key), 1) << key;
}

TEST(Preferences, SecondGameCannotWriteUntilTheFirstIsGone) {
  const pid_t first = fork();
  if (first == 0) {
    Preferences::SetInt("gold", 1);
    RunFrames();
    raise(SIGSTOP);
    _exit(0);
  }
  waitpid(first, nullptr, WUNTRACED);
  EXPECT_FALSE(Preferences::Open());
  Preferences::SetInt("gold", 2);
  Preferences::Close();

  kill(first, SIGKILL);
  waitpid(first, nullptr, 0);
  EXPECT_TRUE(Preferences::Open());
  EXPECT_EQ(Preferences::GetInt("gold"), 1);
}

TEST(Preferences, DamagedFileIsSetAsideUnchanged) {
  const std::function<void(std::string&)> damages[] = {
      [](std::string& bytes) { bytes = "this was never a database"; },
      [](std::string& bytes) { bytes.resize(bytes.size() / 2); },
      [](std::string& bytes) { bytes.replace(4096, 64, 64, '\x7f'); },
  };
  int number = 0;
  for (const auto& damage : damages) {
    Preferences::SetText("hero", std::string(20'000, 'x'));
    Preferences::Close();
    std::string bytes = *ReadFile(File());
    damage(bytes);
    WriteFile(File(), bytes);

    EXPECT_TRUE(Preferences::Open());
    EXPECT_TRUE(Preferences::WasSetAside());
    EXPECT_FALSE(Preferences::Has("hero"));
    Preferences::SetInt("fresh", ++number);
    Preferences::Close();
    EXPECT_EQ(Preferences::GetInt("fresh"), number);
    EXPECT_TRUE(ReadFile(DataFolder() / fmt::format("preferences.damaged-{}.db", number)) == bytes);
  }
}

// `mend` takes away what keeps the commits from succeeding.
void ExpectOneNoticeAndNothingLost(const std::function<void()>& mend) {
  const LogCatcher log;
  int notices = 0;
  Preferences::OnCommitFailed().Add([&] { ++notices; });
  const std::string text(100'000, 'x');
  Preferences::SetText("new", text);
  RunSeconds(3.1f);
  EXPECT_EQ(notices, 1);
  EXPECT_THAT(log.Problems(), testing::Contains(testing::HasSubstr("存档无法写入")).Times(1));

  mend();
  RunFrames();
  EXPECT_TRUE(Preferences::IsFailing());
  RunSeconds(1);
  EXPECT_FALSE(Preferences::IsFailing() || Preferences::HasUnwrittenChanges());
  Preferences::Close();
  EXPECT_TRUE(Preferences::GetText("new") == text);
}

TEST(Preferences, UnwritableFolderLosesNothing) {
  const fs::path plainFile = DataFolder() / "file";
  WriteFile(plainFile, "");
  setenv("EMBERVEIL_DATA", (plainFile / "data").c_str(), true);
  EXPECT_TRUE(Preferences::Open());
  ExpectOneNoticeAndNothingLost([&] { fs::remove(plainFile); });
}

TEST(Preferences, FullDiskLosesNothing) {
  fs::create_directories(DataFolder());
  if (unshare(CLONE_NEWNS) != 0 || mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0 ||
      mount("small", DataFolder().c_str(), "tmpfs", 0, "size=256k") != 0) {
    GTEST_SKIP() << "no small disk can be mounted here";
  }
  const AtExit unmount([] { umount2(DataFolder().c_str(), MNT_DETACH); });
  LiveAndDie([] {
    Preferences::SetInt("old", 5);
    RunFrames();
  });
  EXPECT_THROW(AppendToFile(DataFolder() / "filler", std::string(300'000, 'x')), Failure);
  EXPECT_EQ(Preferences::GetInt("old"), 5);
  ExpectOneNoticeAndNothingLost([] { fs::remove(DataFolder() / "filler"); });
  EXPECT_EQ(Preferences::GetInt("old"), 5);
}

TEST(Preferences, FileThatWasOutOfReachAtTheStartIsNeverOverwritten) {
  Preferences::SetInt("gold", 900);
  Preferences::Close();
  const fs::path away = DataFolder().string() + "-away";
  fs::rename(DataFolder(), away);
  WriteFile(DataFolder(), "");
  Preferences::SetInt("gold", 0);
  fs::remove(DataFolder());
  fs::rename(away, DataFolder());
  EXPECT_FALSE(Preferences::Commit());
  Preferences::Close();
  EXPECT_EQ(Preferences::GetInt("gold"), 900);
}

}  // namespace
}  // namespace ember
