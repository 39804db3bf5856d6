#pragma once

#include <cstdint>
#include <string>

#include "base/Json.h"
#include "records/Player.h"

namespace Server {

// A player as the server stores them.
struct Account {
    std::string LoginId;        // secret, never sent to other players: a guest needs nothing else to log in
    std::string FormerLoginId;  // the previous one; it still works until the new one has been used
    std::string SessionId;      // of the last login
    std::string EndedSession;   // the previous one: a request with it gets OTHER_DEVICE, not UNKNOWN_SESSION
    Net::AuthResponse::Player Player;

    std::int64_t Day = 0;      // start of the day that the daily counters belong to
    std::int64_t LastNow = 0;  // time of the last request, as the game sent it
    std::uint64_t Tables = 0;  // Content::Tag() at the last login: a session ends when the tables change
    bool Neighbour = false;    // a farm that the server plays (Neighbours.h)

    // The last pack of requests that changed the farm, and the reply to it: when the game sends that pack again, it gets the
    // same reply. The reply to a login is not stored, because it contains the whole farm.
    std::int64_t Rid = 0;
    std::uint64_t Pack = 0;  // hash of its text
    RawJson Reply;

    std::int64_t Pieces = 0;  // number of the farm's rows in `piece`, to notice lost ones; 0 in older farms

    // The ids are not listed here: they have columns of their own.
    friend void Describe(auto& f, Account& r) {
        f("player", r.Player)("day", r.Day)("lastNow", r.LastNow)("tables", r.Tables)("neighbour", r.Neighbour);
        f("rid", r.Rid)("pack", r.Pack)("reply", r.Reply)("pieces", r.Pieces);
    }
};

}  // namespace Server
