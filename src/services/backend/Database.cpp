#include "services/backend/Database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace Veskaran::VantleCommon {

namespace {

void CheckSql(int code) {
    if (code != SQLITE_OK && code != SQLITE_ROW && code != SQLITE_DONE)
        throw std::runtime_error(std::string("database: ") + sqlite3_errstr(code));
}

}  // namespace

Database::Database(const std::filesystem::path& file, const char* schema)
    : _connection(nullptr, &sqlite3_close) {
    std::filesystem::create_directories(file.parent_path());
    sqlite3* connection = nullptr;
    const int code = sqlite3_open(file.c_str(), &connection);
    _connection.reset(connection);
    CheckSql(code);
    sqlite3_busy_timeout(connection, 2000);
    // A commit outlasts the program's death. A power cut may take the last ones, each as a whole.
    CheckSql(sqlite3_exec(connection, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL", nullptr,
                          nullptr, nullptr));
    CheckSql(sqlite3_exec(connection, schema, nullptr, nullptr, nullptr));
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
