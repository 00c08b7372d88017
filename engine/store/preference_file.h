// The inside of the preferences: their SQLite file, and the lock on its folder.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <variant>

namespace ember {

using PreferenceValue = std::variant<int, float, std::string>;
using PreferenceValues = std::map<std::string, PreferenceValue, std::less<>>;
using PreferenceKeys = std::set<std::string, std::less<>>;

class Database;

// A file that could not be read is never written: a damaged one is first set aside, any other is left alone.
class PreferenceFile {
 public:
  explicit PreferenceFile(std::filesystem::path folder);
  ~PreferenceFile();

  // What cannot be read is logged and gives no values.
  PreferenceValues Read();
  // Stores these keys, and removes those without a value, in one transaction. Throws with a reason for the player.
  void Write(const PreferenceValues& values, const PreferenceKeys& keys);

  bool IsTakenByAnother() const { return takenByAnother_; }
  bool WasDamaged() const { return wasDamaged_; }

 private:
  enum class Content { Unknown, Damaged, Ours };

  void Lock();
  void SetAside();
  void Connect();

  std::filesystem::path file_;
  int lockedFolder_ = -1;
  bool takenByAnother_ = false;
  bool wasDamaged_ = false;
  Content content_ = Content::Unknown;
  bool needsAllValues_ = false;
  std::unique_ptr<Database> database_;
};

}  // namespace ember
