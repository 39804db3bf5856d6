#include "game/core/Purse.h"

#include <algorithm>

#include "base/Lookup.h"
#include "game/core/Session.h"
#include "records/Player.h"
#include "rules/Inventory.h"

std::int64_t Purse::Stored(std::string_view type) const {
    return std::max<std::int64_t>(0, ValueOf(Total_Consums, type) + ValueOf(_countedIncoming, type));
}

void Purse::UpdateTotalConsum(std::string_view type) {
    const auto storage = _session.Static ? Inventory::StorageOf(*_session.Static, type) : std::nullopt;
    if (storage) _storageFill[int(*storage)] -= Stored(type);
    const std::int64_t total =
        (_session.MyProfile ? ValueOf(_session.MyProfile->Consums, type) : 0) + ValueOf(Animated_Consums, type);
    if (const auto found = Total_Consums.find(type); found != Total_Consums.end())
        found->second = total;
    else
        Total_Consums.emplace(type, total);
    if (!storage) return;
    if (const std::int64_t incoming = ValueOf(Waitable_IncomingConsums, type))
        _countedIncoming.insert_or_assign(std::string(type), incoming);
    else if (const auto found = _countedIncoming.find(type); found != _countedIncoming.end())
        _countedIncoming.erase(found);
    _storageFill[int(*storage)] += Stored(type);
}

void Purse::UpdateTotalConsums() {
    Total_Consums.clear();
    _countedIncoming.clear();
    std::fill(std::begin(_storageFill), std::end(_storageFill), 0);
    if (_session.MyProfile)
        for (const auto& [type, amount] : _session.MyProfile->Consums) UpdateTotalConsum(type);
    for (const Amounts* more : {&Animated_Consums, &Waitable_IncomingConsums})
        for (const auto& [type, amount] : *more) UpdateTotalConsum(type);
}

void Purse::Empty() {
    Total_Consums.clear();
    Animated_Consums.clear();
    AnimatedConsumTimeouts.clear();
    Waitable_Buildings.clear();
    std::fill(std::begin(_storageFill), std::end(_storageFill), 0);
}
