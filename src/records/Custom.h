#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "base/EnumName.h"
#include "base/StringUtils.h"

namespace Net::AuthResponse {

// The values in the map Player::Custom. A value's key is its name here with a lower-case first letter (see NameOf for
// exceptions). Values are numbers unless noted otherwise, and times are in server seconds. Parentheses name the files that set
// them. Use the functions in rules/Constants.h to read and write them.
enum class Custom {
    // ---- barn and silo (rules/Inventory, rules/Storage)
    BarnCapacity,  // both capacities are without buffs
    SiloCapacity,
    BarnFilled,
    SiloFilled,
    BarnLevel,
    SiloLevel,

    // ---- when something last happened (rules/Growth, rules/actions/Buildings)
    AutoGrassTimer,      // grass grew
    SprinkleGrassTimer,  // grass grew beside a sprinkler, or a sprinkler was bought
    NectarTimer,         // bees carried nectar; 0 before the first hive
    GiftTimer,           // the present on the player's own farm was taken
    GoldenTreeTimer,     // the golden tree gave its coins; the beginning of that day

    // ---- how often the player can still do something today (rules/Days)
    Batteries,              // get batteries for a sale
    FriendsRequestCounter,  // send a friend request
    BurnCount,              // this and the next one are set, but not used
    BalloonLimit,

    // ---- adverts (rules/AdvertLimits): the number watched today, and the time from which the next one is allowed
    AdvCounter,  // all kinds together
    AdvOpenChestCounter,
    AdvOpenChestTimer,
    AdvBuildCounter,
    AdvBuildTimer,
    AdvProduceCounter,
    AdvProduceTimer,
    AdvPierOrderCounter,
    AdvPierOrderTimer,
    AdvTheaterCounter,
    AdvTheaterTimer,
    AdvMineAttemptsCounter,
    AdvMineAttemptsTimer,
    AdvSubAxelCounter,  // number on the current voyage
    AdvUseBoosterCounter,
    AdvUseBoosterTimer,
    AdvRefillEnergyCounter,
    AdvRefillEnergyTimer,
    TheaterGiftSlot,  // the day of the week, which decides the theatre's reward; 0 is Sunday (server/Days)

    // ---- the delivery boat (rules/actions/Deliveries)
    FreeDelivery,  // a flag: the free first hire has been used
    HireTimer,
    HireDuration,
    HasTicketFreeDelivery,  // a flag: the next trip has been paid with a ticket
    DeliveryTimer,          // when it last left; -1: it can leave immediately
    DeliveryId,             // a text: the product that it is fetching or has brought

    // ---- the ruby cave's two rents (rules/actions/Cave, rules/Purchases): the day on which each began, and the last day for
    // which the player took the rubies
    CaveCoinsTimer,
    CaveCoinsRewardTimer,
    CaveValuteTimer,
    CaveValuteRewardTimer,
    CaveRewardTimer,  // set, but not used

    // ---- the time from which the next one is available
    NyMarketTimer,             // offers in Gustav's shop (rules/actions/BotStore)
    LuckyCoinTimer,            // lucky coin (rules/LuckyCoin)
    ChatRequestMessagesTimer,  // free request to friends (rules/Messages)
    ChatStickerMessagesTimer,  // sticker (rules/Messages)

    // ---- others
    RefreshTradesTimer,  // when the player last asked the radio for other offers (rules/actions/Trades)
    SeasonGift,          // a text: the season whose pass the player got as a present before joining it (rules/Messages)
    ExpeditionWatches,   // the number of the submarine's watches on all voyages (rules/actions/Expeditions)
    BuildsAtFirst,       // the number of buildings that a neighbour had before getting presents (server/Neighbours)

    // ---- names that records may contain, but that the code doesn't use
    FriendGifts,
    Orders,
    Lucas1,
    Irma1,
    MaggyCounter,  // CounterOf("maggy")
    CaveValuteTime,
    CaveRewardTime,
    Subscription,
};

// A key of Player::Custom: one of the values above, or a value for one customer (rules/Orders). It can't be made from a string,
// so the compiler finds misspelled names.
class CustomKey {
 public:
    CustomKey(Custom which) : _name(NameOf(which)) {}
    // The number of the customer's orders that the player has completed; at the pier, since the customer's last present.
    static CustomKey CounterOf(std::string_view customer) { return CustomKey(customer, "_counter"); }
    // A text: the products in the customer's last order, with a space before and after each.
    static CustomKey WishOf(std::string_view customer) { return CustomKey(customer, "_wish"); }

    const std::string& Name() const { return _name; }

 private:
    static std::string NameOf(Custom which) {
        constexpr std::pair<Custom, const char*> kOthers[] = {{Custom::SeasonGift, "season_gift"},
                                                              {Custom::Lucas1, "lucas_1"},
                                                              {Custom::Irma1, "irma_1"},
                                                              {Custom::MaggyCounter, "maggy_counter"}};
        for (const auto& [other, name] : kOthers)
            if (other == which) return name;
        return StringUtils::ToLowerFirst(EnumName(which));
    }
    CustomKey(std::string_view customer, std::string_view what) : _name(std::string(customer).append(what)) {}

    std::string _name;
};

}  // namespace Net::AuthResponse

using Net::AuthResponse::Custom;
using Net::AuthResponse::CustomKey;
