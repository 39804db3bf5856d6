#pragma once

#include <optional>

#include "PlayedTest.h"
#include "game/friends/FriendUtils.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "server/GameServer.h"
#include "server/Playmate.h"

// A played test with a second player, Bob. Bob is on the same server, but has no game: the test sends Bob's requests.
class TestWithBob : public PlayedTest {
 protected:
    // Bob sends requests at the server's present time. The first call creates Bob's farm.
    Playmate& Bob() {
        if (!_bob) _bob.emplace(*server, "1234567890").LogIn(kBob, server->Key());
        _bob->now = server->Now();
        return *_bob;
    }
    std::shared_ptr<Net::AuthResponse::Player> BobsFarm() { return server->PlayerOf(kBob); }
    std::int64_t BobsId() { return BobsFarm()->ShortUid; }
    void BefriendBob() {
        Bob().Send(Requests::FriendsAddRequest{Player().ShortUid});
        FriendUtils::AddRequest(BobsId());
        UntilAnswered();
    }

 private:
    static constexpr const char* kBob = "gen_fedcba9876543210fedcba9876543210";
    std::optional<Playmate> _bob;
};
