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

// The database has failed: a full disk, a lost connection, a wrong statement.
struct SqlError : std::runtime_error {
    using runtime_error::runtime_error;
};

// The database file is damaged.
struct SqlDamaged : SqlError {
    using SqlError::SqlError;
};

// Nothing can be written, for example because the disk is full.
struct SqlUnwritable : SqlError {
    using SqlError::SqlError;
};

// The connection is lost. A transaction that was being committed may have been saved or not.
struct SqlLost : SqlError {
    using SqlError::SqlError;
};

// Another transaction was faster. The whole transaction has to be rolled back, and may succeed when it runs again.
struct SqlConflict : SqlError {
    using SqlError::SqlError;
};

// A value for $1, $2 ... in a statement: an integer, a text, null, or numbers for IN LIST. Texts are not copied.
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

// A connection to a database, SQLite or PostgreSQL. Statements are written in what both understand, and columns hold only
// texts and integers. Two expressions are translated for each: `seq IN LIST $1` takes a list of numbers, and a GROWING column
// is a primary key that counts up by itself.
//
//     const auto offers = sql.Query("SELECT type, amount FROM offer WHERE seller = $1 AND buyer = 0", {seq});
//     if (!sql.Do("UPDATE offer SET buyer = $1 WHERE seller = $2 AND slot = $3 AND buyer = 0", {me, seq, slot})) TooLate();
//
// The server opens a transaction around the packs that it runs: what a handler writes is saved together with the farms.
class Sql {
 public:
    virtual ~Sql() = default;

    virtual std::vector<SqlRow> Query(std::string_view statement, SqlValues values = {}) = 0;
    // Returns the number of rows that have changed.
    virtual int Do(std::string_view statement, SqlValues values = {}) = 0;
    // Like Do, but without waiting for the result: an error may be thrown only by a later call or by Commit. Throws
    // SqlConflict if the number of changed rows is not `rows`; a negative `rows` allows any.
    virtual void Later(std::string_view statement, SqlValues values = {}, int rows = -1) = 0;

    // Sets a timeout for answers, because from now on players wait for them. Creating or changing the tables before may take
    // long.
    virtual void Hurry() {}

    // Whether other servers may work on the same database.
    virtual bool IsShared() const = 0;

    virtual void Begin() = 0;
    virtual void Commit() = 0;  // on the disk when it returns
    virtual void Rollback() noexcept = 0;

    // Takes the next `count` numbers of a counter, which begins with 1, and returns the first. Others who need the counter
    // wait until this transaction ends, so rows that are numbered by it become visible in the order of their numbers.
    std::int64_t Next(std::string_view counter, std::int64_t count = 1);
};

// A transaction that is rolled back at the end of the scope unless Commit was called.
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

// Repeats `work` for some seconds while it throws SqlConflict, as it may when several servers start together.
void UntilFree(const std::function<void()>& work);

}  // namespace Server
