#pragma once

#include <string>
#include <string_view>

#include "records/requests/Player.h"
#include "rules/Refusal.h"
#include "server/Limits.h"
#include "server/World.h"

namespace Server {

// Who sent a pack, as far as the pack tells.
struct Sender {
    // `id` is the session's as it stands in the pack, `secret` what only the game that began it knows besides.
    Sender(std::string_view id, std::string_view secret, std::string_view token, std::string from, std::string_view known,
           bool isLocal);

    std::string Session;  // both together; empty when they cannot be one
    bool HasSecret;
    std::string_view Token;  // of the app store
    std::string From;        // whose guesses are counted together; empty for the game around this server
    bool IsKnown;            // came the way on which this session was answered before
    bool IsLocal;            // on this machine
};

// Lets players in and knows them again. A session ends after minutes without a pack or when the tables have changed, and whoever
// tries out ids finds none.
class Sessions {
 public:
    static constexpr std::int64_t kSilence = 600;  // seconds without a pack that a session outlives

    // `key` signs the ids of guests; `developer` is the login id of a developer, if there is one.
    Sessions(World& world, std::string key, std::string developer);

    const Account* Find(const Sender& sender);
    // Why there is none.
    Refusal Missing(const Sender& sender);
    // Whether he has proven again that the farm is his, as moving and deleting it asks for.
    bool IsOwner(const Sender& sender, const Account& account) const;

    // `again` says that the same request was answered before: then it is the same visit. On success the account is set.
    Refusal LogIn(const Sender& sender, const Requests::SessionAuth& request, bool again, Account*& account);

    // Logins are refused while it lasts.
    void SetMaintenance(bool on) { _maintenance = on; }

 private:
    Refusal MayLogIn(const Sender& sender, const std::string& loginId, const std::string& signature) const;
    bool IsSuspected(const Sender& sender);

    World& _world;
    const std::string _key, _developer;
    bool _maintenance = false;
    Minute _guesses;  // by address
    Pace _newcomers;  // the same
};

}  // namespace Server
