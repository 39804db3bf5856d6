#include "rules/Chests.h"

#include <algorithm>
#include <string>

#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Slots.h"

namespace ChestUtils {

using namespace ErrorConsts;

namespace {
// The groups of goods that are drawn evenly (see DrawContents). A chest can contain any paper, but only those materials and
// tools that the configuration lists for it.
constexpr std::string_view kPapers = "land", kEvenly[] = {kPapers, "materials", "tools"};

const Net::Static::BuildData* LockedKind(const Farm& farm, const Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    return kind && HasLock(*kind) ? kind : nullptr;
}
}  // namespace

bool HasLock(const Net::Static::BuildData& kind) { return kind.Group == "chest" && !kind.Produce.empty(); }

bool IsAnyUnlocking(const Farm& farm) {
    const auto& slots = farm.player.Slots;
    return std::any_of(slots.begin(), slots.end(), [&](const auto& slot) {
        const auto build = SlotUtils::InProgress(*slot, farm.now) ? Buildings::Find(farm.player, slot->Bid) : nullptr;
        return build && LockedKind(farm, *build);
    });
}

Refusal MayUnlock(const Farm& farm, const Build& build, bool withKey) {
    const auto* kind = LockedKind(farm, build);
    if (!kind || !farm.config.FindProduct(FirstOf(kind->Produce))) return Builds::MISMATCHED_BID;
    if (farm.player.Level < Buildings::NeededLevel(*kind)) return Regions::INSUFFICIENT_PLAYER_LEVEL;
    const auto slots = SlotUtils::SlotsOf(farm.player, build.Id);
    if (slots.empty()) return Builds::NO_BUILDING_SLOT;
    if (!SlotUtils::IsEmpty(*slots.front())) return Slots::CHEST_IS_ALREADY_OPEN;
    return !withKey && IsAnyUnlocking(farm) ? Refusal(Slots::OTHER_CHEST_IS_LOCK_PICKING) : Refusal();
}

void Unlock(const Farm& farm, Net::AuthResponse::PlayerSlot& slot, const Build& build, bool withKey) {
    const auto* lock = farm.config.FindProduct(FirstOf(farm.config.FindBuild(build.Type)->Produce));
    slot.Pid = lock->Id;
    slot.StartTime = farm.now;
    slot.Duration = withKey ? 0 : lock->Duration;
}

Refusal MayOpen(const Farm& farm, const Build& build) {
    if (!LockedKind(farm, build)) return Builds::MISMATCHED_BID;
    const auto slots = SlotUtils::SlotsOf(farm.player, build.Id);
    return !slots.empty() && SlotUtils::IsComplete(*slots.front(), farm.now) ? Refusal() : Builds::CHEST_IS_CLOSED;
}

bool MayContain(const Net::Static::Static& config, const Net::Static::BuildData& chest, std::string_view product) {
    const auto isPaper = [&config](std::string_view type) {
        const auto* known = config.FindProduct(type);
        return known && known->Group == kPapers;
    };
    return std::any_of(chest.RemoveRewards.begin(), chest.RemoveRewards.end(),
                       [&](const auto& row) { return row.Type == product || (isPaper(row.Type) && isPaper(product)); });
}

Consums DrawContents(const Farm& farm, Dice& dice, const Net::Static::BuildData& kind) {
    Consums contents;
    const auto has = [&](const std::string& type) {
        std::int64_t amount = Inventory::Owned(farm.player, type);
        for (const auto& one : contents) amount += one.Type == type ? one.Amount : 0;
        return amount;
    };
    for (const auto& [type, amount] : Buildings::DrawRemoveRewards(dice, kind)) {
        const auto* product = farm.config.FindProduct(type);
        if (!product || !Contains(kEvenly, product->Group)) {
            Inventory::AddTo(contents, {type, amount});
            continue;
        }
        const auto mayLie = [&](const Net::Static::ProductData& other) {
            return other.Group == product->Group && MayContain(farm.config, kind, other.Id);
        };
        for (std::int64_t i = 0; i < amount; ++i) {
            const std::string* rarest = &type;
            for (const auto& other : farm.config.ProductDatas)
                if (mayLie(other) && has(other.Id) < has(*rarest)) rarest = &other.Id;
            Inventory::AddTo(contents, {*rarest, 1});
        }
    }
    return contents;
}

Handful TakeFromBox(const Farm& farm, const Build& box) {
    Handful handful;
    for (const auto& [type, amount] : ProjectUtils::Uniquelize(box.RemoveRewards)) {
        const std::int64_t most = ProjectUtils::GetConstLong(farm, "submarineRewardPerClick_" + type);
        const std::int64_t taken = most > 0 ? std::min(amount, most) : amount;  // no constant: everything at once
        handful.Taken.push_back({type, taken});
        if (amount > taken) handful.Left.push_back({type, amount - taken});
    }
    return handful;
}

}  // namespace ChestUtils
