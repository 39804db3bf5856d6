#include "server/Schema.h"

#include <array>
#include <iterator>

namespace Server {

namespace {

// All changes to the tables, oldest first. A database stores how many of them it has seen, so never change or move one: add
// new ones at the end. `seq` is a player's short id, `until` a time of the server's clock.
constexpr std::string_view kStatements[] = {
    // A farm is one small row in `player` and its pieces: long lists, cut into groups of ids, and other long members.
    // `version` counts how often the farm was saved, `former` is the previous login id, `ended` the previous session, and
    // `seen` the system time of the last pack.
    "CREATE TABLE player (seq BIGINT PRIMARY KEY, version BIGINT NOT NULL, "
    "login TEXT NOT NULL UNIQUE CHECK (length(login) <= 64), former TEXT UNIQUE, session TEXT UNIQUE, ended TEXT, "
    "seen BIGINT NOT NULL, name TEXT NOT NULL, level BIGINT NOT NULL, data TEXT NOT NULL)",
    "CREATE INDEX player_seen ON player (seen)",
    "CREATE TABLE piece (seq BIGINT NOT NULL, list TEXT NOT NULL, piece BIGINT NOT NULL, data TEXT NOT NULL, "
    "PRIMARY KEY (seq, list, piece))",

    // Events that wait to be delivered to players.
    "CREATE TABLE news (id GROWING, seq BIGINT NOT NULL, event TEXT NOT NULL, data TEXT NOT NULL)",
    "CREATE INDEX news_of ON news (seq, id)",

    // A friendship is two rows, one for each direction.
    "CREATE TABLE friend (seq BIGINT NOT NULL, other BIGINT NOT NULL, PRIMARY KEY (seq, other))",
    "CREATE TABLE request (seq BIGINT NOT NULL, sender BIGINT NOT NULL, until BIGINT NOT NULL, PRIMARY KEY (seq, sender))",
    "CREATE INDEX request_sent ON request (sender)",

    // Offers on the stalls. `radio` is 1 if everybody may buy, 0 if only friends may. `buyer` is 0 until the goods are sold.
    "CREATE TABLE offer (seller BIGINT NOT NULL, slot BIGINT NOT NULL, type TEXT NOT NULL, amount BIGINT NOT NULL, "
    "price BIGINT NOT NULL, until BIGINT NOT NULL, radio BIGINT NOT NULL, buyer BIGINT NOT NULL, PRIMARY KEY (seller, slot))",
    "CREATE INDEX offer_open ON offer (until) WHERE buyer = 0 AND radio = 1",

    // The chat. Ids come from the counter `message`, so that a query for newer ids misses none. `remaining` is how much of
    // the requested amount is still missing.
    "CREATE TABLE message (id BIGINT PRIMARY KEY, seq BIGINT NOT NULL, until BIGINT NOT NULL, type TEXT NOT NULL, "
    "remaining BIGINT NOT NULL, data TEXT NOT NULL)",
    "CREATE INDEX message_of ON message (seq, id)",

    // Gifts by mail (Letters.h).
    "CREATE TABLE letter (id GROWING, seq BIGINT NOT NULL, until BIGINT NOT NULL, data TEXT NOT NULL)",
    "CREATE INDEX letter_of ON letter (seq, id)",

    // Scores. `kind` tells in which rating, `round` in which day or season of it.
    "CREATE TABLE rating (kind TEXT NOT NULL, round BIGINT NOT NULL, seq BIGINT NOT NULL, points BIGINT NOT NULL, "
    "PRIMARY KEY (kind, round, seq))",
    "CREATE INDEX rating_top ON rating (kind, round, points)",

    // Purchases in the stand-in for the app store.
    "CREATE TABLE sale (token TEXT PRIMARY KEY, buyer TEXT NOT NULL, confirmed BIGINT NOT NULL, data TEXT NOT NULL)",
    "CREATE INDEX sale_pending ON sale (buyer) WHERE confirmed = 0",

    // The last number of each counter (Sql::Next), and when each chore was done last (Shared.cpp).
    "CREATE TABLE counter (name TEXT PRIMARY KEY, value BIGINT NOT NULL)",

    // `pass` is the season for which the player has a pass. `present` has the day on which `seq` last took a present from the
    // friend `giver`.
    "ALTER TABLE player ADD COLUMN pass TEXT NOT NULL DEFAULT ''",
    "CREATE INDEX player_neighbour ON player (seq) WHERE substr(login, 1, 10) = 'neighbour '",
    "CREATE TABLE present (seq BIGINT NOT NULL, giver BIGINT NOT NULL, day BIGINT NOT NULL, PRIMARY KEY (seq, giver))",
    "CREATE INDEX present_of ON present (giver)",

    // `told` is 1 once the game knows the letter. From then on its content must not change.
    "ALTER TABLE letter ADD COLUMN told BIGINT NOT NULL DEFAULT 0",
    "CREATE INDEX player_ended ON player (ended)",

    // Rows of farms that could not be read, for a repair by hand. Rows from `player` have an empty `list`.
    "CREATE TABLE broken (seq BIGINT NOT NULL, since BIGINT NOT NULL, list TEXT NOT NULL, piece BIGINT NOT NULL, data TEXT NOT "
    "NULL)",

    // `since` is when an offer began. The new index also has offers that are sold, because the radio shows them for a while.
    "ALTER TABLE offer ADD COLUMN since BIGINT NOT NULL DEFAULT 0",
    "DROP INDEX offer_open",
    "CREATE INDEX offer_radio ON offer (until) WHERE radio = 1",
    // Payments whose goods were delivered, so that each is delivered once.
    "CREATE TABLE delivered (token TEXT PRIMARY KEY, day BIGINT NOT NULL)",

    // The new index also has offers to friends only, because neighbours buy those, too.
    "DROP INDEX offer_radio",
    "CREATE INDEX offer_until ON offer (until)",
    "DROP INDEX present_of",

    // `since` is the system time at which the player was created, or 0 for players that World::DeleteVisitors must not
    // delete.
    "ALTER TABLE player ADD COLUMN since BIGINT NOT NULL DEFAULT 0",
    "CREATE INDEX player_left ON player (seen) WHERE seen < since + 600",
    "CREATE INDEX rating_of ON rating (seq)",

    // `neighbour` is 1 for farms that the server plays (Neighbours.h).
    "DROP INDEX player_neighbour",
    "ALTER TABLE player ADD COLUMN neighbour BIGINT NOT NULL DEFAULT 0",
    "UPDATE player SET neighbour = 1 WHERE substr(login, 1, 10) = 'neighbour '",
    "CREATE INDEX player_neighbour ON player (seq) WHERE neighbour = 1",
};

}  // namespace

void MakeTables(Sql& sql) {
    SqlTransaction transaction(sql);
    sql.Do(
        "CREATE TABLE IF NOT EXISTS entry (kind TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (kind, key))");
    sql.Do("INSERT INTO entry (kind, key, value) VALUES ('setting', 'tables', '0') ON CONFLICT (kind, key) DO NOTHING");
    // Updating the row locks it, so that other servers wait until the tables are made.
    const auto seen = sql.Query("UPDATE entry SET value = value WHERE kind = 'setting' AND key = 'tables' RETURNING value");
    const auto known = std::size_t(seen.at(0).Number(0));
    if (known > std::size(kStatements))
        throw std::runtime_error(
            "these farms belong to a newer server. Install it again, or restore a backup from before the update");
    if (known == std::size(kStatements)) return;
    for (std::size_t i = known; i < std::size(kStatements); ++i) sql.Do(kStatements[i]);
    sql.Do("UPDATE entry SET value = $1 WHERE kind = 'setting' AND key = 'tables'", {std::to_string(std::size(kStatements))});
    transaction.Commit();
}

std::string ReadEntry(Sql& sql, std::string_view kind, std::string_view key) {
    const auto found = sql.Query("SELECT value FROM entry WHERE kind = $1 AND key = $2", {kind, key});
    return found.empty() ? "" : found[0].Text(0);
}

void WriteEntry(Sql& sql, std::string_view kind, std::string_view key, std::string_view value) {
    sql.Do(
        "INSERT INTO entry (kind, key, value) VALUES ($1, $2, $3) ON CONFLICT (kind, key) DO UPDATE SET value = excluded.value",
        {kind, key, value});
}

}  // namespace Server
