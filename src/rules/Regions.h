#pragma once

#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Land is bought region by region, in two parts and in any order: goods for the surveyor, who has the wild grass cut, and money
// for the owner. With both it is the player's, and so is what stands there.
namespace RegionUtils {

using Region = Net::Static::RegionData;

// What lies in no region ("") is open to everybody.
bool IsOwned(const Net::AuthResponse::Player& player, std::string_view region);

// What is paid together.
struct Parts {
    bool Price = false;         // the money
    bool PriceProduct = false;  // the goods
};
std::vector<Net::AuthResponse::Consum> GetPrice(const Region& region, Parts parts);
Net::AuthResponse::RegionPrepaid GetPrepaid(const Net::AuthResponse::Player& player, std::string_view region);

// Why the parts may not be paid now. Whether the player has enough is another question.
Refusal MayPay(const Farm& farm, const Region* region, Parts parts);
// Notes what was paid; true when that was the last part.
bool Pay(OwnFarm& farm, const Region& region, Parts parts);

// Signs, locks and enclosures go when their land is bought.
bool GoesWithTheSale(std::string_view kind);
// The region is the player's, and what stands there gets its ids and slots in the order of the configuration.
void Open(OwnFarm& farm, const Region& region);

}  // namespace RegionUtils
