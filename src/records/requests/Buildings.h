#pragma once

#include "records/requests/Request.h"

namespace Net::AuthResponse {
struct ReciveDataBuildBuy;
struct ReciveDataRemoveBuilding;
struct ReciveDataReplaceBuildingSite;
}  // namespace Net::AuthResponse

namespace Requests {

struct TilePoint {
    std::int32_t X = 0;
    std::int32_t Y = 0;

    friend void Describe(auto& f, TilePoint& r) { f("x", r.X)("y", r.Y); }
};

struct BuildBuy {
    static constexpr Method kMethod{.Code = "builds.buy"};
    std::int64_t X = 0;  // in the data frame (game/map/Cell.h)
    std::int64_t Y = 0;
    std::string Type;
    // Not sent: the price and the construction time that the player was offered. They stay the same if the player reaches a new
    // level before placing the building.
    std::optional<Net::AuthResponse::Consum> Cost = {};
    std::int64_t Seconds = 0;

    using Reply = std::optional<Net::AuthResponse::ReciveDataBuildBuy>;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto& f, BuildBuy& r) { f("x", r.X)("y", r.Y)("type", r.Type); }
};

struct BuildBuyForFriend {
    static constexpr Method kMethod{.Code = "builds.buyForFriend", .FromFriendFarm = true, .Alone = "friends"};
    std::int64_t ForSeq = 0;
    std::string Type;
    Net::AuthResponse::Consum Cost = {};  // not sent: the price, which depends on the friend's farm

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, BuildBuyForFriend& r) { f("forSeq", r.ForSeq)("type", r.Type); }
};

struct BuildsMove {
    static constexpr Method kMethod{.Code = "builds.move"};
    std::int64_t X = 0;
    std::int64_t Y = 0;
    std::int64_t Bid = 0;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, BuildsMove& r) { f("x", r.X)("y", r.Y)("bid", r.Bid); }
};

struct BuildCreateGrass {
    static constexpr Method kMethod{.Code = "builds.createGrass", .Alone = "grass"};
    std::vector<TilePoint> Tiles;
    std::string Type;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, BuildCreateGrass& r) { f("tiles", r.Tiles)("type", r.Type); }
};

// A request about one building on the farm. It contains the id and the kind, so that the server can refuse if the id belongs to
// another building by then.
struct OfBuilding {
    std::int64_t Bid = 0;
    std::int64_t Test = 0;
    std::string T;  // the kind of building
    bool Adv = false;

    friend void Describe(auto& f, OfBuilding& r) { f("bid", r.Bid)("test", r.Test)("t", r.T)("adv", r.Adv); }
};

struct BuildsPickupDecor : OfBuilding {
    static constexpr Method kMethod{.Code = "builds.pickupDecor", .AtOnce = true};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
};

struct BuildsRemoveChest : OfBuilding {
    static constexpr Method kMethod{.Code = "builds.removeChest", .AtOnce = true};

    using Reply = Consums;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Consums Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Consums& rewards) const;
};

struct BuildsRemoveEnvironmentObject : OfBuilding {
    static constexpr Method kMethod{.Code = "builds.removeEnvironmentObject", .AtOnce = true};

    using Reply = Consums;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Consums Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Consums& rewards) const;
};

struct BuildsRemoveFruitTree : OfBuilding {
    static constexpr Method kMethod{.Code = "builds.removeFruitTree", .AtOnce = true};

    using Reply = Consums;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Consums Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Consums& rewards) const;
};

struct BuildsRemoveSubmarineBox : OfBuilding {
    static constexpr Method kMethod{.Code = "builds.removeSubmarineBox", .AtOnce = true};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
};

struct BuildsRepairBuilding : OfBuilding {
    static constexpr Method kMethod{.Code = "builds.repairBuilding", .AtOnce = true};

    using Reply = Net::AuthResponse::ReciveDataRemoveBuilding;
    static constexpr bool kMayBeEmpty = true;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
};

struct BuildsReplaceBuildingSite : OfBuilding {
    static constexpr Method kMethod{.Code = "builds.replaceBuildingSite", .AtOnce = true};
    std::optional<std::int64_t> Before = {};  // not sent: how many of the kind there are already, pending ones included

    using Reply = Net::AuthResponse::ReciveDataReplaceBuildingSite;
    static constexpr bool kMayBeEmpty = true;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
};

struct RegionUnlock {
    static constexpr Method kMethod{.Code = "regions.unlock", .AtOnce = true, .Alone = "region"};
    std::string Rid;
    bool Money = false;  // pays RegionData::Price
    bool Goods = false;  // pays RegionData::PriceProduct

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, RegionUnlock& r) { f("rid", r.Rid)("price", r.Money)("priceProduct", r.Goods); }
};

}  // namespace Requests
