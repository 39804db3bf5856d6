#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "server/Account.h"
#include "server/Sql.h"

namespace Server {

// The rows of a farm cannot be read.
struct BadFarm : std::runtime_error {
    BadFarm(std::int64_t seq, const std::string& why)
        : runtime_error("the farm of player " + std::to_string(seq) + " cannot be read: " + why), Seq(seq) {}
    std::int64_t Seq;
};

// How a farm lies in the tables: a small row of `player`, and rows of `piece` for whatever is long. Remembers by hashes what is
// there, so that saving writes only the pieces that differ, and no rule has to say what it changed.
class FarmRows {
 public:
    // A new player's row. His farm comes with the first Save. `since` as in the table.
    void Add(Sql& sql, const Account& account, std::int64_t since = 0);
    // False when there is no such player.
    bool Load(Sql& sql, std::int64_t seq, Account& account);
    // A SqlConflict when somebody else has written the farm since it was loaded.
    void Save(Sql& sql, const Account& account);
    // The next Save writes all of it: what lies in the tables is spoilt.
    void WriteAll();
    // When he sent something last, by the machine's clock. Written once a minute.
    void SaveSeen(Sql& sql, std::int64_t seq, std::int64_t seen);

    std::int64_t Version() const { return _version; }
    std::int64_t Seen() const { return _seen; }

 private:
    struct Piece {
        std::size_t list = 0;     // which member of the record
        std::int64_t number = 0;  // of the row in it
        std::uint64_t hash = 0;
    };

    bool Read(Sql& sql, std::int64_t seq, Account& account);

    std::int64_t _version = 0, _seen = 0;
    std::uint64_t _ids = 0;      // hash of the ids as they stand in the row
    std::vector<Piece> _pieces;  // as they lie in the table, in order
};

}  // namespace Server
