#include "rules/Slots.h"

#include <algorithm>
#include <cmath>

#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Greenhouse.h"
#include "rules/Growth.h"
#include "rules/Inventory.h"
#include "rules/Kinds.h"
#include "rules/LevelUp.h"
#include "rules/PlayerIds.h"
#include "rules/Timers.h"

namespace SlotUtils {

using namespace ProjectUtils;
using Net::Static::BuildData;

namespace {

constexpr std::string_view kMarket = "market";

std::string_view SkipFactor(const BuildData* kind, const Slot& slot) {
    if (slot.Pid == kHoney) return "honeyAxelFactor";
    return kind ? Kinds::Of(*kind).SkipFactor : Kinds::Abilities().SkipFactor;
}

}  // namespace

std::int64_t GetNectarNeeded(const Net::Static::Static& config) {
    const auto* honey = config.FindProduct(kHoney);
    return honey && !honey->Prices.empty() ? honey->Prices[0].Amount : 0;
}
std::int64_t GetNectarLimit(const Net::Static::Static& config) {
    const auto* nectar = config.FindProduct(kNectar);
    return nectar ? nectar->CollectLimit : 0;
}

std::shared_ptr<const Slot> Find(const Net::AuthResponse::Player& player, std::int64_t id) { return FindById(player.Slots, id); }
std::shared_ptr<Slot> Find(Net::AuthResponse::Player& player, std::int64_t id) { return FindById(player.Slots, id); }

namespace {
template <class S>
std::vector<std::shared_ptr<S>> SlotsOf(const auto& all, std::int64_t buildId) {
    std::vector<std::shared_ptr<S>> slots;
    for (const auto& slot : all)
        if (slot->Bid == buildId) slots.push_back(slot);
    return slots;
}
}  // namespace
std::vector<std::shared_ptr<const Slot>> SlotsOf(const Net::AuthResponse::Player& player, std::int64_t buildId) {
    return SlotsOf<const Slot>(player.Slots, buildId);
}
std::vector<std::shared_ptr<Slot>> SlotsOf(Net::AuthResponse::Player& player, std::int64_t buildId) {
    return SlotsOf<Slot>(player.Slots, buildId);
}

bool IsEmpty(const Slot& slot) { return slot.Pid.empty(); }
bool IsStarted(const Slot& slot) { return slot.StartTime > 0 && slot.Duration >= 0 && !slot.Pid.empty(); }
bool InProgress(const Slot& slot, std::int64_t now) { return IsStarted(slot) && GetEndTime(slot) > now; }
bool IsComplete(const Slot& slot, std::int64_t now) { return IsStarted(slot) && GetEndTime(slot) <= now; }
bool IsDry(const Slot& slot) { return GetEndTime(slot) <= 0 && slot.Pid.empty() && slot.Count >= kDry; }

bool InProgressNotDry(const Slot& slot, const Net::Static::Static& config) {
    const auto* product = config.FindProduct(slot.Pid);
    return GetEndTime(slot) >= 1 && product && slot.Count < product->CollectLimit;
}

bool CanProduceCancel(const Farm& farm, const Slot& slot) {
    return farm.now <= slot.CanCancelTime && farm.player.Level >= GetConstInt(farm, "produceCancelLevel");
}

bool IsFirstProduceSlot(const Farm& farm, const Slot& slot) {
    const Slot* first = nullptr;
    for (const auto& one : farm.player.Slots)
        if (one->Bid == slot.Bid && GetEndTime(*one) > std::max<std::int64_t>(farm.now, 0) &&
            (!first || one->StartTime < first->StartTime))
            first = one.get();
    return first && first->Id == slot.Id;
}

std::int64_t GetEndTime(const Slot& slot) { return slot.StartTime + slot.Duration; }

std::int64_t GetTimeLeft(const Farm& farm, const Slot& slot) {
    if (slot.Pid == kHoney) {
        const auto missing = std::abs(GetNectarNeeded(farm.config) - slot.Count);
        return MathUtils::TrueMathRoundToLong(double(missing) * GetConstDouble(farm, "nectarInterval"));
    }
    return std::clamp<std::int64_t>(GetEndTime(slot) - farm.now, 0, std::max<std::int64_t>(0, slot.Duration));
}

float GetProgress(const Farm& farm, const Slot& slot) {
    if (slot.Pid == kHoney) {
        const auto needed = GetNectarNeeded(farm.config);
        return needed <= 0 ? 0 : std::clamp(float(needed - slot.Count) / float(needed), 0.f, 1.f);
    }
    return slot.Duration <= 0 ? 0 : std::clamp(float(GetEndTime(slot) - farm.now) / float(slot.Duration), 0.f, 1.f);
}

std::int64_t GetSlotsMaxEndTime(const Farm& farm, std::int64_t buildId, std::int64_t withoutSlot) {
    std::int64_t last = 0;
    for (const auto& slot : farm.player.Slots)
        if (slot->Bid == buildId && (withoutSlot <= 0 || slot->Id != withoutSlot) && InProgress(*slot, farm.now))
            last = std::max(last, GetEndTime(*slot));
    return last;
}

std::int64_t GetQueueStart(const Farm& farm, const Build& build, const Slot& slot) {
    const BuildData* kind = farm.config.FindBuild(build.Type);
    if (kind && Kinds::Of(*kind).Work == Kinds::Work::Each) return farm.now;
    return std::max(farm.now, GetSlotsMaxEndTime(farm, build.Id, slot.Id));
}

namespace {

// Skipping is free at the first levels. But a player could stay there on purpose and never wait again, so it is no longer free
// with far more experience than the next level needs.
bool SkipsForFree(const Farm& farm) {
    constexpr std::int64_t kLongDue = 3;
    return farm.player.Level < GetConstLong(farm, "freeAxelLevel") &&
           Inventory::Owned(farm.player, "xp") <= kLongDue * PlayerUtils::GetXpForUp(farm);
}

}  // namespace

std::int64_t GetSkipPrice(const Farm& farm, const Build& build, const Slot& slot) {
    const std::int64_t left = GetTimeLeft(farm, slot);
    if (GetConstDouble(farm, "freeAxelTime") >= double(left) || SkipsForFree(farm)) return 0;
    return Timers::SkipPrice(GetConstDouble(farm, SkipFactor(farm.config.FindBuild(build.Type), slot)), left);
}

bool IsProductAccelerate(const Farm& farm, std::string_view product) {
    const auto until = farm.player.Axels.find(product);
    return until != farm.player.Axels.end() && farm.now < until->second;
}

namespace {
BuffUtils::BuffEffect BuffsOn(const Farm& farm, const Net::Static::ProductData& product, std::string_view kind, float start) {
    std::vector<std::string> payloads{product.Id, product.ResourceType};
    if (product.Group.find_first_not_of(' ') != std::string::npos) payloads.push_back(product.Group);
    if (!kind.empty()) payloads.emplace_back(kind);
    return BuffUtils::GetBuffEffect(farm, EBuffType::PRODUCE, payloads, start);
}
}  // namespace

std::vector<const Net::Static::BuffData*> GetProduceBuffs(const Farm& farm, const Net::Static::ProductData& product,
                                                          std::string_view kind) {
    return BuffsOn(farm, product, kind, 1).BuffDatas;
}

WorkTime ProductDuration(const Farm& farm, const Net::Static::ProductData& product, std::string_view kind) {
    const bool accelerated = IsProductAccelerate(farm, product.Id);
    const float start = accelerated ? float(GetConstDouble(farm, "produceDurAxelFactor")) : 1;
    const float factor = BuffsOn(farm, product, kind, start).Effect;
    return {std::max<std::int64_t>(0, MathUtils::TrueMathRoundToLong(double(float(product.Duration) * factor))), accelerated};
}

std::shared_ptr<Slot> Create(OwnFarm& farm, std::int64_t buildId) {
    auto slot = std::make_shared<Slot>();
    slot->Id = NextId(farm.player);
    slot->Bid = buildId;
    farm.player.Slots.push_back(slot);
    return slot;
}

void ProduceBegin(OwnFarm& farm, Slot& slot, std::string_view id, const Build& build) {
    if (const auto* product = farm.config.FindProduct(id)) {
        const WorkTime time = ProductDuration(farm, *product, build.Type);
        slot.Pid = product->Id;
        slot.Duration = time.Seconds;
        slot.Accelerate = time.Accelerated;
    } else if (const BuildData* kind = farm.config.FindBuild(id)) {
        slot.Pid = kind->Id;
        const auto* price = GetCurrentBuildingPrice(farm, *kind, true);
        if (!price && !kind->Prices.empty()) price = &kind->Prices.back();
        slot.Duration = price ? price->Duration : 0;
    } else {
        return;
    }
    slot.StartTime = farm.now;
    slot.CanCancelTime = farm.now + GetConstLong(farm, "produceCancelLimitTime");
}

void InitAdd(OwnFarm& farm, const Build& build, std::string_view underConstruction) {
    const BuildData* kind = farm.config.FindBuild(build.Type);
    if (!kind) return;
    const auto addMarketSlot = [&farm](auto& market) {
        market.push_back(std::make_shared<Net::AuthResponse::Market>());
        market.back()->Id = NextId(farm.player);
    };
    for (std::int64_t i = 0; i < kind->StartSlots; ++i) {
        if (kind->Id == kMarket) {
            addMarketSlot(farm.player.Market);
            continue;
        }
        const auto slot = Create(farm, build.Id);
        if (Kinds::Of(*kind).Work == Kinds::Work::Itself && !kind->Produce.empty())
            ProduceBegin(farm, *slot, kind->Produce[0], build);
        if (!underConstruction.empty()) {
            slot->Pid = underConstruction;
            ProduceBegin(farm, *slot, underConstruction, build);
        }
    }
    if (kind->Id == kMarket)
        for (std::int64_t i = 0; i < kind->StartFriendsSlots; ++i) addMarketSlot(farm.player.FriendsMarket);
    if (Contains(kind->Produce, kHoney)) GrowthUtils::StartNectar(farm);
    if (kind->Group == GreenhouseUtils::kGroup)
        farm.player.Vegetables->Greenhouses.push_back(
            std::make_shared<Net::AuthResponse::VegetablesGreenhouse>(GreenhouseUtils::Build(farm, build.Id)));
}

void Reset(Slot& slot) {
    slot = {.Id = slot.Id,
            .Bid = slot.Bid,
            .Pid = {},
            .Accelerate = slot.Accelerate,
            .AdvCounter = slot.AdvCounter,
            .NetworkWait = slot.NetworkWait};
}

bool DoesHoneyBushBear(const Farm& farm) {
    const std::int64_t limit = GetNectarLimit(farm.config);
    return std::any_of(farm.player.Builds.begin(), farm.player.Builds.end(), [&](const auto& build) {
        const BuildData* kind = farm.config.FindBuild(build->Type);
        if (!kind || !Contains(kind->Produce, kNectar)) return false;
        const auto slots = SlotsOf(farm.player, build->Id);
        return slots.empty() || limit > slots[0]->Count;
    });
}

void FinishAllProduction(OwnFarm& farm) {
    if (!GetConstBool(farm, "isProductionFinishOnLevelUpEnabled")) return;
    const bool bushBears = DoesHoneyBushBear(farm);
    for (const auto& build : farm.player.Builds) {
        const BuildData* kind = farm.config.FindBuild(build->Type);
        if (!kind || !Kinds::Of(*kind).IsCollected) continue;
        for (const auto& slot : farm.player.Slots) {
            if (slot->Bid != build->Id || slot->Pid.empty()) continue;
            if (slot->Pid != kHoney) {
                slot->StartTime = farm.now;
                slot->Duration = 0;
            } else if (bushBears) {
                slot->Count = GetNectarNeeded(farm.config);
            }
        }
    }
}

std::vector<const Net::Static::ProductData*> GetCanBeAcceleratedProducts(const Farm& farm) {
    std::vector<const Net::Static::ProductData*> products;
    for (const auto& product : farm.config.ProductDatas)
        if (product.NeedLevel <= farm.player.Level && product.AxelProb > 0) {
            const auto until = farm.player.Axels.find(product.Id);
            if (until == farm.player.Axels.end() || until->second < farm.now) products.push_back(&product);
        }
    return products;
}

}  // namespace SlotUtils
