#pragma once

#include "records/Buildings.h"

namespace Net::Static {

// A possible reward.
struct RewardElement {
    std::string Type;
    std::int64_t Min = 0;  // the minimum amount, or the exact one if nothing is drawn
    std::int64_t Max = 0;  // the maximum amount
    double Prob = 0;       // the weight when one row is drawn; the probability when each row is drawn separately
    std::string Pred;      // not used
    bool Decor = false;    // Type is a kind of building

    friend void Describe(auto& f, RewardElement& r) {
        f("type", r.Type)("min", r.Min)("max", r.Max)("prob", r.Prob)("pred", r.Pred)("decor", r.Decor);
    }
};

// Everything that can be owned: goods, tools, currencies.
struct ProductData {
    std::string Id;
    std::string Icon;     // blank: same as Id
    std::string Storage;  // "barn" and "silo" are limited; other goods take no room
    std::string Group;
    std::int64_t Duration = 0;  // seconds, before acceleration and buffs
    std::int64_t NeedLevel = 0;
    std::int64_t CoinsPrice = 0;
    double RubyPrice = 0;
    std::int64_t XpPrice = 0;
    bool Multytime = false;                    // not used
    bool Delivery = false;                     // the delivery boat can fetch it, and friends can be asked for it
    std::int64_t CollectLimit = 0;             // how many harvests a tree gives; for nectar, how many units a bush gives
    std::vector<AuthResponse::Consum> Prices;  // the price of producing it once
    std::vector<RewardElement> Rewards;
    std::string ResourceType;
    double AxelProb = 0;           // weight in the catalyst's draw; 0: never
    bool BotPrioritySell = false;  // on a market stall it is sold after the same time at any price
    std::int64_t MaxDrop = -1;     // rewards for levels contain it until the player has received this many; below 0: always
    bool IsSpecial = false;
    std::vector<std::string> CamRules;  // kinds of building to which the camera moves when the player looks for it
    std::string BuffId;
    bool HideAmount = false;

    friend void Describe(auto& f, ProductData& r) {
        f("id", r.Id)("icon", r.Icon)("storage", r.Storage)("group", r.Group)("duration", r.Duration)("needLevel", r.NeedLevel);
        f("coinsPrice", r.CoinsPrice)("rubyPrice", r.RubyPrice)("xpPrice", r.XpPrice)("multytime", r.Multytime);
        f("delivery", r.Delivery)("collectLimit", r.CollectLimit)("prices", r.Prices)("rewards", r.Rewards);
        f("resType", r.ResourceType)("axelProb", r.AxelProb)("botPrioritySell", r.BotPrioritySell)("maxDrop", r.MaxDrop);
        f("isSpecial", r.IsSpecial)("camRule", r.CamRules)("buffId", r.BuffId)("hideAmount", r.HideAmount);
    }
};

struct BuildDataPrice {
    std::int64_t Level = 0;  // the player's level from which the row applies
    std::int64_t Limit = 0;  // the row applies while the player has fewer of them; -1: always. 0: see CalcPriceByLevel
    AuthResponse::Consum Price;
    std::int64_t Duration = 0;                     // seconds of construction
    std::vector<AuthResponse::Consum> SitePrices;  // materials for finishing the building site
    AuthResponse::Consum Gift;                     // the price as a present for a friend; empty: same as Price

    friend void Describe(auto& f, BuildDataPrice& r) {
        f("level", r.Level)("limit", r.Limit)("price", r.Price)("duration", r.Duration)("sitePrices", r.SitePrices);
        f("gift", r.Gift);
    }
};

// A kind of building, or of anything else that stands on the map.
struct BuildData {
    std::string Id;
    std::vector<std::string> Customers;  // the customers who order here
    std::string Group;
    std::string SeasonId;
    std::int64_t Height = 0;
    std::int64_t Width = 0;
    bool Draggable = false;
    bool Salable = false;
    bool SalableOnlySeason = false;
    bool Repeatable = false;  // after placing one, the player can place the next at once
    bool Giftable = false;
    // The last row for the player's level applies, not the first that Limit allows. Then a Limit of 0 means never, not always.
    bool CalcPriceByLevel = false;
    std::vector<BuildDataPrice> Prices;
    std::vector<std::string> Produce;  // ids of products
    std::vector<AuthResponse::Consum> RemovePrices;
    std::string RemoveReplacer;  // the kind that replaces it when it is removed or repaired
    std::vector<RewardElement> RemoveRewards;
    std::int64_t StartSlots = 0;
    std::vector<AuthResponse::Consum> SlotPrices;  // prices of additional slots, in order
    std::int64_t StartFriendsSlots = 0;
    std::vector<AuthResponse::Consum> FriendSlotPrices;
    std::string RemoveSound;

    friend void Describe(auto& f, BuildData& r) {
        f("id", r.Id)("customers", r.Customers)("group", r.Group)("seasonId", r.SeasonId)("height", r.Height)("width", r.Width);
        f("draggable", r.Draggable)("salable", r.Salable)("salableOnlySeason", r.SalableOnlySeason)("repeatable", r.Repeatable);
        f("giftable", r.Giftable)("calcPriceByLevel", r.CalcPriceByLevel)("prices", r.Prices)("produce", r.Produce);
        f("removePrices", r.RemovePrices)("removeReplacer", r.RemoveReplacer)("removeRewards", r.RemoveRewards);
        f("startSlots", r.StartSlots)("slotPrices", r.SlotPrices)("startFriendsSlots", r.StartFriendsSlots);
        f("friendSlotPrices", r.FriendSlotPrices)("removeSound", r.RemoveSound);
    }
};

// A rectangle of cells in the data frame (game/map/Cell.h).
struct Area {
    std::int64_t X = 0;
    std::int64_t Y = 0;
    std::int64_t Width = 0;
    std::int64_t Height = 0;

    friend void Describe(auto& f, Area& r) { f("x", r.X)("y", r.Y)("width", r.Width)("height", r.Height); }
};

struct RegionData {
    std::string Id;
    AuthResponse::Consum Price;  // the money; paid separately from the goods in PriceProduct
    std::vector<AuthResponse::Consum> PriceProduct;
    std::int64_t NeedLevel = 0;
    std::string NeedRid;  // a region that the player must own first
    std::string NeedBid;  // a kind of building that the player must have first
    std::vector<Area> Areas;
    std::vector<AuthResponse::Build> Builds;

    friend void Describe(auto& f, RegionData& r) {
        f("id", r.Id)("price", r.Price)("priceProduct", r.PriceProduct)("needLevel", r.NeedLevel)("needRid", r.NeedRid);
        f("needBid", r.NeedBid)("areas", r.Areas)("builds", r.Builds);
    }
};

struct LevelData {
    std::int64_t Level = 0;
    std::int64_t XpForUp = 0;  // the experience for reaching the next level
    std::int64_t SiloDelta = 0;
    std::int64_t BarnDelta = 0;
    std::vector<AuthResponse::Consum> SiloPrice;
    std::vector<AuthResponse::Consum> BarnPrice;
    std::vector<AuthResponse::Consum> Rewards;
    std::int64_t OrdersCount = 0;
    std::int64_t CaveCoinsPrice = 0;
    double CoinsMultiplier = 0;       // 0 means 1
    std::int64_t CoinsToBattery = 0;  // 0 or less: the constant "coinsToBattery" applies

    friend void Describe(auto& f, LevelData& r) {
        f("level", r.Level)("xpForUp", r.XpForUp)("siloDelta", r.SiloDelta)("barnDelta", r.BarnDelta)("siloPrice", r.SiloPrice);
        f("barnPrice", r.BarnPrice)("rewards", r.Rewards)("ordersCount", r.OrdersCount)("caveCoinsPrice", r.CaveCoinsPrice);
        f("coinsMultiplier", r.CoinsMultiplier)("coinsToBattery", r.CoinsToBattery);
    }
};

}  // namespace Net::Static
