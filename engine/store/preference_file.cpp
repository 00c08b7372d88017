// A copy is kept from each start that finds the file sound, from each clean end, and whenever the game asks for one. A
// file that has lost its last commits looks sound by itself, so their number is also noted beside it.
#include "engine/store/preference_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/time/clock.h"

namespace ember {

namespace fs = std::filesystem;
using Use = PreferenceDatabase::Use;

PreferenceFile::PreferenceFile(fs::path folder) : file_(folder / "preferences.db") {}

PreferenceFile::~PreferenceFile() { Unlock(); }

// The lock lies on the folder itself, which needs no room on the disk.
void PreferenceFile::Lock() {
  if (lockedFolder_ >= 0) return;
  std::error_code error;
  fs::create_directories(file_.parent_path(), error);
  const int folder = open(file_.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) throw Failure(CauseText(error ? error.value() : errno));
  takenByAnother_ = flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  if (takenByAnother_) {
    close(folder);
    Fail("游戏已经在运行");
  }
  lockedFolder_ = folder;
}

void PreferenceFile::Unlock() {
  database_.reset();
  if (lockedFolder_ >= 0) close(std::exchange(lockedFolder_, -1));
}

PreferenceValues PreferenceFile::Read() {
  try {
    Lock();
    StoredPreferences stored = ReadOrRecover();
    stamp_ = stored.stamp;
    if (found_.state == FoundSave::State::Sound) {
      KeepCopy(stored.values);
    } else {
      Guarded("存档无法写入", [&] { Write(stored.values, {}); });
    }
    return std::move(stored.values);
  } catch (const std::exception& failure) {
    if (takenByAnother_) return {};
    LogError("无法读取存档 {}：{}", file_.string(), failure.what());
    if (MayExist(file_) || MayExist(CopyFile()))
      found_ = {.state = FoundSave::State::OutOfReach, .cause = failure.what(), .place = file_.parent_path()};
    return {};
  }
}

StoredPreferences PreferenceFile::ReadOrRecover() {
  StoredPreferences stored;
  try {
    if (MayExist(file_)) stored = PreferenceDatabase::Read(file_);
  } catch (const Damage& damage) {
    return Recover({}, damage.what());
  }
  const double noted = TryParseDouble(Trim(ReadFile(CountFile()).value_or(""))).value_or(0);
  const bool isEmptied = stored.stamp.number == 0 && stored.values.empty() && MayExist(CopyFile());
  if (stored.stamp.number < noted || isEmptied) return Recover(std::move(stored), "最近的进度已丢失");
  content_ = Content::Ours;
  return stored;
}

// Gives the newer of the copy and of what is left of the file. A copy that is out of reach throws, and nothing is
// moved.
StoredPreferences PreferenceFile::Recover(StoredPreferences rest, const std::string& damage) {
  LogError("存档文件 {} 已损坏：{}", file_.string(), damage);
  StoredPreferences copy;
  bool isCopyDamaged = false;
  try {
    if (MayExist(CopyFile())) copy = PreferenceDatabase::Read(CopyFile());
  } catch (const Damage&) {
    isCopyDamaged = true;
  }
  content_ = Content::Damaged;
  found_ = {.state = FoundSave::State::Lost, .cause = damage};
  if (MayExist(file_) || HasLog(file_)) Guarded("无法另存损坏的存档", [&] { found_.place = SetAside(); });
  if (isCopyDamaged) {
    Guarded("无法另存损坏的备份", [&] {
      const fs::path aside = FreePlaceAside();
      fs::rename(CopyFile(), aside);
      if (found_.place.empty()) found_.place = aside;
    });
  }
  if (!copy.values.empty() && copy.stamp.number >= rest.stamp.number) rest = std::move(copy);
  if (!rest.values.empty()) found_.state = FoundSave::State::Restored;
  found_.time = rest.stamp.time;
  return rest;
}

fs::path PreferenceFile::FreePlaceAside() const {
  for (int number = 1;; ++number) {
    const fs::path aside = file_.parent_path() / fmt::format("preferences.damaged-{}.db", number);
    if (!fs::exists(aside) && !fs::exists(LogOf(aside))) return aside;
  }
}

fs::path PreferenceFile::SetAside() {
  database_.reset();
  const fs::path aside = FreePlaceAside();
  if (HasLog(file_)) fs::rename(LogOf(file_), LogOf(aside));
  if (MayExist(file_)) fs::rename(file_, aside);
  content_ = Content::Ours;
  needsAllValues_ = true;
  LogWarning("损坏的存档已另存为 {}", aside.string());
  return aside;
}

// Under another name until it is whole.
void PreferenceFile::KeepCopy(const PreferenceValues& values) const {
  if (content_ != Content::Ours || values.empty()) return;
  const fs::path growing = CopyFile().string() + ".new";
  std::error_code ignored;
  fs::remove(growing, ignored);
  try {
    const int64_t time = stamp_.time != 0 ? stamp_.time : Clock::CalendarSeconds();
    PreferenceDatabase(growing, Use::OneCommit).WriteAll(values, {stamp_.number, time});
    fs::rename(growing, CopyFile());
  } catch (const std::exception& failure) {
    LogMessage("no copy of the preferences was kept: {}", failure.what());
    fs::remove(growing, ignored);
  }
}

void PreferenceFile::EmptyLog() const {
  try {
    if (database_) database_->EmptyLog();
  } catch (const std::exception& failure) {
    LogMessage("the log of the preferences was not emptied: {}", failure.what());
  }
}

// In place and without waiting for the disk. A number that is missing or too low does no harm.
void PreferenceFile::NoteCount() const {
  const int count = open(CountFile().c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0644);
  if (count < 0) return;
  const std::string text = fmt::format("{:20}", stamp_.number);
  std::ignore = write(count, text.data(), text.size());
  close(count);
}

bool PreferenceFile::IsGone() const {
  if (database_) return !MayExist(file_) || !MayExist(LogOf(file_));
  return content_ == Content::Ours && stamp_.number > 0 && !MayExist(file_);
}

void PreferenceFile::Connect() {
  Lock();
  if (content_ == Content::Unknown && (MayExist(file_) || MayExist(CopyFile()))) Fail("启动时未能读取存档，不会覆盖它");
  if (!MayExist(file_)) {
    content_ = Content::Ours;
    needsAllValues_ = true;
    std::error_code ignored;
    fs::remove(LogOf(file_), ignored);
  }
  if (content_ == Content::Damaged) SetAside();
  database_ = std::make_unique<PreferenceDatabase>(file_, Use::ManyCommits);
}

void PreferenceFile::Write(const PreferenceValues& values, const PreferenceKeys& keys) {
  try {
    Commit(values, keys);
  } catch (const Damage& damage) {
    // Memory holds everything, so a new file loses nothing.
    LogError("存档文件 {} 已损坏：{}", file_.string(), damage.what());
    content_ = Content::Damaged;
    Commit(values, keys);
  }
}

void PreferenceFile::Commit(const PreferenceValues& values, const PreferenceKeys& keys) {
  try {
    if (IsGone()) {
      Unlock();  // the folder may be gone too
      needsAllValues_ = true;
    }
    if (!database_) Connect();
    const CommitStamp next{stamp_.number + 1, Clock::CalendarSeconds()};
    needsAllValues_ ? database_->WriteAll(values, next) : database_->Write(values, keys, next);
    stamp_ = next;
    needsAllValues_ = false;
    NoteCount();
  } catch (...) {
    database_.reset();  // rolls back, and gives the room of the log back to the disk
    throw;
  }
}

}  // namespace ember
