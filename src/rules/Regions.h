#pragma once

#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Land is bought region by region. A region has two prices, goods and money, which can be paid together or separately in any
// order. When both are paid, the region and everything on it belong to the player.
namespace RegionUtils {

using Region = Net::Static::RegionData;

// Always true for "", which stands for no region.
bool IsOwned(const Net::AuthResponse::Player& player, std::string_view region);

// Which of the two prices are paid.
struct Parts {
    bool Price = false;         // the money
    bool PriceProduct = false;  // the goods
};
std::vector<Net::AuthResponse::Consum> GetPrice(const Region& region, Parts parts);
Net::AuthResponse::RegionPrepaid GetPrepaid(const Net::AuthResponse::Player& player, std::string_view region);

// Whether these prices can be paid now. Doesn't check whether the player has enough.
Refusal MayPay(const Farm& farm, const Region* region, Parts parts);
// Records the payment. Returns true when both prices are paid.
bool Pay(OwnFarm& farm, const Region& region, Parts parts);

// Whether it is a sign, a lock or an enclosure, which disappear when the region is bought.
bool DisappearsWhenBought(std::string_view kind);
// Gives the region to the player and creates its buildings, in the order of the configuration so that both sides assign the
// same ids.
void Open(OwnFarm& farm, const Region& region);

}  // namespace RegionUtils
