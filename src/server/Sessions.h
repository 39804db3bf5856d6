#pragma once

#include <string>
#include <string_view>

#include "records/requests/Player.h"
#include "rules/Refusal.h"
#include "server/Limits.h"
#include "server/World.h"

namespace Server {

// What the server knows about the sender of a pack of requests.
struct Sender {
    // `id` is the session id in the pack. `secret` is its second part, which only the game that began the session knows.
    Sender(std::string_view id, std::string_view secret, std::string_view token, std::string from, std::string_view known,
           bool isLocal);

    std::string Session;  // both parts; empty when they cannot be a session id
    bool HasSecret;
    std::string_view Token;  // proves who is signed in to the app store
    std::string From;        // the address, for limits; empty if IsInsideGame
    bool IsKnown;            // the same connection was used by this session before
    bool IsLocal;            // from this machine: no limit on new guests

    bool IsInsideGame() const { return From.empty(); }  // the server runs inside the sender's game
};

// Logs players in, and finds the player whom a session belongs to. A session ends after some minutes without a pack, or when
// the tables have changed. After many wrong ids from an address, new connections from there can use a session only with its
// secret, so that nobody can guess an id.
class Sessions {
 public:
    static constexpr std::int64_t kSilence = 600;  // seconds without a pack after which a session ends

    // `key` signs the ids of guests. `developer` is the login id of a developer, or empty.
    Sessions(World& world, std::string key, std::string developer);

    // Null when the sender has no session.
    const Account* Find(const Sender& sender);
    // Returns the error for a sender without a session, and counts the pack as a wrong guess.
    Refusal RefuseUnknown(const Sender& sender);
    // Whether the sender has proven that the farm is theirs, by the secret or a recent login. Moving and deleting a farm
    // requires it.
    bool IsOwner(const Sender& sender, const Account& account) const;

    // Sets `account` on success. `again`: the same request was answered before, so it doesn't count as another visit.
    Refusal LogIn(const Sender& sender, const Requests::SessionAuth& request, bool again, Account*& account);

    // While it is on, logins are refused.
    void SetMaintenance(bool on) { _maintenance = on; }

 private:
    Refusal MayLogIn(const Sender& sender, const std::string& loginId, const std::string& signature) const;
    bool IsSuspected(const Sender& sender);

    World& _world;
    const std::string _key, _developer;
    bool _maintenance = false;
    MinuteCounter _guesses;  // wrong ids, by address
    GuestLimit _newcomers;   // new guests, by address
};

}  // namespace Server
