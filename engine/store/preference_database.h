// The form of a preferences file: one SQLite table of keys, values and their checksums.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <variant>

#include "engine/base/failure.h"

struct sqlite3;
struct sqlite3_stmt;

namespace ember {

using PreferenceValue = std::variant<int, float, std::string>;
using PreferenceValues = std::map<std::string, PreferenceValue, std::less<>>;
using PreferenceKeys = std::set<std::string, std::less<>>;

// Which commit of a file's life, and when by the calendar.
struct CommitStamp {
  int64_t number = 0;
  int64_t time = 0;
};

struct StoredPreferences {
  PreferenceValues values;
  CommitStamp stamp;
};

// The file's content is wrong. Any other Failure says, in the player's words, why the file is out of reach.
struct Damage : Failure {
  using Failure::Failure;
};

std::filesystem::path LogOf(const std::filesystem::path& file);
// In doubt it is there.
bool MayExist(const std::filesystem::path& file);
// Whether its log may hold anything.
bool HasLog(const std::filesystem::path& file);
// For an errno.
std::string CauseText(int error);

class PreferenceDatabase {
 public:
  enum class Use { Reading, ManyCommits, OneCommit };

  // Leaves the file as it is, and waits up to two seconds for another program that uses it. One of the first version
  // has no checksums.
  static StoredPreferences Read(const std::filesystem::path& file);

  PreferenceDatabase(const std::filesystem::path& file, Use use);
  // Each is one transaction. The first must come before the second; that removes the keys without a value.
  void WriteAll(const PreferenceValues& values, CommitStamp stamp);
  void Write(const PreferenceValues& values, const PreferenceKeys& keys, CommitStamp stamp);
  // Brings all that lies in the log into the file.
  void EmptyLog() { Run("PRAGMA wal_checkpoint(TRUNCATE)"); }

 private:
  using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

  void Run(const char* sql);
  Statement Prepare(const char* sql);
  // Answers whether it brought a row.
  bool Step(const Statement& statement);
  int Check(int result) const;
  void Store(const Statement& insert, const std::string& key, const PreferenceValue& value);
  void Commit(const Statement& insert, CommitStamp stamp);

  std::unique_ptr<sqlite3, int (*)(sqlite3*)> handle_;
};

}  // namespace ember
