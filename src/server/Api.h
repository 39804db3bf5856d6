#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "rules/Refusal.h"
#include "server/World.h"

namespace Server {

// Answers packs of requests: runs them in order, stops at the first refusal, and keeps all that was done before it answers.
class Api {
 public:
    // `key` signs the ids of guests; `developer` is the login id of a developer, if there is one.
    Api(World& world, std::string key, std::string developer);

    std::string Answer(std::string_view message);

    // Logins are refused while it lasts.
    void SetMaintenance(bool on) { _maintenance = on; }

 private:
    struct Session {
        std::int64_t Seq = 0;  // of the player
        std::int64_t Rid = 0;
        std::uint64_t Message = 0;  // hash of the last pack, and its reply, in case the pack comes again
        std::string Reply;
        friend void Describe(auto& f, Session& r) { f("seq", r.Seq)("rid", r.Rid)("message", r.Message)("reply", r.Reply); }
    };
    struct Outcome {
        Refusal refusal;
        std::string result;
    };

    Session* FindSession(const std::string& sid);
    // The last result; `error` tells what was refused and so what was not done.
    std::string RunUntilRefused(const Requests::BaseData& pack, Requests::ResponseError& error);
    Outcome Run(const std::string& sid, const Requests::OpData& head, std::string_view request);
    Outcome LogIn(const std::string& sid, std::string_view request);
    bool MayLogIn(const std::string& loginId, const std::string& signature) const;

    World& _world;
    const std::string _key, _developer;
    std::map<std::string, Session> _sessions;
    std::vector<Storage::Entry> _endedSessions;
    std::set<std::string> _replacedSessions;  // by a login on another device; forgotten with the server
    bool _maintenance = false;
};

}  // namespace Server
