#include <algorithm>
#include <numeric>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "rules/Action.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Slots.h"

// The catalyst. The player pays moonstones for a random selection of products and chooses one of them, which is then produced
// faster for a while.
namespace Requests {

using namespace ProjectUtils;

namespace {
constexpr std::size_t kOffered = 2;
}

Refusal SlotsRandAxel::May(const Farm& farm) const {
    if (Buildings::CountStanding(farm.player, "catalyst") == 0) return ErrorConsts::REFUSED;
    if (!farm.player.Service.AxelProducts.empty()) return ErrorConsts::Slots::DROPPED_PRODUCT_NOT_SELECTED;
    return SlotUtils::GetCanBeAcceleratedProducts(farm).empty() ? ErrorConsts::Slots::NO_OPTIONS_TO_SELECT : Refusal();
}
Consums SlotsRandAxel::Price(const Farm& farm) const { return {{"ny_axel", GetConstLong(farm, "produceAxelPrice")}}; }

// Draws different products, weighted by AxelProb.
std::vector<std::string> SlotsRandAxel::Draw(const Farm& farm, Dice& dice) const {
    auto left = SlotUtils::GetCanBeAcceleratedProducts(farm);
    std::vector<std::string> offer;
    while (!left.empty() && offer.size() < kOffered) {
        const double all =
            std::accumulate(left.begin(), left.end(), 0.0, [](double sum, auto* one) { return sum + one->AxelProb; });
        double rest = dice.Share() * all;
        auto drawn = std::find_if(left.begin(), left.end(), [&](auto* one) { return (rest -= one->AxelProb) < 0; });
        if (drawn == left.end()) --drawn;  // rounding error
        offer.push_back((*drawn)->Id);
        left.erase(drawn);
    }
    return offer;
}
Refusal SlotsRandAxel::May(const Reply& offer) const {
    return offer.empty() ? ErrorConsts::Slots::NO_OPTIONS_TO_SELECT : Refusal();
}
Outcome SlotsRandAxel::Do(OwnFarm& farm, const std::vector<std::string>& offer) const {
    farm.player.Service.AxelProducts = offer;
    return {};
}

Refusal SlotsSelectAxel::May(const Farm& farm) const {
    const auto& offer = farm.player.Service.AxelProducts;
    if (offer.empty()) return ErrorConsts::Slots::NO_OPTIONS_TO_SELECT;
    return Contains(offer, Pid) ? Refusal() : ErrorConsts::Slots::NO_PRODUCT_IN_SELECTION_LIST;
}
Outcome SlotsSelectAxel::Do(OwnFarm& farm) const {
    farm.player.Axels[Pid] = farm.now + GetConstLong(farm, "produceAxelDuration");
    farm.player.Service.AxelProducts.clear();
    return {};
}

}  // namespace Requests
