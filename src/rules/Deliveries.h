#pragma once

#include <cstdint>
#include <optional>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// The delivery boat: hired for some hours or for one trip, it fetches a product that the player then buys.
namespace BoatRentalUtils {

inline constexpr int kTicketOffer = 4, kChoices = 3;
inline constexpr std::int64_t kShortestTrip = 8;  // seconds until it can be back

struct Offer {
    Net::AuthResponse::Consum Price;
    std::int64_t Seconds = 0;  // none with a ticket: it pays for one trip
};
std::optional<Offer> GetOffer(const Farm& farm, std::int64_t offer);  // 1 to 3 for rubies, 4 for a ticket

Net::AuthResponse::Timer GetHire(const Farm& farm);
Net::AuthResponse::Timer GetPause(const Farm& farm);  // from one trip to the next
bool HasTicket(const Farm& farm);                     // paid, and not used yet
bool MayUse(const Farm& farm);                        // the player's level has reached the boat

// What it has brought or will bring; none when it is empty.
const Net::Static::ProductData* GetCargo(const Farm& farm);
Refusal MayFetch(const Farm& farm, const Net::Static::ProductData* product);
// How much of it the player may take: three choices, of which two can be alike.
std::int64_t GetCount(const Farm& farm, int choice, const Net::Static::ProductData& product);

}  // namespace BoatRentalUtils
