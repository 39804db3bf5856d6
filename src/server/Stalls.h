#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "records/Social.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// Offers from player to player. Each is stored twice: in a slot of the seller's record, and in a row of the table `offer`,
// where others find it. The buyer is noted only in the row, so that nobody who buys has to change the seller's farm.
namespace Stalls {

// Copies the buyers from the rows into the player's slots.
void FillIn(World& world, Net::AuthResponse::Player& player);
// Updates the row after the player has put something into the slot or taken it out. `before` is the slot as it was before
// that, but after FillIn. Throws SqlConflict, so that everything runs again, if somebody has bought the goods meanwhile. Rows
// that don't fit a farm that was restored from a copy are replaced.
void SaveOffer(World& world, const Net::AuthResponse::Player& player, const Net::AuthResponse::Market& before, bool forFriends);

// The number by which others buy what is in a slot. It changes with the goods and the price, so nobody pays for something
// that they haven't seen.
std::int64_t NumberOf(std::int64_t slot, const Consum& goods, std::int64_t price);
// The open offers of a seller, without goods that the tables no longer have.
Net::Markets::Markets Of(World& world, const Farm& visitor, std::int64_t seller);
// The offers on the player's radio: of players, neighbours and the bot. They change every ten minutes, or when the player
// asks for new ones. Those that are sold meanwhile stay in the list.
SharedList<Net::Trade::Trade> OnRadio(World& world, const Farm& farm);

struct Sale {
    std::int64_t Seller = 0, Slot = 0;  // Seller is 0 for the bot
    Consum Goods, Price;
};
// Empty when the offer is no longer open. `number` is from NumberOf.
std::optional<Sale> Find(World& world, std::int64_t seller, std::int64_t number, bool onRadio);
std::optional<Sale> FindOnRadio(World& world, const Farm& farm, std::string_view uid, std::int64_t number);
// Marks the offer as sold and notifies the seller. False when somebody else was faster; then nothing has changed. The caller
// moves the goods and the money.
bool Buy(World& world, const Sale& sale, std::int64_t buyer, std::string_view name);

void DeleteOld(World& world);

}  // namespace Stalls

}  // namespace Server
