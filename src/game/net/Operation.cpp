#include "game/net/Operation.h"

#include "base/Format.h"
#include "base/Lookup.h"
#include "engine/draw/TextLayout.h"
#include "game/core/ErrorWindows.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/net/RequestManager.h"
#include "records/AppStore.h"
#include "records/Errors.h"
#include "records/requests/Buildings.h"
#include "records/static/Static.h"

namespace Operations {

namespace {

// Errors after which the game needn't restart. Most of them are explained to the player by the feature that asked.
constexpr std::int32_t kSilent[] = {ErrorConsts::NETWORK_ERROR,
                                    ErrorConsts::NOT_EXECUTED,
                                    ErrorConsts::Trades::IMPOSSIBLE_RETURN_PURCHASED_PRODUCT,
                                    ErrorConsts::Trades::SLOT_MISSING,
                                    ErrorConsts::Trades::NO_SUCH_SELLER,
                                    ErrorConsts::Friends::PLAYER_NOT_FRIEND,
                                    ErrorConsts::Messages::MISSING_OR_EXPIRED,
                                    AppStore::kDeliveredBefore,
                                    AppStore::kNotAccepted,
                                    ErrorConsts::Trades::REFRESH_IN_PROGRESS,
                                    ErrorConsts::Player::DAY_NOT_CHANGED,
                                    ErrorConsts::Player::DELETION_REFUSED,
                                    ErrorConsts::BoatStore::ALREADY_UPDATED,
                                    ErrorConsts::Seasons::SP_ALREADY_PURCHASED,
                                    ErrorConsts::Trades::OFFER_CHANGED,
                                    ErrorConsts::MAINTENANCE,
                                    ErrorConsts::Friends::OTHER_FRIENDS_LIMIT,
                                    ErrorConsts::Friends::SELF_FRIENDS_LIMIT,
                                    ErrorConsts::Player::NO_PLAYER_WITH_SEQ,
                                    ErrorConsts::Friends::PLAYER_INCOMING_EXPIRE,
                                    ErrorConsts::Vegetables::FRIEND_GREENHOUSE_IS_EMPTY,
                                    ErrorConsts::Vegetables::FRIEND_HELP_ALREADY_DONE};

bool OnLoadingScreen() { return Scenes::ActiveName() == "Loading"; }

// One request that waits for its answer.
struct Waiting {
    std::string Name, Method;
    Callback<const std::string&> Done;
    Failure Failed;
    std::int64_t Now = 0;  // the second in which it was asked

    void CallResponse(const std::string& text) const {
        const FarmAsOf asked(Now);
        Guarded("Inline operation [" + Method + "] response error.", [&] { Done(text); });
    }

    void CallError(const OpError& error) const {
        Guarded("Inline callbackError [" + Method + "] error.", [&] { Failed(&error); });
        if (Contains(kSilent, error.Code)) return;
        if (error.Code != ErrorConsts::UNKNOWN_SESSION)
            DebugX::LogError(Format("{0} in operation [{1}:{2}]: code=\"{3}\" msg=\"{4}\"",
                                    error.Code == 0 ? "Network error" : "Error", Name, Method, error.Code, error.Msg));
        if (!OnLoadingScreen()) AlfredError(error.Code);
    }

    // The text of a reply may also be an error.
    void Response(const std::string& text) const {
        Requests::ResponseError refusal;
        if (text.empty() || text[0] != '{' || !FromJson(text, refusal) || refusal.Code < 0) return CallResponse(text);
        const OpError error{LocalizeManager::Get("errors." + std::to_string(refusal.Code)), refusal.Code, ""};
        DebugX::LogError(Format("<b>Recieved from server error #{0}: {1}</b>", error.Code, error.Msg));
        CallError(error);
        if (ErrorWindows::Error)
            ErrorWindows::Error([code = error.Code] {
                return Format("<size=120%>{0}{1}</size>\r\n{2}", LocalizeManager::Get("error.code"), code,
                              LocalizeManager::Get("errors." + std::to_string(code)));
            });
    }
};

}  // namespace

void AlfredError(std::int32_t code) {
    Global& global = *Global::Instance();
    if (global.IsNeedReset) return;
    global.IsNeedReset = true;
    const std::string own = "error.alfred." + std::to_string(code);
    const auto text = [key = LocalizeManager::Has(own) ? own : "error.alfred.0", user = EscapeTags(global.UserName())] {
        return LocalizeManager::Get(key, {{"name", user.empty() ? LocalizeManager::Get("authorization.guest.name") : user}});
    };
    if (!ErrorWindows::Fatal) return DebugX::LogWarning(Format("{0} [{1}]", text(), code));
    ErrorWindows::Fatal(text, "error.alfred.btn.0", code, Restart);
}

void Restart() {
    constexpr float kPatience = 3;
    RequestManager::Instance()->Flush(kPatience);
    Scenes::Load("Loading");
    Global::Instance()->IsNeedReset = false;
}

void Send(Outgoing operation, Callback<const std::string&> done, Failure failed) {
    Global* global = Global::Instance();
    if (!global) return;
    const std::int64_t now = operation.Now ? operation.Now : global->MyTime();
    const Waiting waiting{std::string(operation.Name), std::string(operation.Method->Code), std::move(done), std::move(failed),
                          now};
    if (global->IsFriendFarm && !operation.Method->FromFriendFarm) {
        Guarded("Friend farm operation [" + waiting.Method + "] response fail TRUE",
                [&] { operation.HasReply ? waiting.Failed(nullptr) : waiting.Done(""); });
        return;
    }
    ServerOperation entry;
    entry.Method = waiting.Method;
    entry.Text = std::move(operation.Text);
    entry.LogText = std::move(operation.LogText);
    entry.Now = now;
    entry.NeedLog = operation.Method->Logged;
    entry.NeedTruncResponse = operation.Method->ShortReplyLog;
    entry.ResponseCallback = [waiting](const std::string& text) { waiting.Response(text); };
    entry.ErrorCallback = [waiting](const OpError& error) { waiting.CallError(error); };
    RequestManager::Instance()->Send(std::move(entry), operation.Method->AtOnce || operation.HasReply);
}

}  // namespace Operations
