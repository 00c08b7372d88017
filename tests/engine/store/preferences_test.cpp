/*
 * Puts a SQLite-backed store of keys and values through kills, damage, missing rights and full
 * disks, and checks what the next opening finds. All tests go through the static Preferences,
 * which opens itself on first use, so Close is what makes the next access read the files again.
 * Changes reach the disk as frames run, on Commit or on Close. Files are usually altered while the
 * store is closed or after a child process has died; then Found tells how the opening went and the
 * getters tell which values survived. Besides the database, its "-wal" log and a copy lie in the
 * data folder and take part in recovery.
 */
#include "engine/store/preferences.h"

#include <gmock/gmock.h>
#include <sched.h>
#include <sqlite3.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <thread>

#include "engine/base/files.h"
#include "engine/base/random.h"
#include "tests/support/support.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

using State = FoundSave::State;

fs::path File() { return DataFolder() / "preferences.db"; }

// A life of the program that is killed at its end.
void LiveAndDie(const std::function<void()>& life) {
  // SIGKILL lets no destructor or exit handler run, so only what had already reached the files
  // survives. The child does not end normally, hence the expected false. Its open store dies with
  // it, and the parent reads the files afresh.
  EXPECT_FALSE(RunInOwnProcess([&] {
    life();
    raise(SIGKILL);
  }));
}

TEST(Preferences, KeepKindAndValueAcrossARestart) {
  // The text is long and holds a null byte, a quote and a byte that is not valid UTF-8, so it
  // survives only if it is stored by length and not as part of a statement.
  const std::string text = std::string(100'000, 'x') + "余烬" + '\0' + "'\xff";
  Preferences::SetInt("whole", INT32_MIN);
  Preferences::SetFloat("float", 2);
  Preferences::SetText("digits", "12");
  Preferences::SetText("long", text);
  Preferences::SetText("empty", "");
  Preferences::SetInt("removed", 1);
  // Lets "removed" reach the file first, so that the removal has to reach it as well.
  RunFrames();
  Preferences::Remove("removed");
  Preferences::Close();

  EXPECT_EQ(Preferences::GetInt("whole"), INT32_MIN);
  EXPECT_EQ(Preferences::GetFloat("float"), 2);
  EXPECT_EQ(Preferences::GetText("digits"), "12");
  // "12" was stored as text and is not converted: asking for a whole number gives the fallback.
  EXPECT_EQ(Preferences::GetInt("digits", -1), -1);
  EXPECT_TRUE(Preferences::GetText("long") == text);
  EXPECT_EQ(Preferences::GetText("empty", "missing"), "");
  EXPECT_FALSE(Preferences::Has("removed"));
  EXPECT_EQ(Preferences::Found().state, State::Sound);
}

TEST(Preferences, RefusedValueThrowsAndKeepsTheOld) {
  Preferences::LimitTexts(3);
  Preferences::SetText("key", "old");
  EXPECT_THROW(Preferences::SetText("key", "newer"), Failure);
  EXPECT_THROW(Preferences::SetFloat("key", NAN), Failure);
  EXPECT_EQ(Preferences::GetText("key"), "old");
}

TEST(Preferences, KillKeepsEndedFramesAndNothingOfAHeldAction) {
  // The frame between "paid" and "got" runs while the action is busy, and the frame after busy
  // turns false must write both. The later 2 stays held although frames run for two more seconds,
  // so the kill discards it and "paid" reads 1.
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
  // Forked by hand because the first game must stay alive. It stops itself after writing, and so
  // keeps its hold on the file without running on. The parent must not have opened the store
  // before this point.
  const pid_t first = fork();
  if (first == 0) {
    Preferences::SetInt("gold", 1);
    RunFrames();
    raise(SIGSTOP);
    _exit(0);
  }
  // WUNTRACED makes the wait return when the child stops; without it the parent would wait for an
  // end that never comes.
  waitpid(first, nullptr, WUNTRACED);
  EXPECT_FALSE(Preferences::Open());
  // Accepted in memory only: neither this change nor the Close may reach the file, which must
  // still say 1.
  Preferences::SetInt("gold", 2);
  Preferences::Close();

  kill(first, SIGKILL);
  // Waits until the killed process is really gone, and its locks with it, before opening again.
  waitpid(first, nullptr, 0);
  EXPECT_TRUE(Preferences::Open());
  EXPECT_EQ(Preferences::GetInt("gold"), 1);
}

// For files that no running store has open; the file must exist, since its content is taken
// without a check.
void ChangeBytes(const fs::path& file, const std::function<void(std::string&)>& change) {
  std::string bytes = *ReadFile(file);
  change(bytes);
  WriteFile(file, bytes);
}

TEST(Preferences, DamagedFileIsSetAsideUnchangedAndItsCopyLoaded) {
  // The damages run from plain rubbish to a single bit. The last turns the '4' (0x34) of "gems
  // 4200" into '0' (0x30), which leaves the database well formed with a wrong value, so a check of
  // its structure alone would miss it.
  const std::function<void(std::string&)> damages[] = {
      [](std::string& bytes) { bytes = "this was never a database"; },
      [](std::string& bytes) { bytes.resize(bytes.size() / 2); },
      [](std::string& bytes) { bytes.assign(bytes.size(), '\0'); },
      [](std::string& bytes) { bytes.clear(); },
      [](std::string& bytes) { bytes.replace(4096, 64, 64, '\x7f'); },
      [](std::string& bytes) { bytes[bytes.find("gems 4200") + 5] ^= 4; },
  };
  int number = 0;
  for (const auto& damage : damages) {
    Preferences::SetText("hero", "gems 4200");
    // Differs in each round, so a copy left over from an earlier round would be found out.
    Preferences::SetInt("life", ++number);
    Preferences::Close();
    ChangeBytes(File(), damage);
    const std::string bytes = *ReadFile(File());

    EXPECT_EQ(Preferences::Found().state, State::Restored) << number;
    EXPECT_EQ(Preferences::Found().time, kTestCalendar);
    EXPECT_TRUE(ReadFile(Preferences::Found().place) == bytes);
    Preferences::Close();
    // The second opening must find nothing wrong, which shows that the restored state was written
    // back as the file.
    EXPECT_EQ(Preferences::Found().state, State::Sound);
    EXPECT_EQ(Preferences::GetText("hero"), "gems 4200");
    EXPECT_EQ(Preferences::GetInt("life"), number);
  }
}

TEST(Preferences, LostCommitsAreNoticedAndTheNewestStateThatIsLeftLoaded) {
  LiveAndDie([] {
    for (int gold = 1; gold <= 20; ++gold) {
      Preferences::SetInt("gold", gold);
      // The only explicit copy is made at gold 1, so a later value can only come from commits
      // after it.
      if (gold == 1) Preferences::KeepCopy();
      RunFrames();
    }
  });
  // SQLite silently ignores the log from the first bad checksum on. The commits before the middle
  // must be used, giving more than 1, and the loss of the later ones must be reported, although
  // what is left reads as sound.
  ChangeBytes(File().string() + "-wal", [](std::string& bytes) { bytes[bytes.size() / 2] ^= 1; });
  EXPECT_EQ(Preferences::Found().state, State::Restored);
  EXPECT_THAT(Preferences::GetInt("gold"), testing::AllOf(testing::Gt(1), testing::Lt(20)));
}

TEST(Preferences, SinceTheLastCopyNeitherADamagedLogNorFileCostsMore) {
  for (const bool isLog : {true, false}) {
    LiveAndDie([&] {
      Preferences::SetInt("role", 1);
      Preferences::KeepCopy();
      RunFrames();
      for (int gold = 1; gold <= 20; ++gold) {
        Preferences::SetInt("gold", gold);
        RunFrames();
      }
    });
    // With the log spoilt and the copy gone, "role" can only come from the main file; in the other
    // round the main file is spoilt and the copy has to supply it. KeepCopy must therefore leave
    // the value in both places. The later gold may be lost.
    if (isLog) fs::remove(DataFolder() / "preferences.copy.db");
    WriteFile(isLog ? File().string() + "-wal" : File().string(), std::string(5000, 'x'));
    EXPECT_EQ(Preferences::Found().state, State::Restored);
    EXPECT_EQ(Preferences::GetInt("role"), 1);
    Preferences::Close();
    fs::remove_all(DataFolder());
  }
}

// As a database viewer does.
struct Reader {
  // sqlite3_open alone does not touch the file yet; the query makes the connection really use it.
  // It then stays open until the destructor.
  Reader() {
    sqlite3_open(File().c_str(), &database);
    sqlite3_exec(database, "SELECT * FROM preferences", nullptr, nullptr, nullptr);
  }
  ~Reader() { sqlite3_close(database); }

  sqlite3* database = nullptr;
};

TEST(Preferences, AProgramThatReadsTheFileIsWaitedForAndThenNamed) {
  Preferences::SetInt("gold", 7);
  Preferences::Close();
  std::optional<Reader> reader(std::in_place);
  // Lets go after 300 milliseconds, while the main thread is already waiting in GetInt. The main
  // thread leaves the reader alone until the join.
  std::thread hasty([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    reader.reset();
  });
  EXPECT_EQ(Preferences::GetInt("gold"), 7);
  hasty.join();
  Preferences::Close();

  // This time the reader stays, so the wait has to give up and name the cause. Once it is gone,
  // closing and opening again must find the value untouched.
  reader.emplace();
  EXPECT_EQ(Preferences::Found().cause, "存档正被其他程序使用");
  reader.reset();
  Preferences::Close();
  EXPECT_EQ(Preferences::GetInt("gold"), 7);
}

TEST(Preferences, WithFileAndCopyDamagedBothAreKeptAndItBeginsAnew) {
  Preferences::SetInt("gold", 1);
  Preferences::Close();
  WriteFile(File(), "one");
  WriteFile(DataFolder() / "preferences.copy.db", std::string(200, 'x'));
  EXPECT_EQ(Preferences::Found().state, State::Lost);
  // The copy is set aside under number 2 with its bytes unchanged, so it does not overwrite the
  // damaged main file.
  EXPECT_EQ(ReadFile(DataFolder() / "preferences.damaged-2.db"), std::string(200, 'x'));
  Preferences::Close();
  EXPECT_EQ(Preferences::Found().state, State::Sound);
}

TEST(Preferences, NoFlippedBitChangesAValue) {
  // Each key repeats a letter of its own, from 'a' to 't', so a value that ends up under another
  // key is noticed too.
  const auto textOf = [](int key) { return std::string(300, static_cast<char>('a' + key)); };
  for (int key = 0; key < 20; ++key) Preferences::SetText(std::to_string(key), textOf(key));
  Preferences::Close();
  const std::string sound = *ReadFile(File());
  const LogCatcher quiet;
  // The file's head says how it may be used: the long run tries all its bits, the short one those of its versions.
  std::vector<int> bits;
  // The short run covers bits 144 to 159, which are bytes 18 and 19; the long run covers bits 0 to
  // 895, the first 112 bytes.
  for (int bit = IsLongRun() ? 0 : 18 * 8; bit < (IsLongRun() ? 112 : 20) * 8; ++bit) bits.push_back(bit);
  for (int more = IsLongRun() ? 3000 : 30; more > 0; --more) bits.push_back(RandomInt(0, 8 * std::ssize(sound)));
  for (const int trial : bits) {
    std::string bytes = sound;
    // The shift binds more loosely than the remainder. Trial 147 gives byte 18 and bit 3, so the
    // mask is 8.
    bytes[trial / 8] ^= 1 << trial % 8;
    WriteFile(File(), bytes);
    fs::remove(DataFolder() / "preferences.count");
    // Whether the flipped bit is harmless or the copy has to step in, the values must be right,
    // and the store must take a new commit afterwards.
    for (int key = 0; key < 20; ++key) ASSERT_EQ(Preferences::GetText(std::to_string(key)), textOf(key)) << trial;
    Preferences::SetInt("trial", trial);
    ASSERT_TRUE(Preferences::Commit()) << trial;
    // Clears away the file that was set aside, or thousands of rounds would pile them up.
    if (Preferences::Found().state != State::Sound) fs::remove(Preferences::Found().place);
    Preferences::Close();
  }
}

TEST(Preferences, DeletedOrSpoiltDuringPlayItIsWrittenAnew) {
  const auto change = [] {
    Preferences::SetInt("changes", Preferences::GetInt("changes") + 1);
    RunFrames();
  };
  const auto remove = [] { fs::remove_all(DataFolder()); };
  const auto spoil = [] { WriteFile(File(), std::string(5000, 'x')); };
  // The number says how many changes must survive on top of the 10. In the case that ends with
  // "remove", no further change follows, so the store has to notice the missing file by itself.
  const std::pair<std::vector<std::function<void()>>, int> cases[] = {
      {{spoil, change}, 1}, {{change, remove, change}, 2}, {{change, remove}, 1}, {{remove}, 0}};
  for (const auto& [steps, changes] : cases) {
    Preferences::SetInt("changes", 10);
    Preferences::Close();
    LiveAndDie([&] {
      // Opens before the steps, so the values are in memory when the files vanish or are spoilt.
      Preferences::Open();
      for (const auto& step : steps) step();
      // Gives the store time to write the file again. The kill that follows allows no Close, so
      // the frames alone must have done it.
      RunSeconds(1.1f);
    });
    EXPECT_EQ(Preferences::Found().state, State::Sound);
    EXPECT_EQ(Preferences::GetInt("changes"), 10 + changes);
  }
}

TEST(Preferences, MissingAtTheStartItsCopyIsLoadedAndNoFileIsNamed) {
  Preferences::SetInt("gold", 7);
  Preferences::Close();
  fs::remove(File());
  EXPECT_EQ(Preferences::GetInt("gold"), 7);
  EXPECT_EQ(Preferences::Found().state, State::Restored);
  // No damaged file was set aside, so there is no place to name.
  EXPECT_EQ(Preferences::Found().place, "");
}

TEST(Preferences, ACopyIsNotGivenUpBecauseItOrTheFileIsOutOfReach) {
  const fs::path copy = DataFolder() / "preferences.copy.db", away = DataFolder() / "away";
  // The flag says whether a value is changed while the store is out of reach. Neither that change
  // nor a plain Close may replace the copy, the only place that still holds gold 7.
  for (const auto& [blocked, changes] : {std::pair(File(), true), {copy, true}, {File(), false}}) {
    Preferences::SetInt("gold", 7);
    Preferences::Close();
    fs::remove(File());
    if (blocked == copy) fs::rename(copy, away);
    // A folder under the file's name makes it impossible to open, which is neither missing nor
    // damaged and must be told apart from both.
    fs::create_directory(blocked);
    EXPECT_EQ(Preferences::Found().state, State::OutOfReach);
    fs::remove(blocked);
    if (blocked == copy) fs::rename(away, copy);
    if (changes) Preferences::SetInt("volume", 1);
    Preferences::Close();
    EXPECT_EQ(Preferences::GetInt("gold"), 7);
  }
}

void Allow(int folder, int files) {
  chmod(DataFolder().parent_path().c_str(), 0755);
  // The folder is opened up first, or its files could not be listed and changed; its final mode
  // comes last because mode 0 would lock out a caller without root rights. The parent folder must
  // let the other user of the test pass.
  chmod(DataFolder().c_str(), 0777);
  for (const auto& file : fs::directory_iterator(DataFolder())) chmod(file.path().c_str(), files);
  chmod(DataFolder().c_str(), folder);
}

TEST(Preferences, WithoutRightsTheTrueCauseIsNamedAndNothingLost) {
  // Read-only files can still be read after an orderly end, but not after a kill that left a log
  // behind: then gold reads as 0.
  const struct {
    int folder, files;
    bool wasKilled, isRead;
    const char* cause;
  } cases[] = {
      {0777, 0444, false, true, "存档是只读的"}, {0777, 0444, true, false, "存档是只读的"},
      {0555, 0666, false, true, "存档是只读的"}, {0777, 0, false, false, "没有访问权限"},
      {0777, 0, true, false, "没有访问权限"},    {0, 0666, false, false, "没有访问权限"},
  };
  int gold = 0;
  for (const auto& each : cases) {
    SCOPED_TRACE(++gold);
    LiveAndDie([&] {
      Preferences::SetInt("gold", gold);
      each.wasKilled ? RunFrames() : Preferences::Close();
    });
    if (!each.wasKilled) fs::remove(File().string() + "-wal");  // earlier versions left none
    Allow(each.folder, each.files);
    EXPECT_TRUE(RunInOwnProcess([&] {
      // Giving up root cannot be undone, which is why this runs in a process of its own. If the
      // user cannot be changed, the case passes without checking anything.
      if (getuid() == 0 && setuid(65534) != 0) return;  // nothing is forbidden to root
      EXPECT_EQ(Preferences::GetInt("gold"), each.isRead ? gold : 0);
      Preferences::SetInt("gold", -1);
      EXPECT_FALSE(Preferences::Commit());
      // If the values could be read, only the commit failed and its reason counts; otherwise the
      // opening itself failed and holds the cause.
      EXPECT_EQ(each.isRead ? Preferences::WhyFailing() : Preferences::Found().cause, each.cause);
    }));
    Allow(0777, 0666);
    EXPECT_EQ(Preferences::GetInt("gold"), gold);
    Preferences::Close();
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
  // No folder can be made beneath a plain file, not even by root, so this failure does not depend
  // on rights.
  setenv("EMBERVEIL_DATA", (plainFile / "data").c_str(), true);
  EXPECT_TRUE(Preferences::Open());
  ExpectOneNoticeAndNothingLost([&] { fs::remove(plainFile); });
}

TEST(Preferences, FullDiskLosesNothing) {
  fs::create_directories(DataFolder());
  // The mount happens in a private namespace, so the rest of the system does not see it. Without
  // the rights for that, the test is skipped.
  if (unshare(CLONE_NEWNS) != 0 || mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0 ||
      mount("small", DataFolder().c_str(), "tmpfs", 0, "size=256k") != 0) {
    GTEST_SKIP() << "no small disk can be mounted here";
  }
  const AtExit unmount([] { umount2(DataFolder().c_str(), MNT_DETACH); });
  LiveAndDie([] {
    Preferences::SetInt("old", 5);
    RunFrames();
  });
  // 300,000 bytes exceed the 262,144 of the small disk: the failing append is what fills it up.
  EXPECT_THROW(AppendToFile(DataFolder() / "filler", std::string(300'000, 'x')), Failure);
  EXPECT_EQ(Preferences::GetInt("old"), 5);
  ExpectOneNoticeAndNothingLost([] { fs::remove(DataFolder() / "filler"); });
  EXPECT_EQ(Preferences::GetInt("old"), 5);
}

// Over what an earlier game has left there, as a file manager does it.
TEST(Preferences, AFolderThatIsCopiedWholeToAnotherComputerWorksThere) {
  const std::string here = DataFolder(), there = here + "-there";
  const auto play = [](const std::string& folder, const char* hero, bool isKilled) {
    LiveAndDie([&] {
      setenv("EMBERVEIL_DATA", folder.c_str(), true);
      for (int frame = 0; frame < 20; ++frame) {
        Preferences::SetInt(hero, frame);
        RunFrames();
      }
      if (!isKilled) Preferences::Close();
    });
  };
  // Four combinations of an orderly end and a kill on either side. Copying overwrites files of the
  // same name but leaves those that exist only there, such as a log from a kill. That log must not
  // be applied to the copied database: "yunlan" must read 19, the last frame, and "other" must be
  // gone.
  for (const bool isKilledHere : {false, true}) {
    for (const bool isKilledThere : {false, true}) {
      fs::remove_all(here);
      fs::remove_all(there);
      play(here, "yunlan", isKilledHere);
      play(there, "other", isKilledThere);
      fs::copy(here, there, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
      // The changed environment and the opened store vanish with this process, so the next
      // combination starts afresh.
      EXPECT_TRUE(RunInOwnProcess([&] {
        setenv("EMBERVEIL_DATA", there.c_str(), true);
        EXPECT_EQ(Preferences::GetInt("yunlan"), 19) << isKilledHere << isKilledThere;
        EXPECT_FALSE(Preferences::Has("other"));
        EXPECT_EQ(Preferences::Found().state, State::Sound) << Preferences::Found().cause;
      }));
    }
  }
}

TEST(Preferences, FileThatWasOutOfReachAtTheStartIsNeverOverwritten) {
  Preferences::SetInt("gold", 900);
  Preferences::Close();
  const fs::path away = DataFolder().string() + "-away";
  fs::rename(DataFolder(), away);
  // A plain file where the folder should be puts the store out of reach, so the next line opens it
  // without having seen the 900.
  WriteFile(DataFolder(), "");
  Preferences::SetInt("gold", 0);
  fs::remove(DataFolder());
  fs::rename(away, DataFolder());
  // The real file is back by now, but its content was never read. Both the Commit and the Close
  // must leave it alone, or the 0 would replace 900.
  EXPECT_FALSE(Preferences::Commit());
  Preferences::Close();
  EXPECT_EQ(Preferences::GetInt("gold"), 900);
}

}  // namespace
}  // namespace ember
