#pragma once

#include <string>
#include <string_view>

#include "base/EnumName.h"

namespace Net::AuthResponse {

// What a player's record carries by name in its map `Custom`, written as it is there; in brackets stands who sets it. It is a
// number where nothing else is said, a timer in server seconds. rules/Constants.h reads and writes them.
enum class Custom {
    // ---- barn and silo (rules/Inventory, rules/Storage)
    barnCapacity,  // this and the next one without buffs
    siloCapacity,
    barnFilled,
    siloFilled,
    barnLevel,
    siloLevel,

    // ---- what comes by itself (rules/Growth, rules/actions/Buildings)
    autoGrassTimer,      // when grass grew last
    sprinkleGrassTimer,  // when it did beside a sprinkler, or the newest of these was bought
    nectarTimer,         // when the bees flew last; 0 before the first hive
    giftTimer,           // when the present on the own farm was taken last
    goldenTreeTimer,     // the beginning of the day on which it was picked last

    // ---- how often the player may still do something today (rules/Days)
    batteries,              // get some for a sale
    friendsRequestCounter,  // ask somebody to be his friend
    burnCount,              // no rule asks for this and the next one
    balloonLimit,

    // ---- adverts (rules/AdvertLimits): how many he has watched today, and from when on there may be another of the kind
    advCounter,  // of all kinds
    advOpenChestCounter,
    advOpenChestTimer,
    advBuildCounter,
    advBuildTimer,
    advProduceCounter,
    advProduceTimer,
    advPierOrderCounter,
    advPierOrderTimer,
    advTheaterCounter,
    advTheaterTimer,
    advMineAttemptsCounter,
    advMineAttemptsTimer,
    advSubAxelCounter,  // on this voyage
    advUseBoosterCounter,
    advUseBoosterTimer,
    advRefillEnergyCounter,
    advRefillEnergyTimer,
    theaterGiftSlot,  // whose show it is: the day of the week, 0 is Sunday (server/Days)

    // ---- the delivery boat (rules/actions/Deliveries)
    freeDelivery,  // a flag: the first hire, which costs nothing, was taken
    hireTimer,
    hireDuration,
    hasTicketFreeDelivery,  // a flag: the next trip is paid for with a ticket
    deliveryTimer,          // when it left last; -1: it may leave at once
    deliveryId,             // a text: the product that it fetches

    // ---- the cave's two rents (rules/actions/Cave, rules/Purchases): the day on which each began, and the last one it paid for
    caveCoinsTimer,
    caveCoinsRewardTimer,
    caveValuteTimer,
    caveValuteRewardTimer,
    caveRewardTimer,  // no rule asks for it

    // ---- from when on there may be another
    nyMarketTimer,             // set of offers in Gustav's shop (rules/actions/BotStore)
    luckyCoinTimer,            // lucky coin (rules/LuckyCoin)
    chatRequestMessagesTimer,  // request to friends that costs nothing (rules/Messages)
    chatStickerMessagesTimer,  // sticker (rules/Messages)

    // ---- others
    refreshTradesTimer,  // when the radio was asked for other offers (rules/actions/Trades)
    season_gift,         // a text: the season whose pass he was given before he took part in it (rules/Messages)
    expeditionWatches,   // on board the submarine, of all voyages so far (rules/actions/Expeditions)
    buildsAtFirst,       // what a neighbour had before others gave him more (server/Neighbours)

    // ---- names that a record may have; no rule sets or asks for them
    friendGifts,
    orders,
    lucas_1,
    irma_1,
    caveValuteTime,
    caveRewardTime,
    subscription,
};

// The name of one of them, or of what is kept for each customer (rules/Orders). Nothing else makes one, so a slip does not
// compile.
class CustomKey {
 public:
    CustomKey(Custom which) : _name(EnumName(which)) {}
    // How many of his orders were served; at the pier since his last present.
    static CustomKey CounterOf(std::string_view customer) { return CustomKey(customer, "_counter"); }
    // A text: the goods of his last order, each between two spaces.
    static CustomKey WishOf(std::string_view customer) { return CustomKey(customer, "_wish"); }

    const std::string& Name() const { return _name; }

 private:
    CustomKey(std::string_view customer, std::string_view what) : _name(std::string(customer).append(what)) {}

    std::string _name;
};

}  // namespace Net::AuthResponse

using Net::AuthResponse::Custom;
using Net::AuthResponse::CustomKey;
