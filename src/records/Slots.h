#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

// A place where a building works: queues, fields, trees, hives, building sites, chests.
struct PlayerSlot {
    std::int64_t Id = 0;
    std::int64_t Bid = 0;            // its building
    std::int64_t CanCancelTime = 0;  // until then the work may be taken back
    std::int64_t StartTime = 0;      // 0 when idle
    std::int64_t Duration = 0;
    std::int64_t Count = 0;  // nectar units collected so far
    std::string Pid;         // the product at work, empty when idle
    bool Fertilized = false;
    bool Accelerate = false;      // the catalyst was at work when it started
    std::int64_t AdvCounter = 0;  // advert accelerations used
    bool NetworkWait = false;     // a request is on its way

    friend void Describe(auto& f, PlayerSlot& r) {
        f("id", r.Id)("bid", r.Bid)("canCancelTime", r.CanCancelTime)("startTime", r.StartTime)("duration", r.Duration);
        f("count", r.Count)("pid", r.Pid)("fertilized", r.Fertilized)("axel", r.Accelerate)("advCounter", r.AdvCounter);
    }
};

}  // namespace Net::AuthResponse
