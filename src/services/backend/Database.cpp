#include "services/backend/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include "common/text/Format.h"

namespace Veskaran::VantleCommon {

namespace {

void CheckSql(int code) {
    if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return;
    const std::string what = std::string("database: ") + sqlite3_errstr(code);
    const int kind = code & 0xFF;
    if (kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB) throw DatabaseDamage(what);
    throw std::runtime_error(what);
}

// A copy for which the disk has no room would go on filling it.
struct Unfinished {
    std::filesystem::path File;

    ~Unfinished() {
        std::error_code isntThere;
        for (const char* part : {"", "-wal", "-shm"})
            std::filesystem::remove(File.string() + part, isntThere);
    }
};

}  // namespace

Database::Database(const std::filesystem::path& file, const char* script)
    : _connection(nullptr, &sqlite3_close) {
    // The library could only say that it can't open it.
    constexpr size_t LongestPath = 504;
    if (std::filesystem::absolute(file).string().size() > LongestPath)
        throw std::runtime_error(Common::Format(
            "the path of {0} is longer than {1} bytes: choose another folder", file.string(), LongestPath));
    std::filesystem::create_directories(file.parent_path());
    // The library would let everybody on the machine read a new one, with the players' addresses.
    // One that is there isn't touched: closing it would end the locks of all who have it open here.
    if (const int fresh = open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600); fresh >= 0)
        close(fresh);
    sqlite3* connection = nullptr;
    const int code = sqlite3_open(file.c_str(), &connection);
    _connection.reset(connection);
    CheckSql(code);
    sqlite3_busy_timeout(connection, 2000);
    // The game makes neither. Those of a file that somebody has sent could hold it up for ever.
    for (const int work : {SQLITE_DBCONFIG_ENABLE_TRIGGER, SQLITE_DBCONFIG_ENABLE_VIEW})
        sqlite3_db_config(connection, work, 0, nullptr);
    // A commit outlasts the program's death. A power cut may take the last ones, each as a whole.
    Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA journal_size_limit = 1000000");
    Execute(script);
}

void Database::Execute(const char* script) {
    CheckSql(sqlite3_exec(_connection.get(), script, nullptr, nullptr, nullptr));
}

void Database::Upgrade(std::span<const char* const> steps) {
    const auto version = [this] { return size_t(Number("PRAGMA user_version")); };
    while (version() < steps.size()) {
        Transaction transaction(*this);
        const size_t next = version();  // another program may have been quicker
        if (next >= steps.size()) return;
        Execute(steps[next]);
        Execute(("PRAGMA user_version = " + std::to_string(next + 1)).c_str());
        transaction.Commit();
    }
    if (version() > steps.size()) throw std::runtime_error("database: a newer version has written it");
}

bool Database::HasMoved() const {
    int hasMoved = 0;
    CheckSql(sqlite3_file_control(_connection.get(), "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved));
    return hasMoved != 0;
}

void Database::Check() {
    Rows findings = Query("PRAGMA quick_check(1)");
    if (findings.Next() && findings.Text(0) != "ok") throw DatabaseDamage("database: " + findings.Text(0));
}

void Database::CopyTo(const std::filesystem::path& file, uint32_t number) {
    // Several games may run at the same time.
    const std::filesystem::path beside = file.string() + ".new" + std::to_string(getpid());
    const Unfinished remains{beside};
    {
        Database copy(beside);
        sqlite3_backup* backup =
            sqlite3_backup_init(copy._connection.get(), "main", _connection.get(), "main");
        if (!backup) throw std::runtime_error("database: a copy can't be made");
        sqlite3_backup_step(backup, -1);
        CheckSql(sqlite3_backup_finish(backup));
        copy.Check();
        copy.Execute(("PRAGMA application_id = " + std::to_string(int32_t(number))).c_str());
        copy.Execute(
            "PRAGMA synchronous = FULL; PRAGMA journal_mode = DELETE");  // leaves one file, on the disk
    }
    std::filesystem::rename(beside, file);
}

sqlite3_stmt* Database::Prepared(const char* sql) {
    if (const auto found = _statements.find(sql); found != _statements.end()) return found->second.get();
    sqlite3_stmt* statement = nullptr;
    CheckSql(sqlite3_prepare_v2(_connection.get(), sql, -1, &statement, nullptr));
    _statements.try_emplace(sql, statement, &sqlite3_finalize);
    return statement;
}

Database::Transaction::~Transaction() {
    sqlite3* connection = _database._connection.get();
    if (!sqlite3_get_autocommit(connection)) sqlite3_exec(connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

Database::Rows::Rows(sqlite3_stmt* statement) : _statement(statement, &sqlite3_reset) {}

void Database::Rows::Bind(int64_t number) {
    CheckSql(sqlite3_bind_int64(_statement.get(), ++_boundCount, number));
}

void Database::Rows::Bind(std::string_view text) {
    CheckSql(sqlite3_bind_text(_statement.get(), ++_boundCount, text.empty() ? "" : text.data(),
                               int(text.size()), SQLITE_TRANSIENT));
}

bool Database::Rows::Next() {
    const int code = sqlite3_step(_statement.get());
    CheckSql(code);
    return code == SQLITE_ROW;
}

int64_t Database::Rows::Number(int column) const { return sqlite3_column_int64(_statement.get(), column); }

std::string Database::Rows::Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement.get(), column));
    return text ? std::string(text, size_t(sqlite3_column_bytes(_statement.get(), column))) : "";
}

}  // namespace Veskaran::VantleCommon
