#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Server {

// The database cannot do it: a full disk, a lost connection, a wrong statement.
struct SqlError : std::runtime_error {
    using runtime_error::runtime_error;
};

// What is on the disk is not what was written.
struct SqlDamaged : SqlError {
    using SqlError::SqlError;
};

// There is no connection. What was being committed may be on the disk or not.
struct SqlLost : SqlError {
    using SqlError::SqlError;
};

// Somebody else was first. The whole transaction has to be undone, and may succeed when it is run again.
struct SqlConflict : SqlError {
    using SqlError::SqlError;
};

// What stands for $1, $2 ... in a statement: a whole number, a text, null, or numbers for IN LIST. Texts are not copied.
using SqlNumbers = std::vector<std::int64_t>;
class SqlValue : public std::variant<std::nullptr_t, std::int64_t, std::string_view, const SqlNumbers*> {
 public:
    SqlValue(std::nullptr_t) : variant(nullptr) {}
    SqlValue(std::integral auto number) : variant(static_cast<std::int64_t>(number)) {}
    SqlValue(std::string_view text) : variant(text) {}
    SqlValue(const std::string& text) : variant(std::string_view(text)) {}
    SqlValue(const char* text) : variant(std::string_view(text)) {}
    SqlValue(const SqlNumbers& numbers) : variant(&numbers) {}
};
using SqlValues = std::initializer_list<SqlValue>;

// Columns in the order in which the statement names them.
class SqlRow {
 public:
    explicit SqlRow(std::vector<std::string> columns) : _columns(std::move(columns)) {}

    const std::string& Text(std::size_t column) const { return _columns.at(column); }  // empty for null
    std::int64_t Number(std::size_t column) const;                                     // 0 for null

 private:
    std::vector<std::string> _columns;
};

// One connection to a database, SQLite or PostgreSQL. Statements are written once, in what both understand, with texts and whole
// numbers only. Two words are ours: `seq IN LIST $1` takes numbers, and a column that is GROWING numbers its rows by itself.
//
//     const auto offers = sql.Ask("SELECT type, amount FROM offer WHERE seller = $1 AND buyer = 0", {seq});
//     if (!sql.Do("UPDATE offer SET buyer = $1 WHERE seller = $2 AND slot = $3 AND buyer = 0", {me, seq, slot})) TooLate();
//
// The server keeps a transaction open around the packs that it runs: what a handler writes is saved together with the farms.
class Sql {
 public:
    virtual ~Sql() = default;

    virtual std::vector<SqlRow> Ask(std::string_view statement, SqlValues values = {}) = 0;
    // How many rows have changed.
    virtual int Do(std::string_view statement, SqlValues values = {}) = 0;
    // For what needs no answer now: a fault may show only with the next question or at the end of the transaction. When the
    // number of changed rows is not `rows`, that is a SqlConflict; below 0 any will do.
    virtual void Later(std::string_view statement, SqlValues values = {}, int rows = -1) = 0;

    // From now on players wait for its answers, so one that takes long means a lost connection. Before, whole tables may change.
    virtual void Hurry() {}

    // Whether other servers may work on the same database.
    virtual bool IsShared() const = 0;

    virtual void Begin() = 0;
    virtual void Commit() = 0;  // on the disk when it returns
    virtual void Rollback() noexcept = 0;

    // The next number of that name, from 1. Whoever takes one holds the others up until he has committed, so rows that are
    // numbered by it appear in its order.
    std::int64_t Next(std::string_view counter, std::int64_t count = 1);
};

// Undone at the end of the scope unless Commit was called.
class SqlTransaction {
 public:
    explicit SqlTransaction(Sql& sql) : _sql(sql) { sql.Begin(); }
    ~SqlTransaction() {
        if (!_done) _sql.Rollback();
    }
    SqlTransaction(const SqlTransaction&) = delete;

    void Commit() {
        _sql.Commit();
        _done = true;
    }

 private:
    Sql& _sql;
    bool _done = false;
};

// Runs it again for some seconds, as long as somebody else is in the way: when servers start together.
void UntilFree(const std::function<void()>& work);

}  // namespace Server
