#include "server/GameServer.h"

#include <chrono>
#include <ctime>
#include <mutex>

#include "base/Clock.h"
#include "base/Log.h"
#include "records/Replies.h"
#include "server/Api.h"
#include "server/FarmFile.h"
#include "server/Postgres.h"
#include "server/Schema.h"
#include "server/Shared.h"
#include "server/StandInCurrency.h"

using namespace Server;

namespace {

constexpr std::string_view kSetting = "setting";
constexpr std::string_view kRestart = "serverRestart";  // event that announces one
constexpr std::int64_t kChoresEvery = 60;

std::string KeyFrom(Sql& sql, const std::string& given) {
    if (!given.empty()) return given;
    std::string key = ReadEntry(sql, kSetting, "key");
    if (key.empty()) WriteEntry(sql, kSetting, "key", key = SecureDigits(15));
    return key;
}

Sql& WithTables(Sql& sql) {
    UntilFree([&] {
        MakeTables(sql);
        MoveOldFarms(sql);
    });
    return sql;
}

// The login id that was used last, of those that match the pattern.
std::string LastLogin(Sql& sql, std::string_view pattern) {
    const auto last = sql.Query(
        "SELECT login FROM player WHERE session IS NOT NULL AND login LIKE $1 ESCAPE '!' ORDER BY seen DESC, seq DESC LIMIT 1",
        {pattern});
    return last.empty() ? "" : last[0].Text(0);
}

std::int64_t FirstSecond(const std::string& date) {
    if (date.empty()) return 0;
    if (const auto second = SecondOf(date)) return *second;
    throw std::runtime_error("invalid date " + date);
}

// A value from a query like "group=Baseline&...". The values that are used here need no decoding.
std::string ValueIn(std::string_view query, std::string_view name) {
    while (!query.empty()) {
        const std::string_view pair = query.substr(0, query.find('&'));
        if (pair.size() > name.size() && pair.starts_with(name) && pair[name.size()] == '=')
            return std::string(pair.substr(name.size() + 1));
        query.remove_prefix(std::min(pair.size() + 1, query.size()));
    }
    return "";
}

// The text between `before` at its start and `after` at its end. Empty if one of them is missing.
std::string Between(std::string_view text, std::string_view before, std::string_view after) {
    const bool fits = text.size() > before.size() + after.size() && text.starts_with(before) && text.ends_with(after);
    return fits ? std::string(text.substr(before.size(), text.size() - before.size() - after.size())) : "";
}

struct Health {
    Api::Counts counts;
    std::int64_t players = 0;  // in memory
    double slowest = 0;        // milliseconds; the longest time that requests took since the last health check
    std::string copy;          // when the newest copy of the farms was made, in UTC
    std::string damage;        // the last damage that was found in the farms' file

    friend void Describe(auto& f, Health& r) {
        f("counts", r.counts)("players", r.players)("slowest", r.slowest)("copy", r.copy)("damage", r.damage);
    }
};

}  // namespace

struct GameServer::Parts {
    explicit Parts(const ServerOptions& options)
        : content(options.Content, options.Start),
          file(options.Database.empty() ? std::make_unique<FarmFile>(options.Data) : nullptr),
          remote(file ? nullptr : OpenPostgres(options.Database)),
          sql(WithTables(file ? static_cast<Sql&>(file->Tables()) : *remote)),
          key(KeyFrom(sql, options.Key)),
          clock(options.Speed, std::max(World::SavedTime(sql, std::time(nullptr)), FirstSecond(options.Date))),
          store(content, sql, clock),
          world(content, sql, store, clock, options.Seed ? options.Seed : SecureSeed()),
          api(world, key, options.Developer, [this](std::int64_t seq) { return Rescue(seq); }) {
        UntilFree([this] { world.CreateNeighbours(); });
        // The announced restart has happened. Removes the event for players who have not received it yet.
        UntilFree([this] { sql.Do("DELETE FROM news WHERE event = $1", {kRestart}); });
        sql.Hurry();
    }

    // Restores a farm that cannot be read, or with 0 repairs the whole file.
    bool Rescue(std::int64_t seq) {
        const bool isDone = file && (seq ? file->Rescue(seq) : file->Repair());
        SaveAgainIfRebuilt();
        return isDone;
    }

    // The rebuilt file may have some farms only as they were at the last copy. Those in memory are newer.
    void SaveAgainIfRebuilt() {
        if (!file || rebuilt == file->TimesRebuilt()) return;
        rebuilt = file->TimesRebuilt();
        world.RewriteAll();
    }

    void AnswerConfiguration(const std::string& group, const Request& request, Reply& reply) const {
        const Content::Document& document = content.Of(group);
        reply.Tag = document.Cache();
        reply.Status = request.KnownTag == reply.Tag ? 304 : 200;
        if (reply.Status == 200) reply.Pieces = document.Pieces();
    }

    Health HealthNow() {
        return {api.Counted(), world.Players(), std::exchange(slowest, 0), file ? file->NewestCopy() : "",
                file ? file->Damage() : ""};
    }

    // Whether packs can be saved. Tries it by writing something, because at night there may be no packs. Also false if a pack
    // could not be saved since the last call.
    bool IsKeeping() {
        const std::int64_t before = std::exchange(notSaved, api.Counted().NotSaved);
        try {
            SqlTransaction transaction(sql);
            WriteEntry(sql, kSetting, "health", std::to_string(clock.Now()));
            transaction.Commit();
        } catch (const SqlConflict&) {  // another server writes the same row
        } catch (const SqlError& error) {
            LogLine(LogLevel::Error, std::string("The health check cannot save anything: ") + error.what());
            return false;
        }
        return before == notSaved;
    }

    // Whether an announced restart is due. Games restart some seconds before it, and have to wait for the next server: if
    // that has other tables, they would have to restart again.
    bool IsLeaving() const {
        // Seconds before and after the announced time in which the restart is due.
        constexpr std::int64_t kEarly = 5, kLate = 30;
        const std::int64_t left = restartsAt - clock.Now();
        return left <= kEarly && left > -kLate;
    }

    void AnswerAlone(const Request& request, Reply& reply) {
        reply.Status = 404;
        if (request.IsPost) {
            const std::string what = Between(request.Path, "/store/", "");
            if (what.empty()) return;
            reply.Text = store.Answer(what, request.Text);
            reply.Status = reply.Text.empty() ? 403 : 200;
        } else if (request.Path == "/api") {
            reply = IsLeaving() ? Reply{.Status = 503} : Reply{.Status = 200, .Text = "OK"};
        } else if (request.Path == "/api/health") {
            reply = {.Status = IsKeeping() ? 200 : 503, .Text = ToJson(HealthNow())};
        } else if (request.Path == "/static.json") {
            AnswerConfiguration(ValueIn(request.Query, "group"), request, reply);
        } else if (request.Path == "/convert") {
            const Currency::Query query{ValueIn(request.Query, "from"), ValueIn(request.Query, "to"),
                                        std::atof(ValueIn(request.Query, "amount").c_str())};
            reply = {.Status = 200, .Text = ToJson(ConvertCurrency(query, clock.Now()))};
        } else if (const std::string group = Between(request.Path, "/static/", ".json"); !group.empty()) {
            AnswerConfiguration(group, request, reply);
        }
    }

    Content content;
    const std::unique_ptr<FarmFile> file;  // null if there is a `remote`
    const std::unique_ptr<Sql> remote;
    Sql& sql;
    const std::string key;
    Clock clock;
    StandInStore store;
    World world;
    Api api;
    std::int64_t chores = 0;                        // server time at which chores are due again
    std::int64_t restartsAt = 0;                    // server time of the announced restart
    int rebuilt = file ? file->TimesRebuilt() : 0;  // at the last SaveAgainIfRebuilt
    double slowest = 0;
    std::int64_t notSaved = 0;  // Counts::NotSaved at the last health check
    mutable std::mutex mutex;   // locks everything here
};

GameServer::GameServer(const ServerOptions& options) : _parts(new Parts(options)) {}
GameServer::~GameServer() = default;

// A login is slow: it reads and sends a whole farm. JSON escapes may hide its method name.
std::chrono::steady_clock::duration GameServer::Guess(const Request& request) {
    using namespace std::chrono_literals;
    const std::string& text = request.Text;
    const bool isLogin = text.find(Requests::SessionAuth::kMethod.Code) != text.npos || text.find('\\') != text.npos;
    return text.size() * 1us + (isLogin ? 5ms : 0ms);
}

std::vector<GameServer::Reply> GameServer::Answer(std::span<const Request> requests) {
    std::vector<Reply> replies(requests.size());
    std::vector<Api::Pack> packs;
    std::vector<std::size_t> places;
    const std::lock_guard lock(_parts->mutex);
    _parts->content.UpdateDates(_parts->clock.Now());
    const auto begin = std::chrono::steady_clock::now();
    for (std::size_t i = 0; i < requests.size(); ++i) {
        const Request& request = requests[i];
        if (request.IsPost && request.Path == "/api") {
            packs.push_back({request.Text, request.Secret, request.Token, request.From, request.Known, request.IsLocal,
                             request.MayWait, request.Country});
            places.push_back(i);
        } else {
            Guarded(request.Path, [&] { _parts->AnswerAlone(request, replies[i]); });
        }
    }
    auto answers = _parts->api.Answer(packs);
    for (std::size_t i = 0; i < answers.size(); ++i)
        replies[places[i]] = {.Status = answers[i].Status,
                              .Text = std::move(answers[i].Text),
                              .Session = std::move(answers[i].Session),
                              .Took = answers[i].Took};
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - begin;
    _parts->slowest = std::max(_parts->slowest, took.count());
    return replies;
}

void GameServer::Tidy() {
    const std::lock_guard lock(_parts->mutex);
    Parts& parts = *_parts;
    parts.world.UnloadSilent();
    const auto rewrite = [&](std::int64_t seq) { return parts.world.Rewrite(seq); };
    if (parts.file) Guarded("backing up the farms", [&] { parts.file->Copy(rewrite); });
    parts.SaveAgainIfRebuilt();
    if (parts.clock.Now() < parts.chores) return;
    parts.chores = parts.clock.Now() + kChoresEvery;
    DoChores(parts.world, [&](std::int64_t seq) { parts.Rescue(seq); });
}

const std::string& GameServer::Key() const { return _parts->key; }

std::int64_t GameServer::Now() const {
    const std::lock_guard lock(_parts->mutex);
    return _parts->clock.Now();
}

void GameServer::SetSpeed(double speed) {
    const std::lock_guard lock(_parts->mutex);
    _parts->clock.SetSpeed(speed);
}

void GameServer::SkipTime(std::int64_t seconds) {
    const std::lock_guard lock(_parts->mutex);
    _parts->clock.Skip(seconds);
}

void GameServer::SetMaintenance(bool on) {
    const std::lock_guard lock(_parts->mutex);
    _parts->api.SetMaintenance(on);
}

void GameServer::AnnounceRestart(int secondsLeft) {
    const std::lock_guard lock(_parts->mutex);
    _parts->restartsAt = _parts->clock.Now() + secondsLeft;
    _parts->world.PushToAll(kRestart, ToJson(Requests::ServerRestartData{secondsLeft}));
}

std::shared_ptr<Net::AuthResponse::Player> GameServer::PlayerOf(const std::string& loginId) const {
    const std::lock_guard lock(_parts->mutex);
    World& world = _parts->world;
    std::shared_ptr<Net::AuthResponse::Player> copy;
    UntilFree([&] {
        try {
            const Account* account = world.FindByLogin(loginId.empty() ? LastLogin(_parts->sql, "%") : loginId);
            copy = account ? std::make_shared<Net::AuthResponse::Player>(Clone(account->Player)) : nullptr;
            if (copy) FillIn(world, *copy);
            world.Save();  // throws SqlConflict if another server has changed the farm
            world.Saved();
        } catch (const SqlConflict&) {
            world.Forget();
            throw;
        }
    });
    return copy;
}

std::string GameServer::LastGuest() const {
    const std::lock_guard lock(_parts->mutex);
    return LastLogin(_parts->sql, "gen!_%");
}
