#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

// A slot of a building: a place in a production queue, or the only slot of a field, tree, hive, building site or chest.
struct PlayerSlot {
    std::int64_t Id = 0;
    std::int64_t Bid = 0;            // the id of its building
    std::int64_t CanCancelTime = 0;  // until then the work can be cancelled
    std::int64_t StartTime = 0;      // 0 when idle
    std::int64_t Duration = 0;
    std::int64_t Count = 0;  // harvests so far; in hives and honey bushes, units of nectar
    std::string Pid;         // the product in progress, or the kind of building on a building site; empty when idle
    bool Fertilized = false;
    bool Accelerate = false;      // accelerated by the catalyst
    std::int64_t AdvCounter = 0;  // how often an advert has accelerated this work
    bool NetworkWait = false;     // a request for it is pending; not sent

    friend void Describe(auto& f, PlayerSlot& r) {
        f("id", r.Id)("bid", r.Bid)("canCancelTime", r.CanCancelTime)("startTime", r.StartTime)("duration", r.Duration);
        f("count", r.Count)("pid", r.Pid)("fertilized", r.Fertilized)("axel", r.Accelerate)("advCounter", r.AdvCounter);
    }
};

}  // namespace Net::AuthResponse
