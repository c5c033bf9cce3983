#pragma once

#include <filesystem>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <unordered_map>

struct sqlite3;
struct sqlite3_stmt;

namespace Veskaran::VantleCommon {

// The file's content makes no sense.
struct DatabaseDamage : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// One SQLite file. Statements are literals, prepared once; values are only ever bound. Failures throw
// std::runtime_error.
class Database {
public:
    // for (auto rows = database.Query(…); rows.Next();) …
    class Rows {
    public:
        bool Next();
        int64_t Number(int column) const;
        std::string Text(int column) const;

    private:
        friend class Database;
        explicit Rows(sqlite3_stmt* statement);
        void Bind(int64_t number);
        void Bind(std::string_view text);

        std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> _statement;  // is reset, not freed
        int _boundCount = 0;
    };

    // Undoes all since its beginning, unless it was committed.
    class Transaction {
    public:
        explicit Transaction(Database& database) : _database(database) { _database.Run("BEGIN IMMEDIATE"); }
        Transaction(const Transaction&) = delete;
        ~Transaction();
        void Commit() { _database.Run("COMMIT"); }

    private:
        Database& _database;
    };

    explicit Database(const std::filesystem::path& file, const char* script = "");

    // Takes the steps that the file hasn't taken yet, each in one transaction. Their number is its version.
    void Upgrade(std::span<const char* const> steps);
    // Whether the file has been removed or replaced since it was opened. What is written then is lost at the
    // end.
    bool HasMoved() const;
    // Reads all of it, and throws DatabaseDamage.
    void Check();
    // The file appears whole or not at all, with the number in its head. Others may write to the database
    // meanwhile.
    void CopyTo(const std::filesystem::path& file, uint32_t number = 0);

    template <class... T>
    Rows Query(const char* sql, const T&... values) {
        Rows rows(Prepared(sql));
        (rows.Bind(values), ...);
        return rows;
    }
    // Whether it gave a row.
    template <class... T>
    bool Run(const char* sql, const T&... values) {
        return Query(sql, values...).Next();
    }
    // Of the first row; 0 without one.
    template <class... T>
    int64_t Number(const char* sql, const T&... values) {
        Rows rows = Query(sql, values...);
        return rows.Next() ? rows.Number(0) : 0;
    }

private:
    void Execute(const char* script);
    sqlite3_stmt* Prepared(const char* sql);

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    std::unordered_map<const char*, std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>> _statements;
};

}  // namespace Veskaran::VantleCommon
