#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/Names.h"
#include "game/core/Callback.h"
#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"

// A request in its pack.
struct ServerOperation {
    std::string Method;
    std::string Text;  // its keys as JSON, without the three that every entry begins with
    std::int64_t Now = 0;
    std::string LogText;  // the same for logs, without secrets
    std::int64_t Cid = 0;
    Callback<const std::string&> ResponseCallback;
    Callback<const OpError&> ErrorCallback;
    bool NeedLog = true;
    bool NeedTruncResponse = false;
};

// Collects what the player does within a quarter of a second into packs and sends them one after the other, so the server sees
// everything in the order in which it was done. Every operation is answered once, whatever happens.
//
// Without an answer nobody knows what was done. So the pack is sent again as it is until there is one: the server knows it by its
// number, does nothing twice and repeats its reply. Meanwhile the player plays on; he hears of it when it takes long. A pack is
// given up only by who leaves the farm, or when it alone is turned away: then the next login brings the truth.
class RequestManager final : public Singleton<RequestManager> {
 public:
    // At once: closes the pack, which leaves as soon as the one before is answered.
    void Send(ServerOperation operation, bool atOnce);
    void SendPack();  // closes the open pack
    // Sends everything and waits for the answers, at most so long, and for none after that: when the farm is left.
    void Flush(float seconds);
    bool IsIdle() const { return _open.empty() && _pendingOperations.empty() && !_inFlight; }

    void Update() override;

 private:
    struct Pack {
        std::string Session, Secret;  // under which it was made
        std::vector<ServerOperation> Operations;
    };
    struct RequestState;

    void AwakeSingleton() override;
    void SendNext();
    void Post(Pack pack);
    void Transmit();
    void Answered(const std::shared_ptr<RequestState>& state, const HttpAnswer& answer);
    bool WillSendAgain(RequestState& state) const;
    void WatchLine();
    void ShowLine(bool isBroken);
    void AskForOthers(const std::shared_ptr<RequestState>& state);
    void GiveUp(RequestState& state);
    void Dispatch(RequestState& state, const HttpAnswer& answer);
    void DispatchReply(RequestState& state, const std::string& text);
    static std::string LogOf(const RequestState& state);

    std::string _openSession, _openSecret;
    std::vector<ServerOperation> _open;
    std::deque<Pack> _pendingOperations;
    std::shared_ptr<RequestState> _inFlight;
    bool _isLeaving = false, _isBroken = false;
    TickTimer _sendPacketTimer{250}, _sendTimer{50}, _lineTimer{1000};
    static inline std::int64_t _id = 0;  // counts requests, for as long as the program runs
};
