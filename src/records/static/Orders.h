#pragma once

#include "records/static/Farm.h"

namespace Net::Static {

struct OrderData {
    std::string Customer;
    std::string Id;
    std::int64_t Level = 0;
    std::int64_t PriceLimit = 0;  // coins; an order whose products are worth more gets no further product
    std::int64_t SkipTime = 0;    // seconds until a skipped order is replaced
    std::int64_t RewardTime = 0;
    std::int64_t MinOrderSize = 0;
    std::int64_t MaxOrderSize = 0;
    double MinXpFactor = 0;
    double MaxXpFactor = 0;
    double MinCoinsFactor = 0;
    double MaxCoinsFactor = 0;
    std::int64_t Xp = 0;
    std::int64_t Coins = 0;
    bool EachPred = false;  // not used
    std::vector<RewardElement> Products;

    friend void Describe(auto& f, OrderData& r) {
        f("customer", r.Customer)("id", r.Id)("level", r.Level)("priceLimit", r.PriceLimit)("skipTime", r.SkipTime);
        f("rewardTime", r.RewardTime)("minOrderSize", r.MinOrderSize)("maxOrderSize", r.MaxOrderSize);
        f("minXpFactor", r.MinXpFactor)("maxXpFactor", r.MaxXpFactor)("minCoinsFactor", r.MinCoinsFactor);
        f("maxCoinsFactor", r.MaxCoinsFactor)("xp", r.Xp)("coins", r.Coins)("eachPred", r.EachPred)("products", r.Products);
    }
};

struct ProbOne {
    std::string Type;
    double PrFactor = 0;
    double AmFactor = 0;

    friend void Describe(auto& f, ProbOne& r) { f("type", r.Type)("prFactor", r.PrFactor)("amFactor", r.AmFactor); }
};

// Factors for the probability and the amount of products in orders at some levels.
struct ProbData {
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;
    std::vector<ProbOne> Probs;

    friend void Describe(auto& f, ProbData& r) { f("fromLevel", r.FromLevel)("toLevel", r.ToLevel)("probs", r.Probs); }
};

// A box of the submarine: its price, and the time that it adds to the voyage.
struct BoxData {
    std::int64_t Order = 0;
    std::int64_t Level = 0;
    std::int64_t Time = 0;
    std::vector<RewardElement> Prices;

    friend void Describe(auto& f, BoxData& r) { f("order", r.Order)("level", r.Level)("time", r.Time)("prices", r.Prices); }
};

// A set of gifts for some levels: from a customer, the advert theatre, the calendar and so on.
struct GiftData {
    std::string Id;  // for example "adv_theater_" + day, or customer + "_order"
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;  // exclusive
    std::vector<RewardElement> Gifts;

    friend void Describe(auto& f, GiftData& r) {
        f("id", r.Id)("fromLevel", r.FromLevel)("toLevel", r.ToLevel)("gifts", r.Gifts);
    }
};

struct LighthouseProductProb {
    std::string Type;
    std::int64_t Min = 0;
    std::int64_t Max = 0;
    double Prob = 0;
    std::string Pred;
    bool Decor = false;
    bool IsProbModified = false;

    friend void Describe(auto& f, LighthouseProductProb& r) {
        f("type", r.Type)("min", r.Min)("max", r.Max)("prob", r.Prob)("pred", r.Pred)("decor", r.Decor);
        f("isProbModified", r.IsProbModified);
    }
};

// A trailer of the lighthouse's truck.
struct LighthouseData {
    std::int64_t Order = 0;
    std::int64_t Level = 0;
    std::int64_t SkipTime = 0;
    std::int64_t RewardTime = 0;
    std::int64_t Xp = 0;
    std::int64_t Coins = 0;
    std::vector<LighthouseProductProb> Products;

    friend void Describe(auto& f, LighthouseData& r) {
        f("order", r.Order)("level", r.Level)("skipTime", r.SkipTime)("rewardTime", r.RewardTime)("xp", r.Xp)("coins", r.Coins);
        f("products", r.Products);
    }
};

// Not used.
struct NoteData {
    std::vector<std::int64_t> Times;
    std::int64_t Level = 0;
    double Prob = 0;
    std::vector<std::string> Msgs;
    std::string DropMsg;
    std::string FailMsg;
    std::vector<RewardElement> Rewards;

    friend void Describe(auto& f, NoteData& r) {
        f("times", r.Times)("level", r.Level)("prob", r.Prob)("msgs", r.Msgs)("dropMsg", r.DropMsg)("failMsg", r.FailMsg);
        f("rewards", r.Rewards);
    }
};

}  // namespace Net::Static
