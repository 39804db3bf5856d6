#include "server/Salvage.h"

#include <sqlite3.h>

#include <algorithm>

namespace Server {

namespace {

// Another file, called `old` meanwhile.
class Attached {
 public:
    Attached(Sqlite& tables, const std::string& file) : _tables(tables) {
        tables.Do("PRAGMA writable_schema = ON", {});  // then it may be shorter than it should be
        tables.Do("ATTACH $1 AS old", {file});
        _longest = sqlite3_limit(tables.Handle(), SQLITE_LIMIT_LENGTH, 32 << 20);  // a wrong length is read in rings for minutes
    }
    ~Attached() {
        sqlite3_limit(_tables.Handle(), SQLITE_LIMIT_LENGTH, _longest);
        _tables.Do("DETACH old", {});
        _tables.Do("PRAGMA writable_schema = OFF", {});
    }
    Attached(const Attached&) = delete;

 private:
    Sqlite& _tables;
    int _longest = 0;
};

// Of a table in one file, those that the other has, too: older files have fewer, the first ones. A letter of a name may have
// fallen over.
std::string ColumnsOf(Sqlite& tables, std::string_view table, std::string_view file, std::string_view other) {
    return tables
        .Ask(
            "SELECT group_concat(printf('\"%w\"', name)) FROM pragma_table_info($1, $2) WHERE cid < "
            "(SELECT count(*) FROM pragma_table_info($1, $3))",
            {table, file, other})
        .at(0)
        .Text(0);
}

// Many rows at once, and fewer where something is wrong. Behind a row that cannot be read the next ones are tried, then those
// further and further away.
void TakeRows(Sqlite& tables, const std::string& table, const std::string& condition = {}) {
    constexpr std::int64_t kMany = 1000, kNear = 300, kLast = std::int64_t(1) << 60;
    const std::string columns = ColumnsOf(tables, table, "main", "old"), theirs = ColumnsOf(tables, table, "old", "main"),
                      from = " FROM old." + table + " NOT INDEXED WHERE rowid > $1 ";
    if (columns.empty()) return;
    const std::string range = "SELECT max(id) FROM (SELECT rowid AS id" + from + "ORDER BY rowid LIMIT $2)",
                      take = "INSERT OR IGNORE INTO main." + table + " (" + columns + ") SELECT " + theirs + from +
                             "AND rowid <= $2 " + condition + " LIMIT $3";  // pages may follow each other in a ring
    std::int64_t many = kMany, unreadable = 0;
    for (std::int64_t last = 0; last < kLast;) {
        try {
            const SqlRow row = tables.Ask(range, {last, many}).at(0);
            if (row.Text(0).empty()) return;
            const std::int64_t end = row.Number(0);
            if (end <= last) throw SqlDamaged("rows in the wrong order");
            tables.Do(take, {last, end, many});
            last = end;
            many = std::min(many * 2, kMany);
            unreadable = 0;
        } catch (const SqlError&) {
            if (std::exchange(many, 1) == 1) last += std::int64_t(1) << std::clamp<std::int64_t>(++unreadable - kNear, 0, 59);
        }
    }
}

// A login id in which a bit has flipped still stands in its index as it was. The player can log in by both.
void KeepLogins(Sqlite& tables) {
    for (const SqlRow& lost : tables.Ask("SELECT rowid, login FROM old.player WHERE login NOT IN (SELECT login FROM main.player) "
                                         "ORDER BY login LIMIT 100000",
                                         {}))
        tables.Do(
            "UPDATE OR IGNORE main.player SET former = $2 WHERE former IS NULL AND seq = (SELECT seq FROM old.player NOT "
            "INDEXED WHERE rowid = $1)",
            {lost.Number(0), lost.Text(1)});
}

void Try(const std::function<void()>& step) {
    try {
        step();
    } catch (const SqlError&) {  // then that is lost
    }
}

}  // namespace

bool TakeOver(Sqlite& tables, const std::string& file) {
    try {
        const Attached old(tables, file);
        // First what belongs to no farm, then the players: without them, what they had would mix with what copies have of them.
        constexpr const char* kTables =
            "SELECT name FROM main.sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' "
            "ORDER BY name NOT IN ('entry', 'counter', 'sale'), name <> 'player'";
        for (const SqlRow& table : tables.Ask(kTables, {})) {
            Try([&] { TakeRows(tables, table.Text(0)); });
            if (table.Text(0) == "player" && tables.Ask("SELECT 1 FROM main.player LIMIT 1", {}).empty()) return false;
        }
        Try([&] { KeepLogins(tables); });
        return true;
    } catch (const SqlError&) {
        return false;
    }
}

bool FillUp(Sqlite& tables, const std::string& copy) {
    try {
        const Attached old(tables, copy);
        // Half a farm is none, and copies that have all of it are soon gone. Without any piece, the number in the row is wrong.
        tables.Do(
            "DELETE FROM main.player WHERE login IN (SELECT login FROM old.player) AND "
            "(SELECT count(*) FROM main.piece WHERE piece.seq = player.seq AND json_valid(piece.data)) < "
            "coalesce(CASE WHEN json_valid(data) THEN data ->> 'pieces' END, 1000000)",
            {});
        tables.Do("CREATE TEMP TABLE lost AS SELECT seq FROM old.player WHERE seq NOT IN (SELECT seq FROM main.player)", {});
        tables.Do("DELETE FROM main.piece WHERE seq IN (SELECT seq FROM lost)", {});
        for (const char* table : {"player", "piece"}) Try([&] { TakeRows(tables, table, "AND seq IN (SELECT seq FROM lost)"); });
        tables.Do("DROP TABLE lost", {});
        // A login that nobody has any more was perhaps misspelt since, and in its index, too.
        tables.Do(
            "UPDATE OR IGNORE main.player SET former = (SELECT login FROM old.player WHERE seq = main.player.seq) WHERE former "
            "IS NULL AND login NOT IN (SELECT login FROM old.player)",
            {});
        for (const char* table : {"entry", "friend", "delivered", "sale"}) Try([&] { TakeRows(tables, table); });
        // Numbers that were given out since must not come again.
        Try([&] {
            tables.Do("INSERT OR IGNORE INTO main.counter (name, value) SELECT name, value + 10000 FROM old.counter", {});
        });
        return true;
    } catch (const SqlError&) {
        return false;
    }
}

}  // namespace Server
