#pragma once

#include <cstdint>

#include "records/Consum.h"

enum class StorageType : int;

// Resources, storage and level. Amounts in "Main" events are owned; those in "Total" events include what still flies to its
// counter. A change raises the event of its resource first, then the "Consum" event for all resources.
struct E_ChangeMainCoins {
    std::int64_t value;
    std::int64_t DeltaAmount;
};
struct E_ChangeMainRuby {
    std::int64_t value;
    std::int64_t DeltaAmount;
};
struct E_ChangeMainXP {
    std::int64_t value;
    std::int64_t DeltaAmount;
};
struct E_ChangeMainConsum {
    Net::AuthResponse::Consum Consum;
    std::int64_t DeltaAmount;
};
struct E_ChangeTotalCoins {
    std::int64_t value;
};
struct E_ChangeTotalRuby {
    std::int64_t value;
};
struct E_ChangeTotalXP {
    std::int64_t value;
};
struct E_ChangeTotalConsum {
    Net::AuthResponse::Consum Consum;
    std::int64_t DeltaAmount;
};
// This amount of a product has gone into or out of the storage.
struct E_ChangeStorageCapacity {
    StorageType Type;
    Net::AuthResponse::Consum Consum;
};
struct E_ChangeStorageLevel {
    StorageType Type;
};
// The player has enough experience for this level, which is the next one.
struct E_NeedChangeLevel {
    std::int32_t value;
};
struct E_ChangeLevel {
    std::int32_t value;
    static constexpr bool LogOnTriggered = true;
};
