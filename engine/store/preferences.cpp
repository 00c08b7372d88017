/*
 * Keeps the preferences as a map in memory and carries its changes to a PreferenceFile. Setters
 * alter the map and note the key; the hook at the end of a frame, or a direct Commit, writes the
 * noted keys and forgets them only once the write has succeeded. A wanted copy follows such a
 * commit on a thread of its own, and a write waits for that thread first. Limit, hold and handlers
 * lie outside the opened state, so they outlive Close.
 */
#include "engine/store/preferences.h"

#include <cmath>
#include <future>
#include <optional>
#include <utility>

#include "engine/base/files.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/store/preference_file.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

constexpr double kSecondsToRetry = 1;

// From Open to Close.
struct Opened {
  PreferenceFile file{DataFolder()};
  PreferenceValues values = file.Read();
  PreferenceKeys changed;
  double triedAt = Clock::Steady();    // the last commit
  std::optional<std::string> failure;  // of that
  bool wantsCopy = false;
  std::future<void> copying;  // last, so that its end is awaited first

  // For whoever writes.
  PreferenceFile& FreeFile() {
    if (copying.valid()) copying.wait();
    return file;
  }
};

struct Store {
  std::unique_ptr<Opened> opened;
  size_t mostTextBytes = 16 << 20;
  std::function<bool()> isBusy;
  std::function<void()> finishNow;
  Handlers<> commitFailed;
};

Opened& Current() {
  std::unique_ptr<Opened>& opened = Immortal<Store>().opened;
  if (!opened) opened = std::make_unique<Opened>();
  return *opened;
}

template <class T>
const T* Find(std::string_view key) {
  const auto entry = Current().values.find(key);
  return entry == Current().values.end() ? nullptr : std::get_if<T>(&entry->second);
}

template <class T>
void Set(std::string_view key, T value) {
  // A value of another type is not found as T, so an int 1 replaced by the float 1 counts as a
  // change.
  if (const T* old = Find<T>(key); old && *old == value) return;
  Current().changed.emplace(key);
  Current().values.insert_or_assign(std::string(key), std::move(value));
}

void StartCopying(Opened& opened) {
  opened.wantsCopy = false;
  // The thread gets its own copy of the values, so the game may go on changing them, but it shares
  // the file. FreeFile runs here, before the thread starts, and waits out an earlier copy.
  opened.copying = std::async(std::launch::async, [&file = opened.FreeFile(), values = opened.values] {
    file.EmptyLog();
    file.KeepCopy(values);
  });
}

bool IsHeldBack() { return Immortal<Store>().isBusy && Immortal<Store>().isBusy(); }

// Also without changes, once a second: the file may have been deleted.
void CommitAtEndOfFrame() {
  const std::unique_ptr<Opened>& opened = Immortal<Store>().opened;
  if (!opened) return;
  // While commits fail, changes no longer make it urgent: after a failure at 10.0 seconds the next
  // try comes at 11.0, not in the next frame.
  const bool isUrgent = (!opened->changed.empty() || opened->wantsCopy) && !opened->failure;
  if (!isUrgent && Clock::Steady() < opened->triedAt + kSecondsToRetry) return;
  // The hold is asked before Commit, which would itself call finishNow rather than wait.
  if (!IsHeldBack() && Preferences::Commit() && opened->wantsCopy) StartCopying(*opened);
}

const FrameWork kCommit(Phase::Preferences, &CommitAtEndOfFrame);

}  // namespace

bool Preferences::Open() { return !Current().file.IsTakenByAnother(); }

void Preferences::Close() {
  // Commit also answers true when nothing was opened; without the second test Current would open
  // the file just to close it.
  if (Commit() && Immortal<Store>().opened) Current().FreeFile().KeepCopy(Current().values);
  Immortal<Store>().opened.reset();
}

bool Preferences::Has(std::string_view key) { return Current().values.contains(key); }

int Preferences::GetInt(std::string_view key, int otherwise) {
  const int* value = Find<int>(key);
  return value ? *value : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) {
  const float* value = Find<float>(key);
  return value ? *value : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
  const std::string* value = Find<std::string>(key);
  return value ? *value : std::string(otherwise);
}

void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }

void Preferences::SetFloat(std::string_view key, float value) {
  if (std::isnan(value)) Fail("the preference {} is refused: it is no number", key);
  Set(key, value);
}

void Preferences::SetText(std::string_view key, std::string value) {
  if (value.size() > Immortal<Store>().mostTextBytes) Fail("the preference {} is refused: it is too long", key);
  Set(key, std::move(value));
}

void Preferences::Remove(std::string_view key) {
  // The key stays noted without a value, which tells the file to delete it; a key that was not
  // there notes nothing.
  if (Current().values.erase(std::string(key)) > 0) Current().changed.emplace(key);
}

void Preferences::LimitTexts(size_t mostBytes) { Immortal<Store>().mostTextBytes = mostBytes; }

void Preferences::HoldCommitsWhile(std::function<bool()> isBusy, std::function<void()> finishNow) {
  Immortal<Store>().isBusy = std::move(isBusy);
  Immortal<Store>().finishNow = std::move(finishNow);
}

bool Preferences::Commit() {
  // Comes before the look at the changes, since finishNow may still set values that belong to this
  // commit.
  if (const auto finishNow = Immortal<Store>().finishNow; finishNow && IsHeldBack()) Guarded("commit", finishNow);
  if (!Immortal<Store>().opened) return true;
  Opened& opened = Current();
  opened.triedAt = Clock::Steady();
  if (opened.changed.empty() && !opened.failure && !opened.file.IsGone()) return true;
  try {
    opened.FreeFile().Write(opened.values, opened.changed);
  } catch (const std::exception& failure) {
    // Stores the newest reason and gives the one before; if there was one, the handlers have
    // already been told.
    if (std::exchange(opened.failure, failure.what())) return false;
    LogError("存档无法写入：{}", failure.what());
    OnCommitFailed().Raise("failed commit");
    return false;
  }
  opened.changed.clear();
  opened.failure.reset();
  return true;
}

bool Preferences::HasUnwrittenChanges() { return Immortal<Store>().opened && !Current().changed.empty(); }

void Preferences::KeepCopy() { Current().wantsCopy = true; }

Handlers<>& Preferences::OnCommitFailed() { return Immortal<Store>().commitFailed; }

bool Preferences::IsFailing() { return Current().failure.has_value(); }

std::string Preferences::WhyFailing() { return Current().failure.value_or(""); }

FoundSave Preferences::Found() { return Current().file.Found(); }

std::filesystem::path Preferences::BeginAnew() {
  // The last changes go into the old file before it is moved. If SetAside throws, the values are
  // still in memory, as they are cleared only after it.
  Commit();
  Opened& opened = Current();
  const std::filesystem::path aside = opened.FreeFile().SetAside();
  opened.values.clear();
  opened.changed.clear();
  opened.file.Write({}, {});
  return aside;
}

}  // namespace ember
