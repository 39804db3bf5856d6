#include "game/net/RequestManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Format.h"
#include "base/Lookup.h"
#include "engine/Http.h"
#include "engine/World.h"
#include "game/core/ErrorWindows.h"
#include "game/core/Global.h"
#include "game/net/Heartbeat.h"
#include "platform/AppStoreClient.h"
#include "records/Errors.h"
#include "records/requests/Request.h"

namespace {
constexpr std::size_t kMaxLoggedResponse = 2000;
constexpr std::size_t kMaxLoggedLine = 100000;

bool IsCrowded(const HttpAnswer& answer) { return answer.Status == ErrorConsts::TOO_MANY_GUESTS; }
// Whether the pack has no valid reply: none has arrived, the server could not save anything or a proxy could not reach it
// (5xx), or there are too many guests.
bool IsLost(const HttpAnswer& answer) { return answer.NoAnswer() || answer.Status >= 500 || IsCrowded(answer); }

bool OnLoadingScreen() { return Scenes::ActiveName() == "Loading"; }
}  // namespace

struct RequestManager::RequestState {
    std::int64_t rid = 0;
    std::string session, secret, text;
    // The time of the next attempt, 0 while one is under way; seconds between the last two attempts.
    double sendAgain = 0, pause = 0;
    int lastTries = 0, seconds = 0;        // attempts while leaving the farm; seconds since the first attempt
    int others = 0;                        // how often the server has answered another request, but not this one
    std::vector<ServerOperation> waiting;  // not answered yet
    std::vector<std::string> logTexts;
    bool log = false, shortReply = true;

    // Answers each chosen operation once. It is no longer in `waiting` by then, as a callback may send new requests.
    template <class Chosen, class Answer>
    void AnswerIf(Chosen chosen, Answer answer) {
        auto rest = std::stable_partition(waiting.begin(), waiting.end(), [&](auto& operation) { return !chosen(operation); });
        std::vector<ServerOperation> now(std::make_move_iterator(rest), std::make_move_iterator(waiting.end()));
        waiting.erase(rest, waiting.end());
        for (auto& operation : now) Guarded(operation.Method, [&] { answer(operation); });
    }
    void FailAll(const OpError& error) {
        AnswerIf([](auto&) { return true; }, [&](auto& operation) { operation.ErrorCallback(error); });
    }
};

void RequestManager::AwakeSingleton() {
    _sendPacketTimer.Add<&RequestManager::SendPack>(this);
    _sendTimer.Add<&RequestManager::SendNext>(this);
    _connectionTimer.Add<&RequestManager::WatchConnection>(this);
    _sendPacketTimer.Start();
    _sendTimer.Start();
    _connectionTimer.Start();
}

void RequestManager::Update() {
    _sendPacketTimer.Tick();
    _sendTimer.Tick();
    _connectionTimer.Tick();
}

void RequestManager::Send(ServerOperation operation, bool atOnce) {
    const std::string& session = Global::Instance()->SessionID();
    if (session != _openSession) SendPack();
    _openSession = session;
    _openSecret = Global::Instance()->SessionSecret();
    operation.Cid = std::int64_t(_open.size()) + 1;
    _open.push_back(std::move(operation));
    if (!atOnce) return;
    SendPack();
    SendNext();  // without waiting for the timer
}

void RequestManager::SendPack() {
    if (_open.empty()) return;
    if (!_pendingOperations.empty()) DebugX::LogWarning(Format("Pending operations: {0}", _pendingOperations.size()));
    _pendingOperations.push_back({_openSession, _openSecret, std::move(_open)});
    _open.clear();
}

void RequestManager::SendNext() {
    if (_inFlight && _inFlight->sendAgain > 0 && (_isLeaving || Time::RealNow() >= _inFlight->sendAgain)) Transmit();
    if (_inFlight || _pendingOperations.empty()) return;
    Pack pack = std::move(_pendingOperations.front());
    _pendingOperations.pop_front();
    Post(std::move(pack));
}

void RequestManager::Post(Pack pack) {
    auto state = std::make_shared<RequestState>();
    state->rid = ++_id;
    state->session = pack.Session;
    state->secret = pack.Secret;
    Requests::BaseData envelope{.Rid = state->rid, .Sid = std::move(pack.Session)};
    for (auto& operation : pack.Operations) {
        state->log |= operation.NeedLog;
        state->shortReply &= operation.NeedTruncResponse;
        const Requests::OpData head{operation.Cid, operation.Method, operation.Now};
        envelope.Pack.push_back({Requests::PackEntry(head, operation.Text)});
        state->logTexts.push_back(operation.LogText.empty() ? envelope.Pack.back().Text
                                                            : Requests::PackEntry(head, operation.LogText));
        operation.Text.clear();
    }
    state->waiting = std::move(pack.Operations);
    if (state->log) DebugX::Log(LogOf(*state));

    state->text = ToJson(envelope);
    _inFlight = std::move(state);
    Transmit();
}

// The server may take 30 seconds to answer. A lost connection ends the attempt earlier.
void RequestManager::Transmit() {
    _inFlight->sendAgain = 0;
    Http::Send(*this,
               {.Url = Global::Instance()->ServerAPIURL(),
                .Headers = {{"X-Session", _inFlight->secret}, {"X-Account", AppStoreClient::Token()}},
                .Fields = {{"msg", _inFlight->text}},
                .Timeout = 30},
               [this, state = _inFlight](const HttpAnswer& answer) {
                   if (state == _inFlight) Answered(state, answer);  // else it has been given up
               });
}

void RequestManager::Answered(const std::shared_ptr<RequestState>& state, const HttpAnswer& answer) {
    const bool isLost = IsLost(answer);
    if (isLost && WillSendAgain(*state)) {
        if (!answer.NoAnswer() && _isBroken) TestConnection(state);
        return DebugX::LogWarning(Format("No answer to _rid = {0}: {1} {2}", state->rid, answer.Status, answer.Error));
    }
    ShowConnection(false);
    if (isLost) GiveUp(*state);
    Dispatch(*state, answer);
    _inFlight = nullptr;
}

// Returns false to give the pack up: during the start-up, which tries again by itself, after three attempts while leaving the
// farm, or when the server has answered three other requests meanwhile.
bool RequestManager::WillSendAgain(RequestState& state) const {
    constexpr double kShortestPause = 0.25, kLongestPause = 5;
    constexpr int kLastTries = 3, kOthers = 3;
    if (OnLoadingScreen() || (_isLeaving && ++state.lastTries == kLastTries) || state.others >= kOthers) return false;
    state.pause = std::clamp(state.pause * 2, kShortestPause, kLongestPause);
    state.sendAgain = Time::RealNow() + state.pause;
    return true;
}

// Tells the player only after six seconds, as one lost reply needn't bother them.
void RequestManager::WatchConnection() {
    constexpr int kPatience = 6;
    if (_inFlight && ++_inFlight->seconds >= kPatience) ShowConnection(true);
}

void RequestManager::ShowConnection(bool isBroken) {
    isBroken &= !OnLoadingScreen();  // which shows the error itself
    if (std::exchange(_isBroken, isBroken) == isBroken) return;
    const auto& show = isBroken ? ErrorWindows::NetworkLost : ErrorWindows::NetworkFound;
    if (show) Guarded("the window for a lost connection", show);
}

// A proxy may reject this pack every time. If the server answers another request meanwhile, further attempts are useless.
void RequestManager::TestConnection(const std::shared_ptr<RequestState>& state) {
    Http::Send(*this,
               {.Url = Global::Instance()->ServerAPIURL(), .Fields = {{"msg", ToJson(Requests::BaseData{})}}, .Timeout = 5},
               [state](const HttpAnswer& answer) { state->others += answer.Status == 200; });
}

// Later requests of the session may depend on this one. So they are given up, too.
void RequestManager::GiveUp(RequestState& state) {
    for (Pack& pack : std::exchange(_pendingOperations, {}))
        if (pack.Session == state.session)
            std::move(pack.Operations.begin(), pack.Operations.end(), std::back_inserter(state.waiting));
        else
            _pendingOperations.push_back(std::move(pack));
}

std::string RequestManager::LogOf(const RequestState& state) {
    std::string data;
    for (const std::string& text : state.logTexts) data += (data.empty() ? "" : ",") + text;
    return Format("<color=#c1cfff>Send ({0}) operations ({1}). Data: {2}</color>", state.logTexts.size(),
                  Global::Instance()->ServerAPIURL(), "[" + data + "] _rid = " + std::to_string(state.rid));
}

void RequestManager::Dispatch(RequestState& state, const HttpAnswer& answer) {
    try {
        if (answer.Status == 200) {
            DispatchReply(state, answer.Body);
        } else {
            const std::string message = answer.Error.empty() ? "HTTP " + std::to_string(answer.Status) : answer.Error;
            DebugX::LogError(
                Format("WWW Error: [Status code: {0}] [Message: {1}] (Data: {2})", answer.Status, message, LogOf(state)));
            const auto lost = IsCrowded(answer) ? ErrorConsts::TOO_MANY_GUESTS : ErrorConsts::NETWORK_ERROR;
            state.FailAll({message, IsLost(answer) && !state.others ? lost : 0, ""});
        }
    } catch (const std::exception& error) {
        DebugX::LogError("WWW Exception: [" + answer.Body.substr(0, kMaxLoggedResponse) + "]", error);
        state.FailAll({"%#?K", 0, ""});
    }
}

void RequestManager::DispatchReply(RequestState& state, const std::string& text) {
    if (text.empty()) {
        DebugX::Log(Format("<color=#ff6e00>Response <b>NULL</b> for [<b>_rid = {0}</b>]</color>", state.rid));
        return state.FailAll({"", 0, ""});
    }
    Net::BaseResponse::BaseResponse reply;
    if (std::string error; !FromJson(text, reply, &error)) {
        DebugX::LogError("Incorrect response from server: " + error);
        return state.FailAll({"", 0, ""});
    }

    if (!state.log && reply.Event) DebugX::Log(LogOf(state));
    if (state.log || reply.Event) {
        const std::size_t limit = state.shortReply && !reply.Event ? kMaxLoggedResponse : kMaxLoggedLine;
        std::string line =
            (reply.Event ? "<color=#c1eaff>Response (event): " : "<color=#c1eaff>Response: ") + text.substr(0, limit);
        if (text.size() >= limit) line += " ... [TRUNCATED] ...";
        DebugX::Log(line + "</color>");
    }
    if (reply.Event) Heartbeat::Instance()->RegisterServerEvent(*reply.Event);

    if (const std::string errorText = reply.Error.Bare(); !errorText.empty()) {
        Requests::ResponseError error;
        if (errorText[0] != '{' || !FromJson(errorText, error)) return state.FailAll({errorText, 0, ""});
        state.AnswerIf([&](auto& operation) { return operation.Cid == error.CommandId; },
                       [&](auto& operation) { operation.ErrorCallback(OpError{"", error.Code, error.Data.Bare()}); });
        if (!error.UnDone) return state.FailAll({"%#?K", 0, ""});  // it is unknown which requests were executed
        state.AnswerIf([&](auto& operation) { return Contains(*error.UnDone, operation.Cid); },
                       [&](auto& operation) { operation.ErrorCallback(OpError{errorText, 2, ""}); });
    }
    const std::string response = reply.Response.Bare();
    state.AnswerIf([](auto&) { return true; }, [&](auto& operation) { operation.ResponseCallback(response); });
}

void RequestManager::Flush(float seconds) {
    _isLeaving = true;
    SendPack();
    const double end = Time::RealNow() + seconds * ClockSpeed();
    while (!IsIdle() && Time::RealNow() < end) {
        SendNext();
        if (!Http::Flush(float((end - Time::RealNow()) / ClockSpeed()))) break;
        SendPack();
    }
    _isLeaving = false;
    if (const auto unanswered = std::exchange(_inFlight, nullptr)) {
        GiveUp(*unanswered);
        unanswered->FailAll({"", ErrorConsts::NETWORK_ERROR, ""});
    }
}
