#include "server/Api.h"

#include <algorithm>
#include <map>
#include <optional>
#include <utility>

#include "base/EnumName.h"
#include "base/Log.h"
#include "records/requests/Player.h"
#include "rules/Timers.h"
#include "server/Contests.h"
#include "server/FarmRows.h"
#include "server/Shared.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using Steady = std::chrono::steady_clock;

// How many seconds ago a request may claim to have been made: as long as a session survives without a connection. If it were
// more, players could claim to have sown long ago, and harvest at once.
constexpr std::int64_t kLongestWay = Sessions::kSilence;
constexpr int kTries = 10;
constexpr std::size_t kLargestPack = 250;
// As many requests as a very busy player sends in a pack. Any further ones run only until kLongestRun is over.
constexpr std::size_t kUsualPack = 50;
constexpr auto kLongestRun = std::chrono::milliseconds(30);
constexpr std::ptrdiff_t kMostCommas = 20 * kLargestPack;  // in a pack: a short text with more could become a very long list
constexpr auto kTurn = std::chrono::milliseconds(20);      // after this time packs with MayWait have to wait

constexpr std::string_view kUnreadable = R"({"error":"The request cannot be read"})";

// Saves the points that a player scores in a contest at once, so that others see them.
class ContestScores final : public Effects {
 public:
    explicit ContestScores(World& world) : _world(world) {}
    void TaskCounted(OwnFarm& farm, std::string_view tracker) override {
        if (tracker == "rating") Contests::SaveScore(_world, farm);
    }

 private:
    World& _world;
};

// Thrown when a handler has failed with an exception instead of refusing: nothing of the pack may be saved.
struct Failed {
    std::string method;
    std::exception_ptr why;
    Requests::ResponseError answer;
};

std::string ReplyOf(const Requests::ResponseError& error, const std::string& result, std::int64_t rid, std::int64_t now,
                    std::optional<Net::BaseResponse::BaseServerEvent> event) {
    Net::BaseResponse::BaseResponse reply;
    if (error.Code >= 0) reply.Error.Text = ToJson(error);
    reply.Response.Text = result;
    reply.Rid = rid;
    reply.T = now;
    reply.Event = std::move(event);
    return ToJson(reply);
}

}  // namespace

// A pack that is being answered.
struct Api::Run {
    Requests::BaseData pack;
    std::optional<Sender> sender;
    std::string_view country;
    std::uint64_t hash = 0;
    bool isRepeated = false;              // the pack was answered before
    std::optional<std::size_t> original;  // index of the same pack, if it has arrived twice at the same time
    int status = 200;                     // HTTP status of the reply
    Steady::duration took{};
    Requests::ResponseError error;
    std::string result;
    bool isResultStored = true;  // false: if the pack is repeated, the request runs again, because it only reads
    std::int64_t seq = 0;        // player whose session it is; 0: none
    bool hasLoggedIn = false;    // in this pack
    std::string refused;         // for the log: which request was refused, and why
    std::optional<Net::BaseResponse::BaseServerEvent> news;

    bool IsOnlyLogin() const { return hasLoggedIn && pack.Pack.size() == 1; }
    bool MayBringNews() const { return seq && !isRepeated && !IsOnlyLogin(); }
};

Api::Api(World& world, std::string key, std::string developer, std::function<bool(std::int64_t)> rescue)
    : _world(world), _sessions(world, std::move(key), std::move(developer)), _rescue(std::move(rescue)) {}

std::vector<Api::Reply> Api::Answer(std::span<const Pack> packs) {
    std::vector<Reply> replies(packs.size());
    if (packs.size() > 1) {
        try {
            return AnswerTogether(packs);
        } catch (const SqlLost& lost) {
            AfterFailure(lost.what(), std::int64_t(packs.size()));
            return replies;
        } catch (const SqlConflict& conflict) {
            AfterConflict(conflict);
        } catch (...) {
            _world.Forget();  // running them one by one shows which pack has failed
        }
    }
    const auto latest = Steady::now() + kTurn;
    std::transform(packs.begin(), packs.end(), replies.begin(), [&](const Pack& pack) {
        return pack.MayWait && Steady::now() > latest ? Reply{.Status = 0} : AnswerAlone(pack);
    });
    return replies;
}

void Api::AfterConflict(const SqlConflict& conflict) {
    _world.Forget();
    ++_counts.Again;
    _log.Line(LogLevel::Info, "Again", std::string("Requests run again after a conflict: ") + conflict.what());
}

void Api::AfterFailure(std::string_view why, std::int64_t packs) {
    _world.Forget();
    _counts.NotSaved += packs;
    _log.Line(LogLevel::Error, "Not saved", "Requests could not be saved: " + std::string(why));
}

Api::Reply Api::AnswerAlone(const Pack& pack) {
    const auto refuse = [&](const Requests::ResponseError& error) -> Reply {
        Requests::BaseData read;
        FromJson(pack.Text, read);
        return {200, ReplyOf(error, {}, read.Rid, _world.clock.Now(), {})};
    };
    for (int tries = 1;; ++tries) {
        try {
            return std::move(AnswerTogether({&pack, 1})[0]);
        } catch (const SqlConflict& conflict) {
            AfterConflict(conflict);
            if (tries < kTries) continue;
            if (_rescue(0)) {  // if it has repaired the file, the conflicts came from damage
                tries = 0;
                continue;
            }
            AfterFailure("ten conflicts with other transactions");
            return {};
        } catch (const SqlDamaged& damage) {
            AfterFailure(damage.what());
            if (tries == kTries || !_rescue(0)) return {};
        } catch (const SqlError& error) {
            AfterFailure(error.what());
            return {};
        } catch (const Failed& failed) {
            _world.Forget();
            try {
                std::rethrow_exception(failed.why);
            } catch (const std::exception& why) {
                LogCaught(failed.method, why);
                return refuse(failed.answer);
            }
        } catch (const BadFarm& bad) {
            _world.Forget();
            if (tries < kTries && _rescue(bad.Seq)) continue;
            // Through `_log`, which limits the lines: others may open the same farm again and again.
            _log.Line(LogLevel::Error, "Farms that cannot be read", bad.what());
            return refuse({ErrorConsts::REFUSED, 1, {}, {}});
        } catch (const std::exception& why) {
            _world.Forget();
            LogCaught("a pack", why);
            return refuse({ErrorConsts::REFUSED, 1, {}, {}});
        }
    }
}

std::vector<Api::Reply> Api::AnswerTogether(std::span<const Pack> packs) {
    std::vector<Reply> replies(packs.size());
    std::vector<Run> runs(packs.size());
    SqlTransaction transaction(_world.sql);
    const auto latest = Steady::now() + kTurn;
    for (std::size_t i = 0; i < packs.size(); ++i) {
        const auto begin = Steady::now();
        if (packs[i].MayWait && begin > latest)
            runs[i].status = 0;
        else
            replies[i].Text = RunPack(packs[i], std::span(runs).first(i + 1));
        runs[i].took = Steady::now() - begin;
    }
    AddNews(runs);
    for (std::size_t i = 0; i < runs.size(); ++i) {
        Run& run = runs[i];
        Reply& reply = replies[i];
        if (run.original) reply = replies[*run.original];
        reply.Took = run.took;
        reply.Status = run.status;
        if (run.seq) reply.Session = run.sender->Session;
        if (run.status != 200 || !reply.Text.empty()) continue;
        const auto replyWith = [&](const std::string& result) {
            return ReplyOf(run.error, result, run.pack.Rid, _world.clock.Now(), run.news);
        };
        reply.Text = replyWith(run.result);
        const Account* known = run.seq ? _world.Find(run.seq) : nullptr;
        if (!known || !_world.IsChanged(*known)) continue;
        Account& account = *_world.Change(run.seq);
        account.Rid = run.pack.Rid;
        account.Pack = run.hash;
        account.Reply.Text = run.IsOnlyLogin() ? "" : run.isResultStored ? reply.Text : replyWith({});
    }
    _world.Save();
    transaction.Commit();
    _world.Saved();
    _counts.Packs += std::count_if(runs.begin(), runs.end(), [](const Run& run) { return run.status == 200; });
    for (const Run& run : runs)
        if (!run.refused.empty())
            _log.Line(LogLevel::Info, run.refused, run.refused + (run.seq ? " to " + PlayerForLog(run.seq) : ""));
    return replies;
}

// Runs a pack. Its run is the last of `runs`, the others are packs that arrived together with it. Returns the reply if it is
// complete already, else an empty text.
std::string Api::RunPack(const Pack& pack, std::span<Run> runs) {
    Run& run = runs.back();
    std::string fault;
    if (std::ranges::count(pack.Text, ',') > kMostCommas || !FromJson(pack.Text, run.pack, &fault) ||
        run.pack.Pack.size() > kLargestPack) {
        _log.Line(LogLevel::Warning, "Unreadable requests",
                  "A request that cannot be read: " + (fault.empty() ? "too much at once" : fault));
        return std::string(kUnreadable);
    }
    run.hash = std::hash<std::string_view>()(pack.Text);
    run.sender.emplace(run.pack.Sid, pack.Secret, pack.Token, pack.From, pack.Known, pack.IsLocal);
    run.country = pack.Country;
    const Account* account = _sessions.Find(*run.sender);
    const std::int64_t seq = account ? account->Player.ShortUid : 0;
    const auto same = std::find_if(runs.begin(), runs.end() - 1, [&](const Run& one) {
        return seq && one.seq == seq && one.hash == run.hash && one.pack.Rid == run.pack.Rid;
    });
    if (same != runs.end() - 1) {
        run.original = same - runs.begin();
        return {};
    }
    run.seq = seq;
    run.isRepeated = account && account->Rid == run.pack.Rid && account->Pack == run.hash;
    if (run.isRepeated && !account->Reply.Text.empty()) return AnswerAgain(run, account->Reply.Text);
    RunUntilRefused(run);
    return {};
}

// Answers a pack that was answered before. Results that were only read are not stored with the reply, as they may be a whole
// farm, so those requests run again.
std::string Api::AnswerAgain(Run& run, std::string stored) {
    Net::BaseResponse::BaseResponse reply;
    Requests::ResponseError error;
    if (!FromJson(stored, reply) || !reply.Response.Text.empty()) return stored;
    if (FromJson(reply.Error.Text, error) && error.UnDone) run.pack.Pack.resize(run.pack.Pack.size() - error.UnDone->size() - 1);
    RunUntilRefused(run);
    reply.Response.Text = std::move(run.result);
    return reply.Response.Text.empty() ? stored : ToJson(reply);
}

// Adds the oldest waiting event of each player to their reply. Not to the reply to a login: that is not stored, so if it got
// lost, the event would be lost with it.
void Api::AddNews(std::span<Run> runs) {
    SqlNumbers players;
    for (const Run& run : runs)
        if (run.MayBringNews()) players.push_back(run.seq);
    if (players.empty()) return;
    for (const SqlRow& row : _world.sql.Query(
             "SELECT id, seq, event, data FROM news WHERE id IN (SELECT min(id) FROM news WHERE seq IN LIST $1 GROUP BY seq)",
             {players})) {
        const std::int64_t seq = row.Number(1);
        const auto run =
            std::find_if(runs.begin(), runs.end(), [seq](const Run& one) { return one.seq == seq && one.MayBringNews(); });
        if (!_world.Change(seq)) continue;
        _world.sql.Later("DELETE FROM news WHERE id = $1", {row.Number(0)}, 1);
        run->news = {row.Text(2), {row.Text(3)}};
    }
}

void Api::RunUntilRefused(Run& run) {
    std::vector<std::int64_t> places;
    std::map<std::string_view, std::size_t> last;
    std::vector<Requests::OpData> heads(run.pack.Pack.size());
    for (std::size_t i = 0; i < heads.size(); ++i) {
        if (!FromJson(run.pack.Pack[i].Text, heads[i])) heads[i].Method.clear();
        places.push_back(heads[i].Cid ? heads[i].Cid : std::int64_t(i) + 1);
        last[heads[i].Method] = i;
    }
    const auto latest = Steady::now() + kLongestRun;
    for (std::size_t i = 0; i < heads.size(); ++i) {
        const Requests::OpData& head = heads[i];
        try {
            Outcome outcome{ErrorConsts::REFUSED, {}};
            if (i < kUsualPack || run.sender->IsInsideGame() || Steady::now() < latest)
                outcome = RunRequest(run, head, run.pack.Pack[i].Text, last[head.Method] == i);
            if (i == 0 && outcome.refusal.Code == ErrorConsts::TOO_MANY_GUESTS) {  // nothing was done yet
                run.status = outcome.refusal.Code;
                return;
            }
            if (outcome.refusal) {
                const bool isKnown = head.Method == Requests::SessionAuth::kMethod.Code || FindHandler(head.Method);
                const std::string name(EnumName(ErrorConsts::General(outcome.refusal.Code)));
                run.refused = "Refused " + (isKnown ? head.Method : "an unknown method") + " with " +
                              std::to_string(outcome.refusal.Code) + (name.empty() ? "" : " " + name);
                const std::vector<std::int64_t> rest(places.begin() + std::ptrdiff_t(i) + 1, places.end());
                run.error = {outcome.refusal.Code, places[i], rest, {outcome.refusal.Data}};
                return;
            }
            if (!outcome.result.empty()) run.result = std::move(outcome.result);
        } catch (const SqlError&) {
            throw;  // not the handler's fault
        } catch (const BadFarm&) {
            throw;
        } catch (const std::exception&) {
            std::vector<std::int64_t> others = places;
            others.erase(others.begin() + std::ptrdiff_t(i));
            throw Failed{head.Method, std::current_exception(), {ErrorConsts::REFUSED, places[i], others, {}}};
        }
    }
}

// `isLast`: no later request of the pack has the same method.
Api::Outcome Api::RunRequest(Run& run, const Requests::OpData& head, std::string_view request, bool isLast) {
    if (head.Method.empty()) return {ErrorConsts::REFUSED, {}};  // unreadable
    const Account* known = run.seq ? _world.Find(run.seq) : nullptr;
    // A late copy of an old pack: the game got the reply to another copy, and has sent newer packs since.
    if (known && !run.hasLoggedIn && run.pack.Rid < known->Rid) return {ErrorConsts::REFUSED, {}};
    if (head.Method == Requests::SessionAuth::kMethod.Code) return LogIn(run, request);
    if (!known) return {_sessions.RefuseUnknown(*run.sender), {}};
    Account& account = _world.HeardFrom(*known);

    const Handler* handler = FindHandler(head.Method);
    if (!handler) {
        _log.Line(LogLevel::Warning, "Unknown methods", "Unknown method " + head.Method.substr(0, 64));
        return {ErrorConsts::NOT_BUILT_YET, {}};
    }
    if (handler->access == Access::Developers && !account.Player.IsDeveloper) return {ErrorConsts::REFUSED, {}};
    if (handler->access == Access::Owner && !_sessions.IsOwner(*run.sender, account)) return {ErrorConsts::UNKNOWN_SESSION, {}};
    // A reply has room for one result, so of several requests that read the same only the last one runs. When a pack is
    // answered again, requests that change something don't run again.
    const bool reads = handler->access == Access::Reads;
    if (reads ? !isLast : run.isRepeated) return {};

    // In real seconds: when the server's clock runs faster, more of its seconds are allowed.
    const auto longestWay = std::int64_t(kLongestWay * std::max(1., _world.clock.Speed()));
    // The game that contains this server has the same clock, and its session never times out, because the device may have
    // slept. So its requests may be older.
    const std::int64_t now = _world.clock.Now(),
                       earliest = std::max(account.LastNow, run.sender->IsInsideGame() ? 0 : now - longestWay);
    const std::int64_t told = std::clamp(head.Now, earliest, std::max(earliest, now + Timers::kClockGrace));
    ContestScores effects(_world);
    OwnFarm farm{account.Player, _world.ConfigOf(account), told, effects};
    Call call{_world, account, farm, run.sender->Token};
    std::string reply;
    Refusal refusal = handler->run(call, request, reply);
    account.LastNow = refusal ? told : farm.now;
    if (!refusal && !reads) _world.Change(run.seq);
    if (!reply.empty()) run.isResultStored = !reads;
    return {std::move(refusal), std::move(reply)};
}

Api::Outcome Api::LogIn(Run& run, std::string_view text) {
    Requests::SessionAuth request;
    if (!FromJson(text, request) || run.hasLoggedIn) return {ErrorConsts::REFUSED, {}};
    Account* account = nullptr;
    if (Refusal refusal = _sessions.LogIn(*run.sender, request, run.isRepeated, account)) return {std::move(refusal), {}};
    if (!run.country.empty()) account->Player.Country = run.country;
    _world.HeardFrom(*account);
    run.seq = account->Player.ShortUid;
    run.hasLoggedIn = true;
    run.isResultStored = false;

    const auto shown = std::make_shared<Net::AuthResponse::Player>(account->Player);
    FillIn(_world, *shown);
    return {{}, ToJson(Net::AuthResponse::AuthResponse{shown, _world.clock.Now(), {}, _world.content.Of(shown->Group).Cache()})};
}

}  // namespace Server
