#include "server/Stalls.h"

#include <algorithm>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Messages.h"
#include "rules/PlayerIds.h"
#include "rules/Trades.h"

namespace Server {

namespace Stalls {

using Net::AuthResponse::Market;
using Net::Trade::Trade;
using TradeUtils::GetRow;

namespace {

constexpr std::int64_t kBot = 0;
constexpr std::string_view kBotUid = "1";
constexpr std::size_t kCards = 10, kOfBot = 2;  // offers on the radio, and how many of them at least are the bot's
constexpr std::int64_t kRound = 600;            // seconds until the radio has other offers
constexpr int kNumberBits = 30;                 // bits of an offer's number below those for its slot

Consum Coins(std::int64_t amount) { return {"coins", amount}; }

// ---- random numbers that depend only on what is passed in

std::uint64_t Mix(std::initializer_list<std::int64_t> numbers) {
    std::uint64_t mixed = 0;
    for (const std::int64_t number : numbers) mixed = Dice(mixed ^ std::uint64_t(number)).Next();
    return mixed;
}

std::int64_t RoundOf(const Farm& farm, std::int64_t now) {
    const std::int64_t asked = ProjectUtils::GetPlayerCustomLong(farm.player, Custom::RefreshTradesTimer);
    return std::max(asked, now - now % kRound);
}

// ---- the bot on the radio: its offers are calculated for each player, so only those that were bought have a row

std::vector<Trade> OffersOfBot(const Farm& farm, std::int64_t round) {
    constexpr std::int64_t kMost = 5;
    std::vector<const Net::Static::ProductData*> goods;
    for (const auto& product : farm.config.ProductDatas)
        if (MessageUtils::MayBeRequested(farm, product) && product.CoinsPrice > 0) goods.push_back(&product);
    std::vector<Trade> offers;
    for (std::size_t i = 0; i < kCards && !goods.empty(); ++i) {
        Dice dice(Mix({farm.player.ShortUid, round, std::int64_t(i)}));
        const auto& product = *EnumerableEx::PickRandom(goods, dice);
        Trade offer;
        offer.Id = std::int64_t(dice.Next() >> 12);
        offer.Consum = {product.Id, dice.Between(1, kMost)};
        offer.Price = Coins(offer.Consum.Amount * product.CoinsPrice * dice.Between(120, 170) / 100);
        offer.StartTime = round;
        offer.Duration = kRound * 2;
        offer.ForGlobal = true;
        offer.Owner = kBotUid;
        offers.push_back(offer);
    }
    return offers;
}

}  // namespace

// ---- the player's own slots

void FillIn(World& world, Net::AuthResponse::Player& player) {
    if (player.Market.empty() && player.FriendsMarket.empty()) return;
    const auto sold = world.sql.Query(
        "SELECT o.slot, o.buyer, o.until - o.since, p.name FROM offer o LEFT JOIN player p ON p.seq = o.buyer "
        "WHERE o.seller = $1 AND o.buyer <> 0",
        {player.ShortUid});
    for (const SqlRow& row : sold)
        for (auto* slots : {&player.Market, &player.FriendsMarket})
            for (auto& slot : *slots) {
                if (slot->Id != row.Number(0)) continue;
                slot = std::make_shared<Market>(*slot);  // others may hold the old one
                slot->ShortUid = row.Number(1);
                slot->Uid = PlayerIds::UidOf(slot->ShortUid);
                slot->Duration = row.Number(2);
                slot->Name = ProjectUtils::GetUserName(slot->ShortUid, row.Text(3));
            }
}

void SaveOffer(World& world, const Net::AuthResponse::Player& player, const Market& before, bool forFriends) {
    const auto slot = FindById(GetRow(player, forFriends), before.Id);
    const std::int64_t seller = player.ShortUid, buyer = before.Name.empty() ? 0 : before.ShortUid;
    // The slot was empty. If there is a row, the farm was restored from a copy, and the row no longer fits it.
    if (!before.Consum)
        world.sql.Later("DELETE FROM offer WHERE seller = $1 AND slot = $2", {seller, before.Id});
    else if (!world.sql.Do("DELETE FROM offer WHERE seller = $1 AND slot = $2 AND buyer = $3", {seller, before.Id, buyer}) &&
             !world.sql.Query("SELECT 1 FROM offer WHERE seller = $1 AND slot = $2", {seller, before.Id}).empty())
        throw SqlConflict("the offer was sold meanwhile");
    if (slot && slot->Consum)
        world.sql.Later(
            "INSERT INTO offer (seller, slot, type, amount, price, since, until, radio, buyer) "
            "VALUES ($1, $2, $3, $4, $5, $6, $7, $8, 0)",
            {seller, slot->Id, slot->Consum->Type, slot->Consum->Amount, slot->Price->Amount, slot->StartTime,
             slot->StartTime + slot->Duration, forFriends ? 0 : 1});
}

// ---- stalls as others see them

std::int64_t NumberOf(std::int64_t slot, const Consum& goods, std::int64_t price) {
    std::uint64_t mixed = Mix({goods.Amount, price});
    for (const char letter : goods.Type) mixed = Mix({std::int64_t(mixed), letter});
    return slot << kNumberBits | std::int64_t(mixed >> (64 - kNumberBits));
}

Net::Markets::Markets Of(World& world, const Farm& visitor, std::int64_t seller) {
    Net::Markets::Markets stall;
    for (const SqlRow& row : world.sql.Query("SELECT slot, type, amount, price, since, until, radio FROM offer "
                                             "WHERE seller = $1 AND buyer = 0 AND until > $2 ORDER BY slot",
                                             {seller, world.clock.Now()})) {
        if (!visitor.config.FindProduct(row.Text(1))) continue;
        const auto slot = std::make_shared<Market>();
        slot->Consum = {row.Text(1), row.Number(2)};
        slot->Price = Coins(row.Number(3));
        slot->Id = NumberOf(row.Number(0), *slot->Consum, row.Number(3));
        slot->StartTime = row.Number(4);
        slot->Duration = row.Number(5) - row.Number(4);
        slot->ForGlobal = row.Number(6) != 0;
        slot->ForFriends = !slot->ForGlobal;
        slot->Uid = PlayerIds::UidOf(seller);
        (slot->ForGlobal ? stall.Market : stall.FriendsMarket).push_back(slot);
    }
    return stall;
}

SharedList<Trade> OnRadio(World& world, const Farm& farm) {
    struct Heard {
        bool isNeighbour;  // their offers come last
        std::uint64_t rank;
        Trade trade;
    };
    const std::int64_t me = farm.player.ShortUid, round = RoundOf(farm, farm.now);
    std::vector<Heard> heard;
    for (const SqlRow& row :
         world.sql.Query("SELECT o.seller, o.slot, o.type, o.amount, o.price, o.since, o.until, o.buyer, p.name, p.neighbour "
                         "FROM offer o JOIN player p ON p.seq = o.seller WHERE o.radio = 1 AND o.until > $1 AND o.seller <> $2 "
                         "ORDER BY o.until LIMIT 300",
                         {round, me})) {
        const auto* product = farm.config.FindProduct(row.Text(2));
        if (!product || product->NeedLevel > farm.player.Level) continue;
        Trade trade;
        trade.Consum = {row.Text(2), row.Number(3)};
        trade.Price = Coins(row.Number(4));
        trade.Id = NumberOf(row.Number(1), trade.Consum, row.Number(4));
        trade.StartTime = row.Number(5);
        trade.Duration = row.Number(6) - row.Number(5);
        trade.ForGlobal = true;
        trade.Uid = row.Number(7) ? PlayerIds::UidOf(row.Number(7)) : "";
        trade.Owner = PlayerIds::UidOf(row.Number(0));
        trade.Name = ProjectUtils::GetUserName(row.Number(0), row.Text(8));
        heard.push_back({row.Number(9) != 0, Mix({me, round, row.Number(0), trade.Id}), std::move(trade)});
    }
    std::ranges::sort(heard, {}, [](const Heard& one) { return std::pair(one.isNeighbour, one.rank); });
    if (heard.size() > kCards - kOfBot) heard.resize(kCards - kOfBot);

    SharedList<Trade> trades;
    for (Heard& one : heard) trades.push_back(std::make_shared<Trade>(std::move(one.trade)));
    for (Trade& trade : OffersOfBot(farm, round)) {
        if (trades.size() >= kCards) break;
        if (!world.sql.Query("SELECT 1 FROM offer WHERE seller = $1 AND slot = $2", {kBot, trade.Id}).empty())
            trade.Uid = farm.player.Uid;
        trades.push_back(std::make_shared<Trade>(std::move(trade)));
    }
    return trades;
}

// ---- buying

std::optional<Sale> Find(World& world, std::int64_t seller, std::int64_t number, bool onRadio) {
    const std::int64_t slot = number >> kNumberBits;
    const auto rows = world.sql.Query(
        "SELECT type, amount, price FROM offer WHERE seller = $1 AND slot = $2 AND radio = $3 AND buyer = 0 AND until > $4",
        {seller, slot, onRadio ? 1 : 0, world.clock.Now()});
    if (rows.empty()) return {};
    const Sale sale{seller, slot, {rows[0].Text(0), rows[0].Number(1)}, Coins(rows[0].Number(2))};
    if (NumberOf(slot, sale.Goods, sale.Price.Amount) != number) return {};
    return sale;
}

std::optional<Sale> FindOnRadio(World& world, const Farm& farm, std::string_view uid, std::int64_t number) {
    if (uid == kBotUid) {
        for (const std::int64_t when : {farm.now, farm.now - kRound})  // the game may still show the previous offers
            for (const Trade& trade : OffersOfBot(farm, RoundOf(farm, when)))
                if (trade.Id == number) return Sale{kBot, number, trade.Consum, trade.Price};
        return {};
    }
    return Find(world, PlayerIds::ShortUidOf(uid), number, true);
}

bool Buy(World& world, const Sale& sale, std::int64_t buyer, std::string_view name) {
    const std::int64_t now = world.clock.Now();
    if (sale.Seller == kBot)
        return world.sql.Do(
                   "INSERT INTO offer (seller, slot, type, amount, price, since, until, radio, buyer) "
                   "VALUES ($1, $2, $3, $4, $5, $6, $6, 0, $7) ON CONFLICT (seller, slot) DO NOTHING",
                   {kBot, sale.Slot, sale.Goods.Type, sale.Goods.Amount, sale.Price.Amount, now, buyer}) > 0;
    // `since` may be some seconds in the future, as the seller's clock may be ahead. `until` is never before it.
    const auto sold = world.sql.Query(
        "UPDATE offer SET buyer = $1, until = CASE WHEN since > $4 THEN since ELSE $4 END "
        "WHERE seller = $2 AND slot = $3 AND buyer = 0 AND until > $4 AND type = $5 AND amount = $6 AND price = $7 "
        "RETURNING since, until",
        {buyer, sale.Seller, sale.Slot, now, sale.Goods.Type, sale.Goods.Amount, sale.Price.Amount});
    if (sold.empty()) return false;
    Market slot;
    slot.Id = sale.Slot;
    slot.Consum = sale.Goods;
    slot.Price = sale.Price;
    slot.StartTime = sold[0].Number(0);
    slot.Duration = sold[0].Number(1) - sold[0].Number(0);
    slot.Name = ProjectUtils::GetUserName(buyer, name);
    slot.ShortUid = buyer;
    world.Push(sale.Seller, "marketBuy", ToJson(slot));
    return true;
}

// Deletes what the bot has sold. Other rows are deleted when the seller collects the money.
void DeleteOld(World& world) {
    world.sql.Do("DELETE FROM offer WHERE seller = $1 AND until <= $2", {kBot, world.clock.Now() - kDay});
}

}  // namespace Stalls

}  // namespace Server
