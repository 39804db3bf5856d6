#pragma once

#include <map>

#include "records/Consum.h"

namespace Net::AuthResponse {

struct VegetablesWeatherParams {
    std::int32_t Temperature = 0;
    std::int32_t Humidity = 0;
    std::int32_t Cloudiness = 0;
    std::string SeasonType;

    friend void Describe(auto& f, VegetablesWeatherParams& r) {
        f("temperature", r.Temperature)("humidity", r.Humidity)("cloudiness", r.Cloudiness)("seasonType", r.SeasonType);
    }
};

struct VegetablesWeather {
    VegetablesWeatherParams Current;
    VegetablesWeatherParams Next;
    // Not sent: the weather that the server has announced, by the beginning of the day.
    std::map<std::int64_t, VegetablesWeatherParams> Announced = {};

    friend void Describe(auto& f, VegetablesWeather& r) { f("current", r.Current)("next", r.Next); }
};

struct VegetablesPersonalBest {
    std::int64_t Weight = 0;
    std::int64_t Timestamp = 0;
    std::string LastSeason;

    friend void Describe(auto& f, VegetablesPersonalBest& r) {
        f("weight", r.Weight)("timestamp", r.Timestamp)("lastSeason", r.LastSeason);
    }
};

struct VegetablesGreenhouseEnergy {
    float Current = 0;
    float Max = 0;
    float RegenerationSecPerUnit = 0;
    std::int64_t LastUpdate = 0;  // the time for which Current is valid
    float OfflineDelta = 0;

    friend void Describe(auto& f, VegetablesGreenhouseEnergy& r) {
        f("current", r.Current)("max", r.Max)("regenerationSecPerUnit", r.RegenerationSecPerUnit)("lastUpdate", r.LastUpdate);
        f("offlineDelta", r.OfflineDelta);
    }
};

struct VegetablesGreenhouseBoosterSlot {
    std::string Type;
    bool IsAvailable = false;
    std::int64_t EnergyNeeded = 0;
    float Effect = 0;

    friend void Describe(auto& f, VegetablesGreenhouseBoosterSlot& r) {
        f("type", r.Type)("isAvailable", r.IsAvailable)("energyNeeded", r.EnergyNeeded)("effect", r.Effect);
    }
};

struct VegetablesGreenhouseUniqueEffectsEventCorrections {
    Dictionary<float> Group;
    Dictionary<float> Type;
    Dictionary<float> Specific;
    std::string NextEvent;

    friend void Describe(auto& f, VegetablesGreenhouseUniqueEffectsEventCorrections& r) {
        f("group", r.Group)("type", r.Type)("specific", r.Specific)("nextEvent", r.NextEvent);
    }
};

struct VegetablesGreenhouseUniqueEffectsReqCorrections {
    Dictionary<std::int64_t> Items;
    Dictionary<float> Currencies;
    std::int64_t AllItems = 0;
    std::int64_t AllCurrencies = 1;  // a factor

    friend void Describe(auto& f, VegetablesGreenhouseUniqueEffectsReqCorrections& r) {
        f("items", r.Items)("currencies", r.Currencies)("allItems", r.AllItems)("allCurrencies", r.AllCurrencies);
    }
};

struct VegetablesGreenhouseUniqueEffects {
    VegetablesGreenhouseUniqueEffectsEventCorrections EventCorrections;
    VegetablesGreenhouseUniqueEffectsReqCorrections ReqCorrections;

    friend void Describe(auto& f, VegetablesGreenhouseUniqueEffects& r) {
        f("eventCorrections", r.EventCorrections)("reqCorrections", r.ReqCorrections);
    }
};

struct VegetablesVegetable {
    std::string Type;
    Timer ExpirationTimer;  // growth stops at its end
    double Weight = 0;      // grams; a float couldn't hold the small gains of a heavy vegetable
    float GrowSecPerUnitOnline = 0;
    float GrowSecPerUnitOffline = 0;
    bool IsCorruptionEnabled = false;
    double Corruption = 0;  // 0 to 100
    float CorruptionSecPerUnit = 0;
    std::int64_t LastUpdate = 0;  // the time for which Weight and Corruption are valid

    friend void Describe(auto& f, VegetablesVegetable& r) {
        f("type", r.Type)("expirationTimer", r.ExpirationTimer)("weight", r.Weight);
        f("growSecPerUnitOnline", r.GrowSecPerUnitOnline)("growSecPerUnitOffline", r.GrowSecPerUnitOffline);
        f("isCorruptionEnabled", r.IsCorruptionEnabled)("corruption", r.Corruption);
        f("corruptionSecPerUnit", r.CorruptionSecPerUnit)("lastUpdate", r.LastUpdate);
    }
};

struct VegetablesLog {
    std::string Type;
    std::int64_t Time = 0;
    std::int64_t Seq = 0;  // the short id of the friend who helped
    std::string EventId;
    std::int32_t Option = 0;  // index of the answer chosen
    std::string BoosterType;
    float WeightDelta = 0;
    std::string FriendName;

    friend void Describe(auto& f, VegetablesLog& r) {
        f("type", r.Type)("time", r.Time)("seq", r.Seq)("eventId", r.EventId)("option", r.Option)("boosterType", r.BoosterType);
        f("weightDelta", r.WeightDelta)("friendName", r.FriendName);
    }
};

struct VegetablesWorker {
    Timer HiringTimer;
    Timer FeedingTimer;
    std::string NextFoodType;
    std::int32_t HirePriceCorrection = 0;
    std::int32_t Events = 0;  // how many events the helper answers after each feeding

    friend void Describe(auto& f, VegetablesWorker& r) {
        f("hiringTimer", r.HiringTimer)("feedingTimer", r.FeedingTimer)("nextFoodType", r.NextFoodType);
        f("hirePriceCorrection", r.HirePriceCorrection)("events", r.Events);
    }
};

struct VegetablesGreenhouse {
    std::int64_t Bid = 0;  // the id of its building
    std::int64_t Level = 0;
    std::string LocalRatingId;
    VegetablesGreenhouseEnergy Energy;
    std::vector<VegetablesGreenhouseBoosterSlot> Boosters;
    std::optional<VegetablesVegetable> Vegetable;
    std::int64_t NextEventTime = 0;
    std::string NextEventType;
    std::optional<VegetablesWorker> Worker;
    std::vector<VegetablesLog> Logs;
    std::optional<std::vector<Consum>> Rewards;  // set once they have been drawn
    VegetablesGreenhouseUniqueEffects UniqueEffects;

    friend void Describe(auto& f, VegetablesGreenhouse& r) {
        f("bid", r.Bid)("level", r.Level)("localRatingId", r.LocalRatingId)("energy", r.Energy)("boosters", r.Boosters);
        f("vegetable", r.Vegetable)("nextEventTime", r.NextEventTime)("nextEventType", r.NextEventType)("worker", r.Worker);
        f("logs", r.Logs)("rewards", r.Rewards)("uniqueEffects", r.UniqueEffects);
    }
};

// A row of a rating.
struct VegetablesRatingPlace {
    std::string Uid;
    std::string Name;
    std::int64_t Score = 0;
    std::int64_t NextScore = 0;
    std::int64_t LastUpdateTime = 0;
    std::int64_t Place = 0;
    std::vector<Consum> Rewards;
    bool IsRewarded = false;
    std::string SeasonType;

    friend void Describe(auto& f, VegetablesRatingPlace& r) {
        f("uid", r.Uid)("name", r.Name)("score", r.Score)("nextScore", r.NextScore)("lastUpdateTime", r.LastUpdateTime);
        f("place", r.Place)("rewards", r.Rewards)("isRewarded", r.IsRewarded)("seasonType", r.SeasonType);
    }
};

struct VegetablesLocalRatingData {
    std::int64_t FinishTime = 0;
    std::vector<VegetablesRatingPlace> Places;

    friend void Describe(auto& f, VegetablesLocalRatingData& r) { f("finishTime", r.FinishTime)("places", r.Places); }
};

// A reward of a finished rating that the player hasn't taken yet.
struct ReciveVegetablesRatingPlace {
    std::string Id;
    std::string RatingType;
    std::string VegetableId;
    std::string LocalRatingId;
    std::int64_t Score = 0;
    std::int64_t Place = 0;
    std::vector<Consum> List;
    std::string SeasonType;
    std::int64_t NextScore = 0;  // if this place has no prize: the score of the last place with one

    friend void Describe(auto& f, ReciveVegetablesRatingPlace& r) {
        f("id", r.Id)("ratingType", r.RatingType)("vegetableId", r.VegetableId)("localRatingId", r.LocalRatingId);
        f("score", r.Score)("place", r.Place)("list", r.List)("seasonType", r.SeasonType)("nextScore", r.NextScore);
    }
};

struct Vegetables {
    VegetablesWeather Weather;
    Dictionary<VegetablesPersonalBest> PersonalBest;
    std::int64_t CollectedVegetablesCount = 0;
    SharedList<VegetablesGreenhouse> Greenhouses;
    std::vector<ReciveVegetablesRatingPlace> RatingRewards;

    friend void Describe(auto& f, Vegetables& r) {
        f("weather", r.Weather)("personalBest", r.PersonalBest)("collectedVegetablesCount", r.CollectedVegetablesCount);
        f("greenHouses", r.Greenhouses)("ratingRewards", r.RatingRewards);
    }
};

}  // namespace Net::AuthResponse
