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

// Answers packs of requests: runs each in order up to the first refusal, and keeps all that was done before it answers.
class Api {
 public:
    struct Pack {
        std::string_view Text;
        std::string_view Secret, Token;  // for the rest see Sender
        std::string From;
        std::string_view Known;
        bool IsLocal = false, MayWait = false;
        std::string_view Country;
    };
    struct Reply {
        int Status = 500;  // of HTTP: then nothing of the pack has happened, and it may come again
        std::string Text;
        std::string Session;  // in which it came, when there is one
        std::chrono::steady_clock::duration Took{};
    };

    // `rescue` is asked to bring back a farm that cannot be read, or with 0 to mend the whole file.
    Api(World& world, std::string key, std::string developer, std::function<bool(std::int64_t seq)> rescue);

    // Packs that arrived together are kept in one transaction. Should that fail, each is run again by itself, so that nobody
    // suffers from another's. Who may wait gets the status 0 when the others have taken long.
    std::vector<Reply> Answer(std::span<const Pack> packs);

    // Since the start.
    struct Counts {
        std::int64_t Packs = 0;     // that were answered
        std::int64_t Again = 0;     // times that some had to be run again, because somebody else was first
        std::int64_t NotSaved = 0;  // packs that were refused for the database's sake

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
    void GiveWay(const SqlConflict& conflict);  // to who was first: all is undone, and can run again
    void NotSaved(std::string_view why, std::int64_t packs = 1);
    std::string Start(const Pack& pack, std::span<Run> runs);
    std::string ReadAgain(Run& run, std::string kept);
    void RunUntilRefused(Run& run);
    Outcome Ask(Run& run, const Requests::OpData& head, std::string_view request, bool isLast);
    Outcome LogIn(Run& run, std::string_view request);
    void TellNews(std::span<Run> runs);

    World& _world;
    Sessions _sessions;
    const std::function<bool(std::int64_t)> _rescue;
    RequestLog _log;
    Counts _counts;
};

}  // namespace Server
