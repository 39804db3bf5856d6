#include "game/services/Reminders.h"

#include <algorithm>

#include "base/Lookup.h"
#include "game/core/LocalizeManager.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Kinds.h"
#include "rules/Slots.h"
#include "rules/Timers.h"

namespace Reminders {

namespace {

using Net::AuthResponse::PlayerSlot;
using Net::Static::BuildData;

struct Work {
    const BuildData* Building;
    const PlayerSlot* Slot;  // the slot in this building that ends last
};

std::vector<Work> RunningWork(const Farm& farm) {
    std::vector<const PlayerSlot*> slots;
    for (const auto& slot : farm.player.Slots)
        if (SlotUtils::InProgress(*slot, farm.now)) slots.push_back(slot.get());
    const auto byBuilding = [](const PlayerSlot* a, const PlayerSlot* b) { return a->Bid < b->Bid; };
    std::stable_sort(slots.begin(), slots.end(), byBuilding);
    std::vector<Work> running;
    if (slots.empty()) return running;
    PlayerSlot sought;
    for (const auto& build : farm.player.Builds) {
        sought.Bid = build->Id;
        const auto [from, to] = std::equal_range(slots.begin(), slots.end(), &sought, byBuilding);
        if (from == to) continue;
        const auto last = std::max_element(from, to, [](const PlayerSlot* a, const PlayerSlot* b) {
            return SlotUtils::GetEndTime(*a) < SlotUtils::GetEndTime(*b);
        });
        if (const auto* kind = Buildings::KindOf(farm, *build)) running.push_back({kind, *last});
    }
    return running;
}

std::string TextOf(const Farm& farm, const Row& row, LocalizeManager::Values values = {}) {
    values["name"] = farm.player.Name.empty() ? LocalizeManager::Get("authorization.guest.name") : farm.player.Name;
    return LocalizeManager::Get("notif." + row.Id, values);
}

std::optional<Reminder> OfKind(const Farm& farm, const Row& row, const std::vector<Work>& running) {
    if (row.Type == "exped_drift" || row.Type == "exped_return") {
        const auto& voyage = *farm.player.Expedition;
        const std::int64_t left = voyage.Timer ? ProjectUtils::GetTimeLeft(*voyage.Timer, farm.now) : 0;
        if (voyage.Comeback != (row.Type == "exped_return") || left <= row.MinTimeLimit) return {};
        return Reminder{row, left, TextOf(farm, row), farm.now + left};
    }
    const Work* last = nullptr;
    std::int64_t after = row.MinTimeLimit;
    for (const Work& work : running)
        if (const std::int64_t left = SlotUtils::GetEndTime(*work.Slot) - farm.now;
            left > after && KindOfWork(*work.Building) == row.Type) {
            last = &work;
            after = left;
        }
    if (!last) return {};
    const std::string& building = row.Type == "build" ? last->Slot->Pid : last->Building->Id;
    return Reminder{row, after,
                    TextOf(farm, row,
                           {{"building", LocalizeManager::Get("builds." + building)},
                            {"product", LocalizeManager::GetOrEmpty("products." + last->Slot->Pid + ".name")}}),
                    farm.now + after};
}

bool Applies(const Farm& farm, const Row& row, std::string_view type) {
    return row.Type == type && row.Enabled && row.FromLevel <= farm.player.Level && farm.player.Level < row.ToLevel;
}

}  // namespace

const Row* TryGetNotificationDataByType(const Farm& farm, std::string_view type) {
    for (const Row& row : farm.config.NotificationDatas)
        if (Applies(farm, row, type)) return &row;
    return nullptr;
}

std::optional<Reminder> OfWork(const Farm& farm, const std::vector<Row>& kinds) {
    const auto running = RunningWork(farm);
    for (const Row& kind : kinds)
        if (const Row* row = TryGetNotificationDataByType(farm, kind.Type))
            if (auto reminder = OfKind(farm, *row, running)) return reminder;
    return {};
}

bool Holds(const Farm& farm, const Reminder& ofWork) {
    const auto& trip = farm.player.Expedition->Timer;
    return (trip && trip->StartTime + trip->Duration == ofWork.Ends) ||
           std::ranges::any_of(farm.player.Slots, [&](const auto& slot) { return SlotUtils::GetEndTime(*slot) == ofWork.Ends; });
}

std::vector<Reminder> OfAbsence(const Farm& farm) {
    std::vector<Reminder> reminders;
    for (const Row& row : farm.config.NotificationDatas)
        if (Applies(farm, row, "retention")) reminders.push_back({row, row.Duration, TextOf(farm, row)});
    return reminders;
}

std::string_view KindOfWork(const BuildData& building) {
    constexpr std::string_view kChests[] = {"silver_chest", "golden_chest", "sink_silver_chest", "sink_golden_chest"};
    return Contains(kChests, building.Id) ? "chest" : Kinds::Of(building).Reminder;
}

std::time_t Allowed(std::time_t moment, const Hours& hours) {
    std::tm local{};
    localtime_r(&moment, &local);
    const auto within = [&](int from, int to) { return from <= local.tm_hour && local.tm_hour < to; };
    if (within(hours.From1, hours.To1) || within(hours.From2, hours.To2)) return moment;
    const bool second = within(hours.To1, hours.From2);
    if (!second && local.tm_hour >= hours.To2) ++local.tm_mday;
    local.tm_hour = second ? hours.From2 : hours.From1;
    local.tm_min = local.tm_sec = 0;
    local.tm_isdst = -1;
    return std::mktime(&local);
}

}  // namespace Reminders
