#pragma once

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
        std::string_view Secret;  // for the rest see Sender
        std::string From;
        bool IsKnown = false;
    };
    struct Reply {
        int Status = 500;  // of HTTP: then nothing of the pack has happened, and it may come again
        std::string Text;
        bool InSession = false;
    };

    Api(World& world, std::string key, std::string developer);

    // Packs that arrived together are kept in one transaction. Should that fail, each is run again by itself, so that nobody
    // suffers from another's.
    std::vector<Reply> Answer(std::span<const Pack> packs);

    void SetMaintenance(bool on) { _sessions.SetMaintenance(on); }

 private:
    struct Run;
    struct Outcome {
        Refusal refusal;
        std::string result;
    };

    void AnswerTogether(std::span<const Pack> packs, std::span<Reply> replies);
    void AnswerAlone(const Pack& pack, Reply& reply);
    void RunUntilRefused(Run& run);
    Outcome Ask(Run& run, const Requests::OpData& head, std::string_view request);
    Outcome LogIn(Run& run, std::string_view request);
    void TellNews(std::span<Run> runs);

    World& _world;
    Sessions _sessions;
    RequestLog _log;
};

}  // namespace Server
