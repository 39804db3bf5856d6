#pragma once

#include <cstdint>
#include <string>

#include "base/Json.h"
#include "records/Player.h"

namespace Server {

// A player as the server keeps him.
struct Account {
    std::string LoginId;        // whoever knows it can log in; no other player ever sees it
    std::string FormerLoginId;  // the one before, until somebody logs in with the new one
    std::string SessionId;      // of the last login
    std::string EndedSession;   // the one before, so that it can be told from one that never was
    Net::AuthResponse::Player Player;

    std::int64_t Day = 0;      // the day that the daily counters belong to
    std::int64_t LastNow = 0;  // time of the last request
    std::uint64_t Tables = 0;  // those that the game got at the last login (Content::Tag)
    bool Neighbour = false;    // lives here without anybody playing

    // The last pack that changed something, and its reply, in case the pack comes again. None for a login: that is the whole
    // farm.
    std::int64_t Rid = 0;
    std::uint64_t Pack = 0;  // its hash
    RawJson Reply;

    std::int64_t Pieces = 0;  // rows that the farm has besides, as its row tells; older ones don't

    // The ids have columns of their own.
    friend void Describe(auto& f, Account& r) {
        f("player", r.Player)("day", r.Day)("lastNow", r.LastNow)("tables", r.Tables)("neighbour", r.Neighbour);
        f("rid", r.Rid)("pack", r.Pack)("reply", r.Reply)("pieces", r.Pieces);
    }
};

}  // namespace Server
