#pragma once

#include <optional>
#include <string_view>

#include "records/Consum.h"
#include "rules/Farm.h"

class Dice;
namespace Net::AuthResponse {
struct Sale;
}
namespace Net::Static {
struct SaleData;
}

// Offers for real money that last a while. A player has at most one of each type: "constant" ones take turns, "situational" ones
// suit his farm, "launching" ones belong to a season.
namespace SaleUtils {

inline constexpr std::string_view kTypes[] = {"constant", "situational", "launching"};

// How long the player's own one lasts; nothing when he has none of that offer. One with the start 0 never ends.
std::optional<Net::AuthResponse::Timer> GetTimer(const Farm& farm, const Net::Static::SaleData& sale);
// The player has it, and neither the time nor what he has built has ended it. It may be bought already.
bool IsAvailable(const Farm& farm, const Net::Static::SaleData& sale);
// His offers that can still be bought, by their types.
Dictionary<Net::AuthResponse::Sale> GetAvailableSaleSlots(const Farm& farm);
// What he has looked at and let go, to be offered once more; null when there is none, he has no use for it any longer or has it
// again.
const Net::Static::SaleData* GetLastChance(const Farm& farm);

// Ends what is over and draws what comes instead. Only the server does it.
void Renew(OwnFarm& farm, Dice& dice);

}  // namespace SaleUtils
