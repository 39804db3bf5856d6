#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

struct Sale {
    std::string Id;
    std::int64_t StartTime = 0;
    std::int64_t StartDay = 0;
    bool Bought = false;
    bool IsNew = false;  // not shown to the player yet

    friend void Describe(auto& f, Sale& r) {
        f("id", r.Id)("startTime", r.StartTime)("startDay", r.StartDay)("bought", r.Bought)("isNew", r.IsNew);
    }
};

struct SaleSituational {
    std::string Id;
    std::int64_t StartTime = 0;

    friend void Describe(auto& f, SaleSituational& r) { f("id", r.Id)("startTime", r.StartTime); }
};

struct LuckyCoin {
    std::string Id;
    std::string CoinDataId;
    Timer ExpirationTimer;
    bool IsActivated = false;
    bool IsAvailable = false;
    double Value = 0;           // the factor for the next pack of coins or rubies
    std::vector<double> Slots;  // the factors on the wheel

    friend void Describe(auto& f, LuckyCoin& r) {
        f("id", r.Id)("coinInfoId", r.CoinDataId)("expirationTimer", r.ExpirationTimer)("isActivated", r.IsActivated);
        f("isAvailable", r.IsAvailable)("value", r.Value)("slots", r.Slots);
    }
};

struct Sales {
    std::int64_t NextDay = 0;
    std::string NextId;
    Dictionary<Sale> Slots;
    std::vector<SaleSituational> SituationalQueue;
    Dictionary<std::int64_t> OnCooldown;
    Net::AuthResponse::LuckyCoin LuckyCoin;
    std::optional<Sale> LastChance;  // an expired offer that can be bought once more

    friend void Describe(auto& f, Sales& r) {
        f("nextDay", r.NextDay)("nextId", r.NextId)("slots", r.Slots)("situationalQueue", r.SituationalQueue);
        f("onCooldown", r.OnCooldown)("coinOfLuck", r.LuckyCoin)("lastChance", r.LastChance);
    }
};

struct PiggyBankCurrent {
    std::string PiggyDataId;
    Timer Expire;
    Timer Cooldown;  // the pause after the active period
    std::int64_t Amount = 0;
    bool IsNew = false;
    std::int64_t LockedTo = 0;  // 0: not locked

    friend void Describe(auto& f, PiggyBankCurrent& r) {
        f("id", r.PiggyDataId)("expire", r.Expire)("cooldown", r.Cooldown)("amount", r.Amount)("isNew", r.IsNew);
        f("lockedTo", r.LockedTo);
    }
};

struct PiggyBank {
    std::optional<PiggyBankCurrent> Current;

    friend void Describe(auto& f, PiggyBank& r) { f("Current", r.Current); }
};

}  // namespace Net::AuthResponse
