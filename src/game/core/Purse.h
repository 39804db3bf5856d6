#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class StorageType : int;
struct Session;

// The amounts that the player owns, that still fly to their counters, and that waiting requests will bring or take. Part of
// Global; Inventory.h changes them.
class Purse {
 public:
    explicit Purse(const Session& session) : _session(session) {}

    struct AnimatedConsum;  // an amount that flies to its counter
    struct ConsumPack;      // goods that a waiting request will bring or take
    using Amounts = std::map<std::string, std::int64_t, std::less<>>;

    Amounts Total_Consums;     // owned and still flying
    Amounts Animated_Consums;  // flying only
    std::vector<std::shared_ptr<AnimatedConsum>> AnimatedConsumTimeouts;
    Amounts Waitable_IncomingConsums, Waitable_OutgoingConsums;
    std::vector<std::shared_ptr<ConsumPack>> WaitableConsumPacks;
    std::map<std::string, std::int32_t, std::less<>> Waitable_Buildings;

    void UpdateTotalConsums();                      // recalculates all of them
    void UpdateTotalConsum(std::string_view type);  // recalculates this one; call after its amounts have changed
    // Units in the barn or the silo, including those that still fly there and those that waiting requests will bring.
    std::int64_t StorageFill(StorageType storage) const { return _storageFill[int(storage)]; }

 protected:
    void Empty();  // keeps only the amounts of the last session's requests that have no reply yet

 private:
    std::int64_t Stored(std::string_view type) const;

    const Session& _session;
    std::int64_t _storageFill[2] = {};
    Amounts _countedIncoming;  // the part of Waitable_IncomingConsums that _storageFill includes
};
