#pragma once

#include "records/static/Farm.h"

namespace Net::Static {

struct GreenhouseData {
    std::int64_t Level = 0;
    float MaxEnergy = 0;
    float RefillEnergy = 0;
    float StartWeightBonus = 0;
    float StartGrowSecPerUnitOnlineBonus = 0;
    float StartGrowSecPerUnitOfflineBonus = 0;
    bool Booster1Enabled = false;  // the boosters are numbered in the order of kBoosters (rules/Greenhouse.h)
    bool Booster2Enabled = false;
    bool Booster3Enabled = false;
    bool Booster4Enabled = false;
    std::vector<AuthResponse::Consum> Prices;  // the price of the upgrade to this level

    friend void Describe(auto& f, GreenhouseData& r) {
        f("level", r.Level)("maxEnergy", r.MaxEnergy)("refillEnergy", r.RefillEnergy)("startWeightBonus", r.StartWeightBonus);
        f("startGrowSecPerUnitOnlineBonus", r.StartGrowSecPerUnitOnlineBonus);
        f("startGrowSecPerUnitOfflineBonus", r.StartGrowSecPerUnitOfflineBonus)("booster1Enabled", r.Booster1Enabled);
        f("booster2Enabled", r.Booster2Enabled)("booster3Enabled", r.Booster3Enabled)("booster4Enabled", r.Booster4Enabled);
        f("prices", r.Prices);
    }
};

struct VegetableStageReward {
    std::string Type;
    std::int32_t Min = 0;
    std::int32_t Max = 0;
    float Prob = 0;

    friend void Describe(auto& f, VegetableStageReward& r) { f("type", r.Type)("min", r.Min)("max", r.Max)("prob", r.Prob); }
};

struct VegetableStage {
    float WeightFrom = 0;
    float WeightTo = 0;  // exclusive
    float ScaleFrom = 0;
    float ScaleTo = 0;
    std::string Name;
    std::string Skin;
    std::string Anim;
    std::vector<std::string> InsectSlots;
    std::vector<VegetableStageReward> Rewards;

    friend void Describe(auto& f, VegetableStage& r) {
        f("weightFrom", r.WeightFrom)("weightTo", r.WeightTo)("scaleFrom", r.ScaleFrom)("scaleTo", r.ScaleTo)("name", r.Name);
        f("skin", r.Skin)("anim", r.Anim)("insectSlots", r.InsectSlots)("rewards", r.Rewards);
    }
};

struct VegetableData {
    std::string Id;
    std::string VegType;
    float StartWeight = 0;
    float StartWeightReplantBonus = 0;
    float StartGrowSecPerUnitOnline = 0;
    float StartGrowSecPerUnitOffline = 0;
    float StartCorruptionSecPerUnit = 0;
    std::vector<VegetableStage> Stages;

    friend void Describe(auto& f, VegetableData& r) {
        f("id", r.Id)("vegType", r.VegType)("startWeight", r.StartWeight)("startWeightReplantBonus", r.StartWeightReplantBonus);
        f("startGrowSecPerUnitOnline", r.StartGrowSecPerUnitOnline)("startGrowSecPerUnitOffline", r.StartGrowSecPerUnitOffline);
        f("startCorruptionSecPerUnit", r.StartCorruptionSecPerUnit)("stages", r.Stages);
    }
};

struct VegetableEventAnswerResult {
    std::string Parameter;
    float Amount = 0;
    std::string Context;
    std::int32_t Rating = 0;  // the strength that is shown for the result; negative: a decrease
    bool RatingInvertColor = false;

    friend void Describe(auto& f, VegetableEventAnswerResult& r) {
        f("parameter", r.Parameter)("amount", r.Amount)("context", r.Context)("rating", r.Rating);
        f("ratingInvertColor", r.RatingInvertColor);
    }
};

struct VegetableEventAnswer {
    std::int64_t EnergyPrice = 0;
    std::string Name;
    std::string Text;
    std::vector<AuthResponse::Consum> Prices;
    bool ChooseWorker = false;
    std::vector<VegetableEventAnswerResult> Results;
    std::string UniqueResult;

    friend void Describe(auto& f, VegetableEventAnswer& r) {
        f("energyPrice", r.EnergyPrice)("name", r.Name)("text", r.Text)("prices", r.Prices)("chooseWorker", r.ChooseWorker);
        f("results", r.Results)("uniqueResult", r.UniqueResult);
    }
};

struct VegetableEventData {
    std::string Id;
    std::string IsEnabled;  // "true" or "false"
    std::string Type;
    std::string Group;
    double Prob = 0;
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;
    std::int64_t FromHouseLevel = 0;
    std::int64_t ToHouseLevel = 0;
    std::string InsectType;
    double CorruptionMin = 0;
    double CorruptionMax = 0;
    double TemperatureMin = 0;
    double TemperatureMax = 0;
    double HumidityMin = 0;
    double HumidityMax = 0;
    double CloudinessMin = 0;
    double CloudinessMax = 0;
    std::vector<std::string> VegTypes;
    std::vector<VegetableEventAnswer> Answers;

    friend void Describe(auto& f, VegetableEventData& r) {
        f("id", r.Id)("isEnabled", r.IsEnabled)("type", r.Type)("group", r.Group)("prob", r.Prob)("fromLevel", r.FromLevel);
        f("toLevel", r.ToLevel)("fromHouseLevel", r.FromHouseLevel)("toHouseLevel", r.ToHouseLevel)("insectType", r.InsectType);
        f("corruptionMin", r.CorruptionMin)("corruptionMax", r.CorruptionMax)("temperatureMin", r.TemperatureMin);
        f("temperatureMax", r.TemperatureMax)("humidityMin", r.HumidityMin)("humidityMax", r.HumidityMax);
        f("cloudinessMin", r.CloudinessMin)("cloudinessMax", r.CloudinessMax)("vegTypes", r.VegTypes)("answers", r.Answers);
    }
};

}  // namespace Net::Static
