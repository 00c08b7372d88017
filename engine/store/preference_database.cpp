// Commits go to a write-ahead log without waiting for the disk, so they cost a frame almost nothing; a killed process
// loses none of them, and a power cut at most the last ones, each whole.
#include "engine/store/preference_database.h"

#include <sqlite3.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/base/files.h"
#include "engine/base/hash.h"
#include "engine/base/number.h"
#include "engine/base/text.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

constexpr const char* kStampKey = "$commit";
constexpr int kMostMillisecondsToWait = 2000;
constexpr const char* kInsert = "INSERT OR REPLACE INTO preferences VALUES (?1, ?2, ?3)";

std::string AddressOf(const fs::path& file) {
  return "file:" + Replace(Replace(Replace(fs::absolute(file).string(), "%", "%25"), "?", "%3f"), "#", "%23");
}

int64_t ChecksumOf(const std::string& key, const PreferenceValue& value) {
  const std::string text =
      std::visit([&](const auto& own) { return fmt::format("{} {} {}", key, value.index(), own); }, value);
  return static_cast<int64_t>(Hash(text));
}

std::string TextAt(sqlite3_stmt* row, int column) {
  const auto* bytes = static_cast<const char*>(sqlite3_column_blob(row, column));
  return bytes ? std::string(bytes, sqlite3_column_bytes(row, column)) : "";
}

PreferenceValue ValueAt(sqlite3_stmt* row, int column) {
  switch (sqlite3_column_type(row, column)) {
    case SQLITE_INTEGER: return sqlite3_column_int(row, column);
    case SQLITE_FLOAT: return static_cast<float>(sqlite3_column_double(row, column));
    default: return TextAt(row, column);
  }
}

int Bind(sqlite3_stmt* statement, int place, int number) { return sqlite3_bind_int(statement, place, number); }
int Bind(sqlite3_stmt* statement, int place, float number) { return sqlite3_bind_double(statement, place, number); }
int Bind(sqlite3_stmt* statement, int place, const std::string& text) {
  return sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
}

CommitStamp TakeStamp(PreferenceValues& values) {
  const auto entry = values.extract(kStampKey);
  if (!entry) return {};
  const std::vector<std::string> numbers = Words(std::get<std::string>(entry.mapped()));
  return {ParseLong(numbers.at(0)), ParseLong(numbers.at(1))};
}

// The one damage that reading does not show: the file claims a later format, which may be read but never written.
bool ForbidsWriting(const fs::path& file) {
  constexpr size_t kWriteVersionAt = 18;
  const std::string bytes = ReadFile(file).value_or("");
  return bytes.size() > kWriteVersionAt && static_cast<uint8_t>(bytes[kWriteVersionAt]) > 2;
}

// The library would open it for reading only, and fail later with a cause that says nothing.
void ExpectWritable(const fs::path& file) {
  if (access(file.c_str(), R_OK) != 0 && errno != ENOENT) throw Failure(CauseText(errno));
  if (access(file.c_str(), W_OK) != 0 && errno != ENOENT) throw Failure(CauseText(EROFS));
}

}  // namespace

fs::path LogOf(const fs::path& file) { return file.string() + "-wal"; }

bool MayExist(const fs::path& file) {
  std::error_code unknown;
  return fs::status(file, unknown).type() != fs::file_type::not_found;
}

bool HasLog(const fs::path& file) {
  std::error_code unknown;
  return MayExist(LogOf(file)) && fs::file_size(LogOf(file), unknown) != 0;
}

std::string CauseText(int error) {
  switch (error) {
    case EACCES:
    case EPERM: return "没有访问权限";
    case EROFS: return "存档是只读的";
    case ENOSPC:
    case EDQUOT:
    case EFBIG: return "磁盘已满";
    case ENOTDIR: return "存档的位置不是文件夹";
    default: return fmt::format("读写出错（{}）", std::strerror(error));
  }
}

PreferenceDatabase::PreferenceDatabase(const fs::path& file, Use use) : handle_(nullptr, &sqlite3_close) {
  // Without a log the file is complete, and is read also where nothing can be written.
  const bool readsAsItIs = use == Use::Reading && !HasLog(file) && access(LogOf(file).c_str(), W_OK) != 0;
  if (!readsAsItIs) {
    ExpectWritable(file);
    ExpectWritable(LogOf(file));
  }
  const int flags = SQLITE_OPEN_URI | SQLITE_OPEN_READWRITE | (use == Use::Reading ? 0 : SQLITE_OPEN_CREATE);
  sqlite3* opened = nullptr;
  const int result =
      sqlite3_open_v2((AddressOf(file) + (readsAsItIs ? "?immutable=1" : "")).c_str(), &opened, flags, nullptr);
  handle_.reset(opened);
  Check(result);
  // The folder is ours alone, so the log needs no shared memory, which a full disk could not give.
  Run("PRAGMA locking_mode = EXCLUSIVE");
  if (use == Use::Reading) {
    sqlite3_db_config(opened, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    sqlite3_busy_timeout(opened, kMostMillisecondsToWait);
  }
  if (use == Use::ManyCommits) {
    // At the end an empty log stays: when the folder is copied over another, it replaces a log that is left there.
    int stays = 1;
    sqlite3_file_control(opened, nullptr, SQLITE_FCNTL_PERSIST_WAL, &stays);
    Run("PRAGMA synchronous = NORMAL; PRAGMA journal_mode = WAL; PRAGMA journal_size_limit = 0");
  }
  if (use == Use::OneCommit) Run("PRAGMA journal_mode = OFF");
}

void PreferenceDatabase::Run(const char* sql) { Check(sqlite3_exec(handle_.get(), sql, nullptr, nullptr, nullptr)); }

PreferenceDatabase::Statement PreferenceDatabase::Prepare(const char* sql) {
  sqlite3_stmt* statement = nullptr;
  Check(sqlite3_prepare_v2(handle_.get(), sql, -1, &statement, nullptr));
  return {statement, &sqlite3_finalize};
}

bool PreferenceDatabase::Step(const Statement& statement) { return Check(sqlite3_step(statement.get())) == SQLITE_ROW; }

int PreferenceDatabase::Check(int result) const {
  if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return result;
  // Our statements are right, so a general error means that the file's tables or format are not.
  const bool damaged = result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR;
  if (damaged) throw Damage(sqlite3_errmsg(handle_.get()));
  if (result == SQLITE_BUSY) throw Failure("存档正被其他程序使用");
  if (result == SQLITE_FULL) throw Failure(CauseText(ENOSPC));
  if (result == SQLITE_READONLY) throw Failure(CauseText(EROFS));
  const int noted = sqlite3_system_errno(handle_.get());  // not after a commit
  throw Failure(CauseText(noted != 0 ? noted : errno));
}

StoredPreferences PreferenceDatabase::Read(const fs::path& file) {
  if (ForbidsWriting(file)) throw Damage("文件头有误");
  PreferenceDatabase database(file, Use::Reading);
  const Statement check = database.Prepare("PRAGMA integrity_check(1)");
  if (!database.Step(check) || TextAt(check.get(), 0) != "ok") throw Damage("内容前后不一致");

  StoredPreferences stored;
  if (!database.Step(database.Prepare("SELECT 1 FROM sqlite_schema"))) return stored;
  const Statement rows = database.Prepare("SELECT * FROM preferences");
  while (database.Step(rows)) {
    const std::string key = TextAt(rows.get(), 0);
    const PreferenceValue& value = stored.values[key] = ValueAt(rows.get(), 1);
    const bool hasChecksum = sqlite3_column_count(rows.get()) > 2;
    if (hasChecksum && sqlite3_column_int64(rows.get(), 2) != ChecksumOf(key, value)) throw Damage("校验和不符");
  }
  stored.stamp = TakeStamp(stored.values);
  return stored;
}

void PreferenceDatabase::Store(const Statement& insert, const std::string& key, const PreferenceValue& value) {
  Check(Bind(insert.get(), 1, key));
  Check(std::visit([&](const auto& own) { return Bind(insert.get(), 2, own); }, value));
  Check(sqlite3_bind_int64(insert.get(), 3, ChecksumOf(key, value)));
  Step(insert);
  sqlite3_reset(insert.get());
}

void PreferenceDatabase::Commit(const Statement& insert, CommitStamp stamp) {
  Store(insert, kStampKey, fmt::format("{} {}", stamp.number, stamp.time));
  Run("COMMIT");
}

void PreferenceDatabase::WriteAll(const PreferenceValues& values, CommitStamp stamp) {
  Run("BEGIN; DROP TABLE IF EXISTS preferences; CREATE TABLE preferences (key TEXT PRIMARY KEY, value, checksum)");
  const Statement insert = Prepare(kInsert);
  for (const auto& [key, value] : values) Store(insert, key, value);
  Commit(insert, stamp);
}

void PreferenceDatabase::Write(const PreferenceValues& values, const PreferenceKeys& keys, CommitStamp stamp) {
  Run("BEGIN");
  const Statement insert = Prepare(kInsert), remove = Prepare("DELETE FROM preferences WHERE key = ?1");
  for (const std::string& key : keys) {
    if (const auto entry = values.find(key); entry != values.end()) {
      Store(insert, key, entry->second);
      continue;
    }
    Check(Bind(remove.get(), 1, key));
    Step(remove);
    sqlite3_reset(remove.get());
  }
  Commit(insert, stamp);
}

}  // namespace ember
