// One table of keys and values. Commits go to a write-ahead log without waiting for the disk, so they cost a frame
// almost nothing; a killed process loses none of them, and a power cut at most the last ones, each whole.
#include "engine/store/preference_file.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

struct Damage : Failure {
  using Failure::Failure;
};

// In doubt it is there.
bool Exists(const fs::path& file) {
  std::error_code unknown;
  return fs::status(file, unknown).type() != fs::file_type::not_found;
}

fs::path LogOf(const fs::path& file) { return file.string() + "-wal"; }

std::string AddressOf(const fs::path& file) {
  return "file:" + Replace(Replace(Replace(fs::absolute(file).string(), "%", "%25"), "?", "%3f"), "#", "%23");
}

}  // namespace

class Database {
 public:
  using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;

  Database(const std::string& address, int flags) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open_v2(address.c_str(), &opened, flags | SQLITE_OPEN_URI, nullptr);
    handle_.reset(opened);
    Check(result);
    // The folder is ours alone, so the log needs no shared memory, which a full disk could not give.
    Run("PRAGMA locking_mode = EXCLUSIVE");
  }

  void LeaveUntouchedOnClose() { sqlite3_db_config(handle_.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr); }
  void Run(const char* sql) { Check(sqlite3_exec(handle_.get(), sql, nullptr, nullptr, nullptr)); }
  Statement Prepare(const char* sql) {
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(handle_.get(), sql, -1, &statement, nullptr));
    return {statement, &sqlite3_finalize};
  }
  // Answers whether it brought a row.
  bool Step(const Statement& statement) { return Check(sqlite3_step(statement.get())) == SQLITE_ROW; }

  int Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return result;
    // Our statements are right, so a general error means that the file's tables or format are not.
    const bool damaged = result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR;
    if (damaged) throw Damage(sqlite3_errmsg(handle_.get()));
    throw Failure(result == SQLITE_FULL ? "磁盘已满" : sqlite3_errmsg(handle_.get()));
  }

 private:
  std::unique_ptr<sqlite3, decltype(&sqlite3_close)> handle_{nullptr, &sqlite3_close};
};

namespace {

std::string TextAt(const Database::Statement& row, int column) {
  const auto* bytes = static_cast<const char*>(sqlite3_column_blob(row.get(), column));
  return bytes ? std::string(bytes, sqlite3_column_bytes(row.get(), column)) : "";
}

PreferenceValue ValueAt(const Database::Statement& row, int column) {
  switch (sqlite3_column_type(row.get(), column)) {
    case SQLITE_INTEGER: return sqlite3_column_int(row.get(), column);
    case SQLITE_FLOAT: return static_cast<float>(sqlite3_column_double(row.get(), column));
    default: return TextAt(row, column);
  }
}

int Bind(sqlite3_stmt* statement, int place, int number) { return sqlite3_bind_int(statement, place, number); }
int Bind(sqlite3_stmt* statement, int place, float number) { return sqlite3_bind_double(statement, place, number); }
int Bind(sqlite3_stmt* statement, int place, const std::string& text) {
  return sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
}

PreferenceValues ReadValues(const fs::path& file) {
  // Without a log beside it the file is complete, and is read without any right or room to write.
  Database database(AddressOf(file) + (Exists(LogOf(file)) ? "" : "?immutable=1"), SQLITE_OPEN_READWRITE);
  database.LeaveUntouchedOnClose();
  const auto check = database.Prepare("PRAGMA integrity_check(1)");
  if (!database.Step(check) || TextAt(check, 0) != "ok") throw Damage("内容前后不一致");

  PreferenceValues values;
  if (!database.Step(database.Prepare("SELECT 1 FROM sqlite_schema"))) return values;
  const auto rows = database.Prepare("SELECT key, value FROM preferences");
  while (database.Step(rows)) values[TextAt(rows, 0)] = ValueAt(rows, 1);
  return values;
}

void WriteValues(Database& database, const PreferenceValues& values, const PreferenceKeys& keys) {
  database.Run("BEGIN; CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value)");
  const auto store = database.Prepare("INSERT INTO preferences VALUES (?1, ?2) ON CONFLICT DO UPDATE SET value = ?2");
  const auto remove = database.Prepare("DELETE FROM preferences WHERE key = ?1");
  for (const std::string& key : keys) {
    const auto entry = values.find(key);
    const auto& statement = entry == values.end() ? remove : store;
    database.Check(Bind(statement.get(), 1, key));
    if (entry != values.end()) {
      database.Check(std::visit([&](const auto& value) { return Bind(statement.get(), 2, value); }, entry->second));
    }
    database.Step(statement);
    sqlite3_reset(statement.get());
  }
  database.Run("COMMIT");
}

}  // namespace

PreferenceFile::PreferenceFile(fs::path folder) : file_(folder / "preferences.db") {}

PreferenceFile::~PreferenceFile() {
  database_.reset();
  if (lockedFolder_ >= 0) close(lockedFolder_);
}

// The lock lies on the folder itself, which needs no room on the disk.
void PreferenceFile::Lock() {
  if (lockedFolder_ >= 0) return;
  std::error_code error;
  fs::create_directories(file_.parent_path(), error);
  const int folder = open(file_.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0)
    Fail("无法使用文件夹 {}：{}", file_.parent_path().string(), error ? error.message() : strerror(errno));
  takenByAnother_ = flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  if (takenByAnother_) {
    close(folder);
    Fail("游戏已经在运行");
  }
  lockedFolder_ = folder;
}

PreferenceValues PreferenceFile::Read() {
  try {
    Lock();
    PreferenceValues values = Exists(file_) ? ReadValues(file_) : PreferenceValues();
    content_ = Content::Ours;
    return values;
  } catch (const Damage& damage) {
    LogError("存档文件 {} 已损坏：{}", file_.string(), damage.what());
    content_ = Content::Damaged;
    wasDamaged_ = true;
    Guarded("无法另存损坏的存档", [&] { SetAside(); });
  } catch (const std::exception& failure) {
    if (!takenByAnother_) LogError("无法读取存档：{}", failure.what());
  }
  return {};
}

void PreferenceFile::SetAside() {
  fs::path aside;
  for (int number = 1; aside.empty() || fs::exists(aside); ++number) {
    aside = file_.parent_path() / fmt::format("preferences.damaged-{}.db", number);
  }
  if (Exists(LogOf(file_))) fs::rename(LogOf(file_), LogOf(aside));
  fs::rename(file_, aside);
  content_ = Content::Ours;
  LogWarning("损坏的存档已另存为 {}", aside.string());
}

void PreferenceFile::Connect() {
  Lock();
  if (!Exists(file_)) {
    content_ = Content::Ours;
    needsAllValues_ = true;
  }
  if (content_ == Content::Damaged) SetAside();
  if (content_ == Content::Unknown) Fail("启动时未能读取 {}，不会覆盖它", file_.string());
  database_ = std::make_unique<Database>(AddressOf(file_), SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
  database_->Run("PRAGMA synchronous = NORMAL; PRAGMA journal_mode = WAL");
}

void PreferenceFile::Write(const PreferenceValues& values, const PreferenceKeys& keys) {
  try {
    if (!database_) Connect();
    PreferenceKeys written = keys;
    if (needsAllValues_) {
      for (const auto& [key, value] : values) written.insert(key);
    }
    WriteValues(*database_, values, written);
    needsAllValues_ = false;
  } catch (...) {
    database_.reset();  // rolls back, and gives the room of the log back to the disk
    throw;
  }
}

}  // namespace ember
