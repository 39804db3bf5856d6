#pragma once

#include <cstdint>
#include <optional>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// The delivery boat. The player hires it for some hours, or for one trip with a ticket. It fetches a product, which the player
// can then buy.
namespace BoatRentalUtils {

inline constexpr int kTicketOffer = 4, kChoices = 3;
inline constexpr std::int64_t kShortestTrip = 8;  // seconds

struct Offer {
    Net::AuthResponse::Consum Price;
    std::int64_t Seconds = 0;  // 0 for a ticket, which pays for one trip
};
std::optional<Offer> GetOffer(const Farm& farm, std::int64_t offer);  // 1 to 3 for rubies, 4 for a ticket

Net::AuthResponse::Timer GetHire(const Farm& farm);
Net::AuthResponse::Timer GetPause(const Farm& farm);  // between two trips
bool HasTicket(const Farm& farm);                     // a ticket was paid and its trip hasn't started yet
bool MayUse(const Farm& farm);                        // the player's level has reached the boat

// The product that it is fetching or has brought; null when there is none.
const Net::Static::ProductData* GetCargo(const Farm& farm);
Refusal MayFetch(const Farm& farm, const Net::Static::ProductData* product);
// How many units the player gets with that choice (1 to kChoices). Two choices may have the same amount.
std::int64_t GetCount(const Farm& farm, int choice, const Net::Static::ProductData& product);

}  // namespace BoatRentalUtils
