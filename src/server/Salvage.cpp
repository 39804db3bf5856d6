#include "server/Salvage.h"

#include <sqlite3.h>

#include <algorithm>
#include <fstream>
#include <utility>

#include "base/Log.h"

namespace Server {

namespace {

// Returns false if the step has failed because of damage. Throws SqlUnwritable if the new tables have no room: what could be
// read must not count as lost.
bool Try(const std::function<void()>& step) {
    try {
        step();
        return true;
    } catch (const SqlUnwritable&) {
        throw;
    } catch (const SqlError&) {
        return false;
    }
}

// Repairs the fields of the header that tell the format: SQLite opens no file in which a bit of them has flipped. They are the
// same in all files of farms.
void RepairFormat(const std::string& file) {
    using namespace std::string_view_literals;
    constexpr std::pair<int, std::string_view> kFields[] = {
        {0, "SQLite format 3\0\x10\0\2\2\0\x40\x20\x20"sv},  // with pages of 4096 bytes, and a -wal file
        {44, "\0\0\0\4\0\0\0\0\0\0\0\0\0\0\0\1"sv},          // how rows are stored, and that texts are UTF-8
    };
    std::fstream stream(file, std::ios::in | std::ios::out | std::ios::binary);
    for (const auto& [at, bytes] : kFields) stream.seekp(at) << bytes;
}

// Opens another database file as `old`, for statements that use both files.
class Attached {
 public:
    Attached(Sqlite& tables, const std::string& file) : _tables(tables) {
        tables.Do("PRAGMA writable_schema = ON", {});  // otherwise SQLite refuses a file that has been cut short
        const auto attach = [&] { tables.Do("ATTACH $1 AS old", {file}); };
        if (!Try(attach)) {
            RepairFormat(file);
            attach();
        }
        // A text with a damaged length could take minutes to read.
        _longest = sqlite3_limit(tables.Handle(), SQLITE_LIMIT_LENGTH, 32 << 20);
    }
    ~Attached() {
        sqlite3_limit(_tables.Handle(), SQLITE_LIMIT_LENGTH, _longest);
        Guarded("closing the old file of the farms", [&] {
            _tables.Do("DETACH old", {});
            _tables.Do("PRAGMA writable_schema = OFF", {});
        });
    }
    Attached(const Attached&) = delete;

 private:
    Sqlite& _tables;
    int _longest = 0;
};

// The columns of a table that both files have. Compares how many there are, not their names, because a bit may have flipped
// in a name. Older files lack the last columns.
std::string ColumnsOf(Sqlite& tables, std::string_view table, std::string_view file, std::string_view other) {
    return tables
        .Query(
            "SELECT group_concat(printf('\"%w\"', name)) FROM pragma_table_info($1, $2) WHERE cid < "
            "(SELECT count(*) FROM pragma_table_info($1, $3))",
            {table, file, other})
        .at(0)
        .Text(0);
}

// Copies the rows of a table: many at once, and one by one where something is wrong. After an unreadable row it tries the
// next ids, and then skips more and more of them.
void TakeRows(Sqlite& tables, const std::string& table, const std::string& condition = {}) {
    constexpr std::int64_t kMany = 1000, kNear = 300, kLast = std::int64_t(1) << 60;
    const std::string columns = ColumnsOf(tables, table, "main", "old"), theirs = ColumnsOf(tables, table, "old", "main"),
                      from = " FROM old." + table + " NOT INDEXED WHERE rowid > $1 ";
    if (columns.empty()) return;
    // `take` has a limit because damaged pages may form an endless loop.
    const std::string range = "SELECT max(id) FROM (SELECT rowid AS id" + from + "ORDER BY rowid LIMIT $2)",
                      take = "INSERT OR IGNORE INTO main." + table + " (" + columns + ") SELECT " + theirs + from +
                             "AND rowid <= $2 " + condition + " LIMIT $3";
    std::int64_t many = kMany, unreadable = 0;
    for (std::int64_t last = 0; last < kLast;) {
        const bool isTaken = Try([&] {
            const SqlRow row = tables.Query(range, {last, many}).at(0);
            const bool isEnd = row.Text(0).empty();
            const std::int64_t end = isEnd ? kLast : row.Number(0);
            if (end <= last) throw SqlDamaged("rows in the wrong order");
            if (!isEnd) tables.Do(take, {last, end, many});
            last = end;
        });
        if (isTaken) {
            many = std::min(many * 2, kMany);
            unreadable = 0;
        } else if (std::exchange(many, 1) == 1) {
            last += std::int64_t(1) << std::clamp<std::int64_t>(++unreadable - kNear, 0, 59);
        }
    }
}

// If a bit has flipped in a login id, the index still has the correct one. The player can log in with both.
void KeepLogins(Sqlite& tables) {
    for (const SqlRow& lost :
         tables.Query("SELECT rowid, login FROM old.player WHERE login NOT IN (SELECT login FROM main.player) "
                      "ORDER BY login LIMIT 100000",
                      {}))
        tables.Do(
            "UPDATE OR IGNORE main.player SET former = $2 WHERE former IS NULL AND seq = (SELECT seq FROM old.player NOT "
            "INDEXED WHERE rowid = $1)",
            {lost.Number(0), lost.Text(1)});
}

}  // namespace

bool CopyReadable(Sqlite& tables, const std::string& file) {
    bool hasPlayers = false;
    Try([&] {
        const Attached old(tables, file);
        // First the tables that belong to no farm, then `player`. If no player can be read, it stops: the players will come
        // from a copy, and other rows of this file would not fit them.
        constexpr const char* kTables =
            "SELECT name FROM main.sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' "
            "ORDER BY name NOT IN ('entry', 'counter', 'sale'), name <> 'player'";
        for (const SqlRow& table : tables.Query(kTables, {})) {
            Try([&] { TakeRows(tables, table.Text(0)); });
            if (table.Text(0) == "player" && tables.Query("SELECT 1 FROM main.player LIMIT 1", {}).empty()) return;
        }
        Try([&] { KeepLogins(tables); });
        hasPlayers = true;
    });
    return hasPlayers;
}

bool AddMissing(Sqlite& tables, const std::string& copy) {
    return Try([&] {
        const Attached old(tables, copy);
        // Removes incomplete farms that the copy has, so that they are restored now, while copies still have all of them. If
        // a farm has no pieces at all, a bit has flipped in the player's id.
        tables.Do(
            "DELETE FROM main.player WHERE login IN (SELECT login FROM old.player) AND "
            "(SELECT count(*) FROM main.piece WHERE piece.seq = player.seq AND json_valid(piece.data)) < "
            "coalesce(CASE WHEN json_valid(data) THEN data ->> 'pieces' END, 1000000)",
            {});
        tables.Do("CREATE TEMP TABLE lost AS SELECT seq FROM old.player WHERE seq NOT IN (SELECT seq FROM main.player)", {});
        tables.Do("DELETE FROM main.piece WHERE seq IN (SELECT seq FROM lost)", {});
        for (const char* table : {"player", "piece"}) Try([&] { TakeRows(tables, table, "AND seq IN (SELECT seq FROM lost)"); });
        tables.Do("DROP TABLE lost", {});
        // If the copy doesn't know a login id, a bit may have flipped in it and in its index. The player can then log in with
        // the id from the copy, too.
        tables.Do(
            "UPDATE OR IGNORE main.player SET former = (SELECT login FROM old.player WHERE seq = main.player.seq) WHERE former "
            "IS NULL AND login NOT IN (SELECT login FROM old.player)",
            {});
        for (const char* table : {"entry", "friend", "delivered", "sale"}) Try([&] { TakeRows(tables, table); });
        // Skips numbers that were perhaps taken from the counters since the copy was made.
        Try([&] {
            tables.Do("INSERT OR IGNORE INTO main.counter (name, value) SELECT name, value + 10000 FROM old.counter", {});
        });
    });
}

}  // namespace Server
