// The inside of the preferences: their file, its copy, and the lock on their folder.
#pragma once

#include <filesystem>
#include <memory>

#include "engine/store/preference_database.h"
#include "engine/store/preferences.h"

namespace ember {

// A file that could not be read is never written: a damaged one is first set aside, any other is left alone.
class PreferenceFile {
 public:
  explicit PreferenceFile(std::filesystem::path folder);
  ~PreferenceFile();

  // In place of a damaged file it gives the copy. What cannot be read is logged and gives no values.
  PreferenceValues Read();
  // Stores these keys, and removes those without a value, in one transaction. Throws with a reason for the player.
  void Write(const PreferenceValues& values, const PreferenceKeys& keys);
  // Of values that are on disk.
  void KeepCopy(const PreferenceValues& values) const;
  // Does no harm when it fails.
  void EmptyLog() const;
  // Gives the file's new place. The next write makes a new one.
  std::filesystem::path SetAside();

  bool IsTakenByAnother() const { return takenByAnother_; }
  // Somebody has deleted it since it was read or written.
  bool IsGone() const;
  const FoundSave& Found() const { return found_; }

 private:
  enum class Content { Unknown, Damaged, Ours };

  void Lock();
  void Unlock();
  void Connect();
  void Commit(const PreferenceValues& values, const PreferenceKeys& keys);
  StoredPreferences ReadOrRecover();
  StoredPreferences Recover(StoredPreferences rest, const std::string& damage);
  std::filesystem::path CopyFile() const { return file_.parent_path() / "preferences.copy.db"; }
  std::filesystem::path CountFile() const { return file_.parent_path() / "preferences.count"; }
  std::filesystem::path FreePlaceAside() const;
  void NoteCount() const;

  std::filesystem::path file_;
  int lockedFolder_ = -1;
  bool takenByAnother_ = false;
  FoundSave found_;
  Content content_ = Content::Unknown;
  CommitStamp stamp_;
  bool needsAllValues_ = true;
  std::unique_ptr<PreferenceDatabase> database_;
};

}  // namespace ember
