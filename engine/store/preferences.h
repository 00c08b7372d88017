// Whole numbers, floats and texts by key. They live in memory and in one file of the data folder; all changes of a
// frame are written in one transaction at its end, so they are on disk together or not at all. The file is opened by
// the first use. While it cannot be written everything stays in memory, and is tried again once a second.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/handlers.h"

namespace ember {

// What the start found of the file.
struct FoundSave {
  // Restored: it was damaged, and an older state was loaded. Lost: there was none. OutOfReach: it cannot be read.
  enum class State { Sound, Restored, Lost, OutOfReach };

  State state = State::Sound;
  std::string cause;
  std::filesystem::path place;  // where the damaged file was put, if anywhere; out of reach: its folder
  int64_t time = 0;             // of the restored state
};

class Preferences {
 public:
  // False when another running game has the data folder: then nothing is read or written. The lock ends with the
  // process. A folder that cannot be written is no reason for false, but makes the commits fail.
  static bool Open();
  // Commits, keeps a copy, gives up the folder and forgets all values; the next use opens the file again. Handlers and
  // hold stay.
  static void Close();

  static bool Has(std::string_view key);
  // The default for a missing key, and for a value of another kind.
  static int GetInt(std::string_view key, int otherwise = 0);
  static float GetFloat(std::string_view key, float otherwise = 0);
  static std::string GetText(std::string_view key, std::string_view otherwise = {});

  // A refused value (a text above the limit, a float that is no number) throws, and the old one stays.
  static void SetInt(std::string_view key, int value);
  static void SetFloat(std::string_view key, float value);
  static void SetText(std::string_view key, std::string value);
  static void Remove(std::string_view key);
  // 16 MB unless set.
  static void LimitTexts(size_t mostBytes);

  // The end of a frame commits nothing while this holds: for an action that takes several frames. A commit that
  // cannot wait calls `finishNow` first.
  static void HoldCommitsWhile(std::function<bool()> isBusy, std::function<void()> finishNow = {});
  // Now, whatever holds it back: on pause and quit. Answers whether all changes are on disk.
  static bool Commit();
  static bool HasUnwrittenChanges();
  // Soon: empties the file's log and keeps a copy, so that a later damage costs little. A thread of its own waits for
  // the disk, and only a commit that comes meanwhile waits for the thread.
  static void KeepCopy();

  // Told of a failed commit, and not again until one has succeeded.
  static Handlers<>& OnCommitFailed();
  // From a failed commit to the next that succeeds.
  static bool IsFailing();
  // In the player's words; empty while it is not.
  static std::string WhyFailing();

  static FoundSave Found();
  // Keeps the file under another name, which it gives, and forgets all values.
  static std::filesystem::path BeginAnew();
};

}  // namespace ember
