#include "server/Api.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/CryptoUtils.h"
#include "base/Log.h"
#include "records/requests/Player.h"
#include "rules/Rewards.h"
#include "server/Days.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr std::string_view kSession = "session";
// Seconds that a request may have been on its way. Whoever tells an earlier time would let his crops grow before they are sown.
constexpr std::int64_t kLongestWay = 120;

std::string ReplyOf(const Requests::ResponseError* error, const std::string& result, std::int64_t rid, std::int64_t now,
                    std::optional<Net::BaseResponse::BaseServerEvent> event) {
    Net::BaseResponse::BaseResponse reply;
    if (error) reply.Error.Text = ToJson(*error);
    reply.Response.Text = result;
    reply.Rid = rid;
    reply.T = now;
    reply.Event = std::move(event);
    return ToJson(reply);
}

// The oldest thing that the player has not been told yet.
std::optional<Net::BaseResponse::BaseServerEvent> NextEvent(World& world, std::int64_t seq) {
    const Account* account = world.Find(seq);
    if (!account || account->Events.empty()) return {};
    auto& events = world.Change(seq)->Events;
    auto event = std::move(events.front());
    events.erase(events.begin());
    return event;
}

}  // namespace

Api::Api(World& world, std::string key, std::string developer)
    : _world(world), _key(std::move(key)), _developer(std::move(developer)) {}

Api::Session* Api::FindSession(const std::string& sid) {
    const auto known = _sessions.find(sid);
    if (known != _sessions.end()) return &known->second;
    Session session;
    const std::string text = _world.storage.Read(kSession, sid);
    return !text.empty() && FromJson(text, session) ? &(_sessions[sid] = std::move(session)) : nullptr;
}

std::string Api::Answer(std::string_view message) {
    Requests::BaseData pack;
    std::string fault;
    if (!FromJson(message, pack, &fault)) {
        LogLine(LogLevel::Warning, "A request that cannot be read: " + fault);
        return R"({"error":"The request cannot be read"})";
    }
    const std::uint64_t hash = std::hash<std::string_view>()(message);
    if (const Session* session = FindSession(pack.Sid);
        session && !session->Reply.empty() && session->Rid == pack.Rid && session->Message == hash)
        return session->Reply;

    Requests::ResponseError error;
    const std::string result = RunUntilRefused(pack, error);
    Session* session = FindSession(pack.Sid);
    auto event = session ? NextEvent(_world, session->Seq) : std::nullopt;
    std::string reply = ReplyOf(error.Code >= 0 ? &error : nullptr, result, pack.Rid, _world.clock.Now(), std::move(event));
    std::vector<Storage::Entry> alongWith = std::exchange(_endedSessions, {});
    if (session && _world.HasChanges()) {
        session->Rid = pack.Rid;
        session->Message = hash;
        session->Reply = reply;
        alongWith.push_back({kSession, pack.Sid, ToJson(*session)});
    }
    _world.Save(std::move(alongWith));
    return reply;
}

std::string Api::RunUntilRefused(const Requests::BaseData& pack, Requests::ResponseError& error) {
    std::string result;
    std::vector<std::int64_t> places;
    for (const RawJson& request : pack.Pack) {
        Requests::OpData head;
        const bool readable = FromJson(request.Text, head);
        if (head.Cid == 0) head.Cid = static_cast<std::int64_t>(places.size()) + 1;
        places.push_back(head.Cid);
        if (error.Code >= 0) {
            error.UnDone->push_back(head.Cid);
            continue;
        }
        try {
            Outcome outcome = readable ? Run(pack.Sid, head, request.Text) : Outcome{ErrorConsts::REFUSED, {}};
            if (outcome.refusal) {
                LogLine(LogLevel::Info, "Refused " + head.Method + " with " + std::to_string(outcome.refusal.Code));
                error = {outcome.refusal.Code, head.Cid, std::vector<std::int64_t>{}, {outcome.refusal.Data}};
            } else if (!outcome.result.empty()) {
                result = std::move(outcome.result);
            }
        } catch (const std::exception& exception) {
            // What the request had changed so far is unknown, so nothing of the whole pack has happened.
            LogCaught(head.Method, exception);
            _world.Forget();
            _endedSessions.clear();
            result.clear();
            error = {ErrorConsts::REFUSED, head.Cid, places, {}};
            error.UnDone->pop_back();
        }
    }
    return result;
}

Api::Outcome Api::Run(const std::string& sid, const Requests::OpData& head, std::string_view request) {
    if (head.Method == Requests::SessionAuth::kMethod.Code) return LogIn(sid, request);
    const Session* session = FindSession(sid);
    const Account* known = session ? _world.Find(session->Seq) : nullptr;
    if (!known || known->SessionId != sid)
        return {_replacedSessions.contains(sid) ? ErrorConsts::OTHER_DEVICE : ErrorConsts::UNKNOWN_SESSION, {}};

    const Handler* handler = FindHandler(head.Method);
    if (!handler) {
        LogLine(LogLevel::Warning, "Nobody answers " + head.Method + " yet");
        return {ErrorConsts::NOT_BUILT_YET, {}};
    }
    if (handler->access == Access::Developers && !known->Player.IsDeveloper) return {ErrorConsts::REFUSED, {}};

    Account& account = *_world.Change(session->Seq, handler->access != Access::Reads);
    const std::int64_t now = _world.clock.Now(), earliest = std::max(account.LastNow, now - kLongestWay);
    account.LastNow = std::clamp(head.Now, earliest, std::max(earliest, now + ProjectUtils::kClockGrace));
    Effects books;
    Farm farm{account.Player, _world.ConfigOf(account), account.LastNow, _world.dice, books};
    Call call{_world, account, farm, {}};
    Refusal refusal = handler->run(call, request);
    return {std::move(refusal), std::move(call.result)};
}

bool Api::MayLogIn(const std::string& loginId, const std::string& signature) const {
    if (loginId.starts_with("gen_")) return loginId.size() > 8 && signature == CryptoUtils::GetMD5Hash(loginId + "_" + _key);
    return _world.store.HasSignedIn(loginId);
}

Api::Outcome Api::LogIn(const std::string& sid, std::string_view text) {
    Requests::SessionAuth request;
    if (!FromJson(text, request) || sid.size() < 10) return {ErrorConsts::REFUSED, {}};
    if (_maintenance) return {ErrorConsts::MAINTENANCE, {}};
    if (!MayLogIn(request.Uid, request.Auth.Sig)) {
        LogLine(LogLevel::Warning, "Refused the login of ..." +
                                       request.Uid.substr(request.Uid.size() - std::min<std::size_t>(4, request.Uid.size())));
        return {ErrorConsts::REFUSED, {}};
    }
    const Account* known = _world.FindByLogin(request.Uid);
    Account& account = known ? *_world.Change(known->Player.ShortUid) : _world.Create(request.Uid, _world.content.Beginner());
    const Session* session = FindSession(sid);
    if (session && session->Seq != account.Player.ShortUid) return {ErrorConsts::UNKNOWN_SESSION, {}};

    const std::int64_t now = _world.clock.Now();
    auto& player = account.Player;
    if (request.Uid == account.LoginId) _world.ForgetFormerLogin(account);
    if (player.Name.empty()) player.Name = request.Name;
    if (!_developer.empty() && _developer == request.Uid) player.IsDeveloper = true;
    Days::LogIn(_world, account, now);

    if (account.SessionId != sid && !account.SessionId.empty()) {
        _sessions.erase(account.SessionId);
        _endedSessions.push_back({kSession, account.SessionId, ""});
        constexpr std::size_t kRemembered = 10'000;
        if (_replacedSessions.size() >= kRemembered) _replacedSessions.clear();
        _replacedSessions.insert(account.SessionId);
    }
    account.SessionId = sid;
    _sessions[sid].Seq = player.ShortUid;

    const Net::AuthResponse::AuthResponse reply{std::shared_ptr<Net::AuthResponse::Player>(std::shared_ptr<void>(), &player),
                                                now,
                                                {},
                                                _world.content.Of(player.Group).Cache()};
    return {{}, ToJson(reply)};
}

}  // namespace Server
