#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "base/EnumName.h"
#include "base/StringUtils.h"

namespace Net::AuthResponse {

// What a player's record carries by name in its map `Custom`, where it begins with a small letter; in brackets stands who sets
// it. It is a number where nothing else is said, a timer in server seconds. rules/Constants.h reads and writes them.
enum class Custom {
    // ---- barn and silo (rules/Inventory, rules/Storage)
    BarnCapacity,  // this and the next one without buffs
    SiloCapacity,
    BarnFilled,
    SiloFilled,
    BarnLevel,
    SiloLevel,

    // ---- what comes by itself (rules/Growth, rules/actions/Buildings)
    AutoGrassTimer,      // when grass grew last
    SprinkleGrassTimer,  // when it did beside a sprinkler, or the newest of these was bought
    NectarTimer,         // when the bees flew last; 0 before the first hive
    GiftTimer,           // when the present on the own farm was taken last
    GoldenTreeTimer,     // the beginning of the day on which it was picked last

    // ---- how often the player may still do something today (rules/Days)
    Batteries,              // get some for a sale
    FriendsRequestCounter,  // ask somebody to be his friend
    BurnCount,              // no rule asks for this and the next one
    BalloonLimit,

    // ---- adverts (rules/AdvertLimits): how many he has watched today, and from when on there may be another of the kind
    AdvCounter,  // of all kinds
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
    AdvSubAxelCounter,  // on this voyage
    AdvUseBoosterCounter,
    AdvUseBoosterTimer,
    AdvRefillEnergyCounter,
    AdvRefillEnergyTimer,
    TheaterGiftSlot,  // whose show it is: the day of the week, 0 is Sunday (server/Days)

    // ---- the delivery boat (rules/actions/Deliveries)
    FreeDelivery,  // a flag: the first hire, which costs nothing, was taken
    HireTimer,
    HireDuration,
    HasTicketFreeDelivery,  // a flag: the next trip is paid for with a ticket
    DeliveryTimer,          // when it left last; -1: it may leave at once
    DeliveryId,             // a text: the product that it fetches

    // ---- the cave's two rents (rules/actions/Cave, rules/Purchases): the day on which each began, and the last one it paid for
    CaveCoinsTimer,
    CaveCoinsRewardTimer,
    CaveValuteTimer,
    CaveValuteRewardTimer,
    CaveRewardTimer,  // no rule asks for it

    // ---- from when on there may be another
    NyMarketTimer,             // set of offers in Gustav's shop (rules/actions/BotStore)
    LuckyCoinTimer,            // lucky coin (rules/LuckyCoin)
    ChatRequestMessagesTimer,  // request to friends that costs nothing (rules/Messages)
    ChatStickerMessagesTimer,  // sticker (rules/Messages)

    // ---- others
    RefreshTradesTimer,  // when the radio was asked for other offers (rules/actions/Trades)
    SeasonGift,          // a text: the season whose pass he was given before he took part in it (rules/Messages)
    ExpeditionWatches,   // on board the submarine, of all voyages so far (rules/actions/Expeditions)
    BuildsAtFirst,       // what a neighbour had before others gave him more (server/Neighbours)

    // ---- names that a record may have; no rule calls them so
    FriendGifts,
    Orders,
    Lucas1,
    Irma1,
    MaggyCounter,  // CounterOf("maggy")
    CaveValuteTime,
    CaveRewardTime,
    Subscription,
};

// The name of one of them, or of what is kept for each customer (rules/Orders). Nothing else makes one, so a slip does not
// compile.
class CustomKey {
 public:
    CustomKey(Custom which) : _name(NameOf(which)) {}
    // How many of his orders were served; at the pier since his last present.
    static CustomKey CounterOf(std::string_view customer) { return CustomKey(customer, "_counter"); }
    // A text: the goods of his last order, each between two spaces.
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
