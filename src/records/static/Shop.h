#pragma once

#include "base/RawJson.h"
#include "records/static/Farm.h"

namespace Net::Static {

struct SaleDataPrice {
    std::string Platform;
    std::int64_t Amount = 0;
    std::string StoreId;

    friend void Describe(auto& f, SaleDataPrice& r) { f("platform", r.Platform)("amount", r.Amount)("storeId", r.StoreId); }
};

struct SaleData {
    std::string Id;
    std::string IconId;
    bool IsEnabled = false;
    double Prob = 0;  // weight in the draw; 0 or less: never offered
    std::int64_t Level = 0;
    std::int64_t Duration = 0;
    std::int64_t StartTime = 0;
    std::int64_t EndTime = 0;  // only for "launching" offers
    std::int64_t Interval = 0;
    std::string CheckBuild;       // not offered to players who own such a building
    std::int64_t CheckLevel = 0;  // not offered from this level on; 0: offered at all levels
    bool Oneoff = false;
    bool ShowBigValutes = false;
    std::vector<AuthResponse::Consum> Items;
    std::vector<std::string> BoughtIds;  // the offers that pause, too, after this one was bought
    std::vector<std::string> SkipIds;    // the same after it ended without being bought
    std::int64_t BoughtDelay = 0;
    std::int64_t SkipDelay = 0;
    double Benefit = 0;  // the discount, from 0 to 1
    std::vector<SaleDataPrice> Prices;
    std::string StoreId;  // if the price for the platform has none
    std::string Pool;
    std::string Stage;
    std::string Type;       // "constant", "situational" or "launching"
    std::string TimerType;  // the remaining time is shown only if this is "time" or empty
    double MinPayment = 0;
    double MaxPayment = 0;

    friend void Describe(auto& f, SaleData& r) {
        f("id", r.Id)("iconId", r.IconId)("isEnabled", r.IsEnabled)("prob", r.Prob)("level", r.Level)("duration", r.Duration);
        f("startTime", r.StartTime)("endTime", r.EndTime)("interval", r.Interval)("checkBuild", r.CheckBuild);
        f("checkLevel", r.CheckLevel)("oneoff", r.Oneoff)("showBigValutes", r.ShowBigValutes)("items", r.Items);
        f("boughtIds", r.BoughtIds)("skipIds", r.SkipIds)("boughtDelay", r.BoughtDelay)("skipDelay", r.SkipDelay);
        f("benefit", r.Benefit)("prices", r.Prices)("storeId", r.StoreId)("pool", r.Pool)("stage", r.Stage)("type", r.Type);
        f("timerType", r.TimerType)("minPayment", r.MinPayment)("maxPayment", r.MaxPayment);
    }
};

struct BankDataPrice {
    std::string Platform;
    std::int64_t Amount = 0;
    std::string BestType;
    std::int32_t ShowLimit = -1;
    std::string StoreId;

    friend void Describe(auto& f, BankDataPrice& r) {
        f("platform", r.Platform)("amount", r.Amount)("bestType", r.BestType)("showLimit", r.ShowLimit)("storeId", r.StoreId);
    }
};

struct Product {
    std::string Platform;
    std::string Type;
    std::int64_t Amount = 0;
    std::vector<AuthResponse::Consum> Rewards;

    friend void Describe(auto& f, Product& r) {
        f("platform", r.Platform)("type", r.Type)("amount", r.Amount)("rewards", r.Rewards);
    }
};

struct BankData {
    std::string Id;
    std::string ProductId;  // the id in the store if the price for the platform has none
    std::string Type;       // "coins", "ruby", "noads" or "piggybank"
    std::int64_t Order = 0;
    std::string Benefit;
    std::string BannerId;
    std::vector<BankDataPrice> Prices;
    std::vector<Product> Products;

    friend void Describe(auto& f, BankData& r) {
        f("id", r.Id)("productId", r.ProductId)("type", r.Type)("order", r.Order)("benefit", r.Benefit)("bannerId", r.BannerId);
        f("prices", r.Prices)("products", r.Products);
    }
};

struct LuckyCoinData {
    std::string Id;
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;  // exclusive
    // The coin can drop from a random time on, between these numbers of seconds after the start of a session.
    std::int64_t MinSessionStartTimer = 0;
    std::int64_t MaxSessionStartTimer = 0;
    std::vector<std::string> Products;

    friend void Describe(auto& f, LuckyCoinData& r) {
        f("id", r.Id)("fromLevel", r.FromLevel)("toLevel", r.ToLevel)("minSessionStartTimer", r.MinSessionStartTimer);
        f("maxSessionStartTimer", r.MaxSessionStartTimer)("productId", r.Products);
    }
};

struct PiggyBankData {
    std::string Id;
    bool IsEnabled = false;
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;
    std::string BankId;
    std::int64_t CapacityMin = 0;  // the rubies from which it can be bought
    std::int64_t CapacityMax = 0;  // the rubies with which it is full
    Dictionary<std::int32_t> RewardsByTaskType;

    friend void Describe(auto& f, PiggyBankData& r) {
        f("id", r.Id)("isEnabled", r.IsEnabled)("fromLevel", r.FromLevel)("toLevel", r.ToLevel)("bankId", r.BankId);
        f("capacityMin", r.CapacityMin)("capacityMax", r.CapacityMax)("rewardsByTaskType", r.RewardsByTaskType);
    }
};

struct AdvCounterData {
    std::string Id;
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;
    RawJson Amount;
    RawJson NoadsAmount;

    friend void Describe(auto& f, AdvCounterData& r) {
        f("id", r.Id)("fromLevel", r.FromLevel)("toLevel", r.ToLevel)("amount", r.Amount)("noadsAmount", r.NoadsAmount);
    }
};

// A country where the game shows interstitial adverts.
struct AdvertisingData {
    std::string Country;

    friend void Describe(auto& f, AdvertisingData& r) { f("country", r.Country); }
};

}  // namespace Net::Static
