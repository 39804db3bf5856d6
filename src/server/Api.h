#pragma once

#include <chrono>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "records/requests/Request.h"
#include "rules/Refusal.h"
#include "server/Limits.h"
#include "server/Sessions.h"
#include "server/World.h"

namespace Server {

// Answers packs: lists of requests that the game sends together. Runs the requests of a pack in order up to the first
// refusal, and saves what they have changed before it replies.
class Api {
 public:
    // The members are explained at GameServer::Request.
    struct Pack {
        std::string_view Text;
        std::string_view Secret, Token;
        std::string From;
        std::string_view Known;
        bool IsLocal = false, MayWait = false;
        std::string_view Country;
    };
    struct Reply {
        int Status = 500;  // HTTP status; unless it is 200, the game may send the pack again
        std::string Text;
        std::string Session;  // the pack's session; empty when it has none
        std::chrono::steady_clock::duration Took{};
    };

    // `rescue` restores the farm of the player `seq`, which cannot be read, or with 0 repairs the whole database file. It
    // returns whether it is worth running the pack again.
    Api(World& world, std::string key, std::string developer, std::function<bool(std::int64_t seq)> rescue);

    // Saves packs that arrived together in one transaction. If that fails, runs each in a transaction of its own, so that one
    // bad pack doesn't affect the others. A pack with MayWait gets Status 0 without being run when the others have taken too
    // long.
    std::vector<Reply> Answer(std::span<const Pack> packs);

    // Since the server started.
    struct Counts {
        std::int64_t Packs = 0;
        std::int64_t Again = 0;     // conflicts in the database, after which packs were run again
        std::int64_t NotSaved = 0;  // packs that could not be saved because the database failed

        friend void Describe(auto& f, Counts& r) { f("packs", r.Packs)("again", r.Again)("notSaved", r.NotSaved); }
    };
    const Counts& Counted() const { return _counts; }

    void SetMaintenance(bool on) { _sessions.SetMaintenance(on); }

 private:
    struct Run;
    struct Outcome {
        Refusal refusal;
        std::string result;
    };

    std::vector<Reply> AnswerTogether(std::span<const Pack> packs);
    Reply AnswerAlone(const Pack& pack);
    // AfterConflict and AfterFailure undo what has changed in memory, count the failure and log it.
    void AfterConflict(const SqlConflict& conflict);
    void AfterFailure(std::string_view why, std::int64_t packs = 1);
    std::string RunPack(const Pack& pack, std::span<Run> runs);
    std::string AnswerAgain(Run& run, std::string stored);
    void RunUntilRefused(Run& run);
    Outcome RunRequest(Run& run, const Requests::OpData& head, std::string_view request, bool isLast);
    Outcome LogIn(Run& run, std::string_view request);
    void AddNews(std::span<Run> runs);

    World& _world;
    Sessions _sessions;
    const std::function<bool(std::int64_t)> _rescue;
    RequestLog _log;
    Counts _counts;
};

}  // namespace Server
