#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "server/Account.h"
#include "server/Sql.h"

namespace Server {

// Names a player for the log: the id that players see, and the number in the tables.
std::string PlayerForLog(std::int64_t seq);

// The rows of a farm cannot be read.
struct BadFarm : std::runtime_error {
    BadFarm(std::int64_t seq, const std::string& why)
        : runtime_error("the farm of " + PlayerForLog(seq) + " cannot be read: " + why), Seq(seq) {}
    std::int64_t Seq;
};

// Loads and saves a farm: a small row in `player`, and rows in `piece` for everything long. It remembers a hash of each
// stored piece, so that Save writes only those that have changed, and the rules need not tell what they change.
class FarmRows {
 public:
    // Inserts the row of a new player. The farm itself is written by the first Save. `since` is the column of that name
    // (Schema.cpp).
    void Add(Sql& sql, const Account& account, std::int64_t since = 0);
    // False when there is no such player.
    bool Load(Sql& sql, std::int64_t seq, Account& account);
    // Throws SqlConflict, perhaps only at the end of the transaction, when another server has saved the farm since it was
    // loaded.
    void Save(Sql& sql, const Account& account);
    // Replaces whatever the tables have of the farm: damaged rows, an older state, or nothing. Keeps only the login ids there,
    // because those in memory may come from a damaged row. So load the farm again after the transaction.
    void Replace(Sql& sql, const Account& account);
    // Saves the system time at which the player last sent something, but at most once a minute.
    void SaveSeen(Sql& sql, std::int64_t seq, std::int64_t seen);

    std::int64_t Version() const { return _version; }
    std::int64_t Seen() const { return _seen; }

 private:
    struct Piece {
        std::size_t list = 0;     // index of the member in the player's record
        std::int64_t number = 0;  // the column `piece`
        std::uint64_t hash = 0;
    };

    bool Read(Sql& sql, std::int64_t seq, Account& account);

    std::int64_t _version = 0, _seen = 0;
    std::uint64_t _ids = 0;      // hash of the login and session ids in the row
    std::vector<Piece> _pieces;  // those in the table, sorted by `list` and `number`
};

}  // namespace Server
