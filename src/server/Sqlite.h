#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "server/Sql.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Server {

// An SQLite database. Its file is locked: no other process can open it meanwhile.
class Sqlite final : public Sql {
 public:
    // An empty name keeps everything in memory.
    explicit Sqlite(const std::string& file);
    ~Sqlite() override;
    Sqlite(const Sqlite&) = delete;

    std::vector<SqlRow> Query(std::string_view statement, SqlValues values) override;
    int Do(std::string_view statement, SqlValues values) override;
    void Later(std::string_view statement, SqlValues values, int rows) override;
    bool IsShared() const override { return false; }
    void Begin() override { Do("BEGIN IMMEDIATE", {}); }
    void Commit() override { Do("COMMIT", {}); }
    void Rollback() noexcept override;

    // Whether this extended error code of SQLite means that the file is damaged, or that the disk cannot read a part of it.
    static bool IsDamage(int code);

    sqlite3* Handle() const { return _database; }

    // Exchanges the files of two databases, so that references to this one use the other's file from now on. Not inside a
    // transaction.
    void Swap(Sqlite& other) {
        std::swap(_database, other._database);
        _statements.swap(other._statements);
    }

 private:
    sqlite3_stmt* Prepare(std::string_view statement, SqlValues values);
    bool Step(sqlite3_stmt* statement);
    [[noreturn]] void Fail(int code, std::string_view statement) const;

    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    sqlite3* _database = nullptr;
    std::unordered_map<std::string, sqlite3_stmt*, Hash, std::equal_to<>> _statements;
};

}  // namespace Server
