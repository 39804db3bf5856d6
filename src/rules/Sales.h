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

// Offers for real money with a time limit. A player has at most one offer of each type: "constant" offers take turns,
// "situational" ones depend on the farm, "launching" ones have fixed dates.
namespace SaleUtils {

inline constexpr std::string_view kTypes[] = {"constant", "situational", "launching"};

// The time of the player's offer; empty if the player doesn't have this offer. With a start of 0 it never ends.
std::optional<Net::AuthResponse::Timer> GetTimer(const Farm& farm, const Net::Static::SaleData& sale);
// Whether the player has this offer, it hasn't expired, and the player doesn't own the building that would make it useless. It
// may have been bought already.
bool IsAvailable(const Farm& farm, const Net::Static::SaleData& sale);
// The player's offers that can still be bought, by type.
Dictionary<Net::AuthResponse::Sale> GetAvailableSaleSlots(const Farm& farm);
// An expired offer that the player has looked at but not bought, and that is offered once more. Null when there is none, when
// the player no longer needs it, or when it is a normal offer again.
const Net::Static::SaleData* GetLastChance(const Farm& farm);

// Also for an offer that has ended, if the player bought it as a last chance or the payment came late.
void MarkAsBought(OwnFarm& farm, const Net::Static::SaleData& sale);
// Ends expired offers and draws new ones. Only the server calls it.
void Renew(OwnFarm& farm, Dice& dice);

}  // namespace SaleUtils
