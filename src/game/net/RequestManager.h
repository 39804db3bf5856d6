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
    std::string Text;  // its fields as JSON, without those of OpData
    std::int64_t Now = 0;
    std::string LogText;  // Text without secrets, for the log
    std::int64_t Cid = 0;
    Callback<const std::string&> ResponseCallback;
    Callback<const OpError&> ErrorCallback;
    bool NeedLog = true;
    bool NeedTruncResponse = false;
};

// Collects requests in packs, one for each quarter of a second, and sends one pack after the other. So the server gets
// everything in the order in which the player did it. Every request is answered once, whatever happens.
//
// Without a reply it is unknown what the server has done. So the pack is sent again, unchanged, until there is a reply: the
// server recognises its number, does nothing twice and repeats the reply. Meanwhile the player plays on; a window tells them
// when it takes long. A pack is given up only when the game leaves the farm, or when the server answers other requests but not
// this one. Then the next login loads the farm as the server has it.
class RequestManager final : public Singleton<RequestManager> {
 public:
    // `atOnce` closes the pack, which is sent as soon as the one before has a reply.
    void Send(ServerOperation operation, bool atOnce);
    void SendPack();  // closes the open pack
    // For leaving the farm: sends everything and waits for the replies, at most this long. Requests without a reply then fail.
    void Flush(float seconds);
    bool IsIdle() const { return _open.empty() && _pendingOperations.empty() && !_inFlight; }

    void Update() override;

 private:
    struct Pack {
        std::string Session, Secret;  // the session in which the requests were made
        std::vector<ServerOperation> Operations;
    };
    struct RequestState;

    void AwakeSingleton() override;
    void SendNext();
    void Post(Pack pack);
    void Transmit();
    void Answered(const std::shared_ptr<RequestState>& state, const HttpAnswer& answer);
    bool WillSendAgain(RequestState& state) const;
    void WatchConnection();
    void ShowConnection(bool isBroken);
    void TestConnection(const std::shared_ptr<RequestState>& state);
    void GiveUp(RequestState& state);
    void Dispatch(RequestState& state, const HttpAnswer& answer);
    void DispatchReply(RequestState& state, const std::string& text);
    static std::string LogOf(const RequestState& state);

    std::string _openSession, _openSecret;
    std::vector<ServerOperation> _open;
    std::deque<Pack> _pendingOperations;
    std::shared_ptr<RequestState> _inFlight;
    bool _isLeaving = false, _isBroken = false;
    TickTimer _sendPacketTimer{250}, _sendTimer{50}, _connectionTimer{1000};
    static inline std::int64_t _id = 0;  // the number of the last pack, for as long as the program runs
};
