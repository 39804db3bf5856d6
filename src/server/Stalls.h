#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "records/Social.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// What players sell to each other. A sale stands in a slot of the seller's record and in a row of `offer`, where the others find
// it. Who has bought it is in the row alone, until the seller looks: so nobody who buys has to change another's farm.
namespace Stalls {

// Who has bought what lies in the player's slots.
void FillIn(World& world, Net::AuthResponse::Player& player);
// The player has put something into the slot, or taken it out: the row follows. `before` is the slot as it was, after FillIn.
// When somebody has bought meanwhile, all is undone and runs again. A farm that came from a copy may not fit its rows any more;
// then the farm counts.
void SaveOffer(World& world, const Net::AuthResponse::Player& player, const Net::AuthResponse::Market& before, bool forFriends);

// By which others buy what lies in a slot. Other goods there, or another price, have another number, so nobody pays for what he
// hasn't seen.
std::int64_t NumberOf(std::int64_t slot, const Consum& goods, std::int64_t price);
// What is open at a stall, as others see it. Nobody is offered what the tables have no longer.
Net::Markets::Markets Of(World& world, const Farm& visitor, std::int64_t seller);
// What the player hears on the radio now: offers of others, and some of the bot. They stay for a while, or until he asks for new
// ones; what is sold meanwhile is still among them.
SharedList<Net::Trade::Trade> OnRadio(World& world, const Farm& farm);

struct Sale {
    std::int64_t Seller = 0, Slot = 0;  // the bot's number is 0
    Consum Goods, Price;
};
// None when it is no longer open.
std::optional<Sale> Find(World& world, std::int64_t seller, std::int64_t number, bool onRadio);
std::optional<Sale> FindOnRadio(World& world, const Farm& farm, std::string_view uid, std::int64_t number);
// Marks it as sold, and tells the seller. False when somebody else was faster; then nothing has changed. The goods and the money
// are the caller's business.
bool Buy(World& world, const Sale& sale, std::int64_t buyer, std::string_view name);

void ForgetOld(World& world);

}  // namespace Stalls

}  // namespace Server
