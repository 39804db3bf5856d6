#include "server/Sqlite.h"

#include <sqlite3.h>

#include <algorithm>
#include <cstring>

namespace Server {

namespace {

void Replace(std::string& text, std::string_view word, std::string_view by) {
    for (std::size_t at = 0; (at = text.find(word, at)) != text.npos; at += by.size()) text.replace(at, word.size(), by);
}

// Translates the expressions that are not SQL (Sql.h).
std::string Translated(std::string_view statement) {
    std::string text(statement);
    std::replace(text.begin(), text.end(), '$', '?');  // ?1 is a numbered parameter, $1 would be a named one
    Replace(text, "GROWING", "INTEGER PRIMARY KEY AUTOINCREMENT");
    for (std::size_t at = 0; (at = text.find("IN LIST ?", at)) != text.npos;) {
        const std::size_t value = at + 8, end = text.find_first_not_of("0123456789", value + 1);
        const std::string place = text.substr(value, end - value);
        text.replace(at, place.size() + 8, "IN (SELECT value FROM json_each(" + place + "))");
    }
    return text;
}

std::string ListOf(const SqlNumbers& numbers) {
    std::string list = "[";
    for (const std::int64_t number : numbers) list.append(list.size() > 1 ? "," : "").append(std::to_string(number));
    return list + "]";
}

// Resets a statement at the end of the scope, also after an exception.
struct Run {
    sqlite3_stmt* statement;
    ~Run() {
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
    }
};

}  // namespace

bool Sqlite::IsDamage(int code) {
    const int kind = code & 0xff;
    return kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB || code == SQLITE_IOERR_READ || code == SQLITE_IOERR_SHORT_READ ||
           code == SQLITE_IOERR_CORRUPTFS;
}

Sqlite::Sqlite(const std::string& file) {
    int code = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &_database);
    if (code == SQLITE_OK)
        code = sqlite3_exec(_database,
                            "PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;"
                            "PRAGMA wal_autocheckpoint = 8000;"  // with the default of 1000, a slow disk saves a third less
                            "BEGIN IMMEDIATE; COMMIT;",          // takes the lock
                            nullptr, nullptr, nullptr);
    if (code == SQLITE_OK) return;
    std::string reason = _database ? sqlite3_errmsg(_database) : "no memory";
    if (code == SQLITE_BUSY) reason = "another server has it open";
    if (code == SQLITE_CANTOPEN) reason += std::string(", ") + std::strerror(sqlite3_system_errno(_database));
    // SQLITE_ERROR: a bit has flipped in the number of the file's format.
    const bool isDamaged = code == SQLITE_ERROR || (_database && IsDamage(sqlite3_extended_errcode(_database)));
    sqlite3_close(_database);
    if (isDamaged) throw SqlDamaged(file + ": " + reason);
    throw SqlError("cannot use " + file + ": " + reason);
}

Sqlite::~Sqlite() {
    for (const auto& [text, statement] : _statements) sqlite3_finalize(statement);
    sqlite3_close(_database);
}

void Sqlite::Fail(int code, std::string_view statement) const {
    const std::string text = std::string(sqlite3_errmsg(_database)) + ", in " + std::string(statement.substr(0, 200));
    const int kind = code & 0xff;
    if (kind == SQLITE_CONSTRAINT || kind == SQLITE_BUSY) throw SqlConflict(text);
    if (IsDamage(code)) throw SqlDamaged(text);
    if (kind == SQLITE_FULL || kind == SQLITE_IOERR) throw SqlUnwritable(text);
    throw SqlError(text);
}

sqlite3_stmt* Sqlite::Prepare(std::string_view text, SqlValues values) {
    auto known = _statements.find(text);
    if (known == _statements.end()) {
        const std::string translated = Translated(text);
        sqlite3_stmt* statement = nullptr;
        const int code = sqlite3_prepare_v3(_database, translated.data(), int(translated.size()), SQLITE_PREPARE_PERSISTENT,
                                            &statement, nullptr);
        if (code != SQLITE_OK) Fail(sqlite3_extended_errcode(_database), text);
        known = _statements.emplace(text, statement).first;
    }
    sqlite3_stmt* statement = known->second;
    int place = 0;
    for (const SqlValue& value : values) {
        ++place;
        if (const auto* number = std::get_if<std::int64_t>(&value)) {
            sqlite3_bind_int64(statement, place, *number);
        } else if (const auto* words = std::get_if<std::string_view>(&value)) {
            sqlite3_bind_text64(statement, place, words->data() ? words->data() : "", words->size(), SQLITE_STATIC, SQLITE_UTF8);
        } else if (const auto* numbers = std::get_if<const SqlNumbers*>(&value)) {
            const std::string list = ListOf(**numbers);
            sqlite3_bind_text64(statement, place, list.data(), list.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
        }
    }
    return statement;
}

bool Sqlite::Step(sqlite3_stmt* statement) {
    const int code = sqlite3_step(statement);
    if (code != SQLITE_ROW && code != SQLITE_DONE) Fail(sqlite3_extended_errcode(_database), sqlite3_sql(statement));
    return code == SQLITE_ROW;
}

std::vector<SqlRow> Sqlite::Query(std::string_view text, SqlValues values) {
    const Run run{Prepare(text, values)};
    std::vector<SqlRow> rows;
    while (Step(run.statement)) {
        std::vector<std::string> columns(static_cast<std::size_t>(sqlite3_column_count(run.statement)));
        for (int i = 0; i < int(columns.size()); ++i)
            if (const auto* letters = reinterpret_cast<const char*>(sqlite3_column_text(run.statement, i)))
                columns[std::size_t(i)].assign(letters, std::size_t(sqlite3_column_bytes(run.statement, i)));
        rows.emplace_back(std::move(columns));
    }
    return rows;
}

int Sqlite::Do(std::string_view text, SqlValues values) {
    const Run run{Prepare(text, values)};
    while (Step(run.statement)) {
    }
    return sqlite3_changes(_database);
}

void Sqlite::Later(std::string_view text, SqlValues values, int rows) {
    const int changed = Do(text, values);
    if (rows >= 0 && changed != rows)
        throw SqlConflict(std::to_string(changed) + " rows changed, not " + std::to_string(rows) + ", by " +
                          std::string(text.substr(0, 200)));
}

void Sqlite::Rollback() noexcept {
    if (_database && !sqlite3_get_autocommit(_database)) sqlite3_exec(_database, "ROLLBACK", nullptr, nullptr, nullptr);
}

}  // namespace Server
