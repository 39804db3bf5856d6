#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Net::Static {

// Forward declarations. Include the record's own header to access its members.
struct AchievData;
struct AdvCounterData;
struct AdvertisingData;
struct BankData;
struct BoxData;
struct BuffData;
struct BuildData;
struct ChainTaskData;
struct ConstData;
struct DialogData;
struct GiftData;
struct GreenhouseData;
struct LevelData;
struct LighthouseData;
struct LocData;
struct LuckyCoinData;
struct NotificationData;
struct OrderData;
struct PiggyBankData;
struct ProbData;
struct ProductData;
struct RegionData;
struct SaleData;
struct SeasonData;
struct SeasonTasksData;
struct TaskData;
struct VegetableData;
struct VegetableEventData;

// The complete configuration of the game: one JSON document, which is read once and never changed. The Find functions take
// constant time and return null when there is no such row. If several rows have the same id, they return the first.
struct Static {
    std::vector<AchievData> AchievDatas;
    std::vector<LevelData> LevelDatas;
    std::vector<GiftData> GiftDatas;
    std::vector<ConstData> ConstDatas;
    std::vector<SaleData> SaleDatas;
    std::vector<OrderData> OrderDatas;
    std::vector<LocData> LocDatas;
    std::vector<BuildData> BuildDatas;
    std::vector<RegionData> RegionDatas;
    std::vector<ProductData> ProductDatas;
    std::vector<BankData> BankDatas;
    std::vector<BoxData> BoxDatas;
    std::string Cache;  // the version tag of this document
    std::string Group;
    std::vector<ProbData> ProbDatas;
    std::vector<LighthouseData> LighthouseDatas;
    std::vector<SeasonData> SeasonDatas;
    std::vector<SeasonTasksData> SeasonTasksDatas;
    std::vector<TaskData> TaskDatas;
    std::vector<LuckyCoinData> LuckyCoinDatas;
    std::vector<BuffData> BuffDatas;
    std::vector<ChainTaskData> ChainTaskDatas;
    std::vector<AdvCounterData> AdvCounterDatas;
    std::vector<NotificationData> NotificationDatas;
    std::vector<PiggyBankData> PiggyBankDatas;
    std::vector<DialogData> DialogDatas;
    std::vector<AdvertisingData> AdvertisingDatas;
    std::vector<VegetableEventData> EventDatas;
    std::vector<VegetableData> VegetableDatas;
    std::vector<GreenhouseData> GreenhouseDatas;

    mutable std::shared_ptr<const void> TaskIndex;  // created by rules/Tasks.cpp on first use

    const ProductData* FindProduct(std::string_view id) const;
    const BuildData* FindBuild(std::string_view id) const;
    const RegionData* FindRegion(std::string_view id) const;
    const LevelData* FindLevel(std::int64_t level) const;
    const ConstData* FindConst(std::string_view key) const;
    const LocData* FindText(std::string_view key) const;
    const TaskData* FindTask(std::string_view id) const;
    const AchievData* FindAchiev(std::string_view id) const;
    const ChainTaskData* FindChainTask(std::string_view id) const;
    const BuffData* FindBuff(std::string_view id) const;
    const SaleData* FindSale(std::string_view id) const;
    const BankData* FindBank(std::string_view id) const;
    const VegetableData* FindVegetable(std::string_view id) const;
    const VegetableEventData* FindEvent(std::string_view id) const;
    const GreenhouseData* FindGreenhouse(std::int64_t level) const;

    Static();
    ~Static();
    Static(const Static&) = delete;

    friend void Describe(auto& f, Static& r) {
        f("achievDatas", r.AchievDatas)("levelDatas", r.LevelDatas)("giftDatas", r.GiftDatas)("constDatas", r.ConstDatas);
        f("saleDatas", r.SaleDatas)("orderDatas", r.OrderDatas)("locDatas", r.LocDatas)("buildDatas", r.BuildDatas);
        f("regionDatas", r.RegionDatas)("productDatas", r.ProductDatas)("bankDatas", r.BankDatas)("boxDatas", r.BoxDatas);
        f("cache", r.Cache)("group", r.Group)("probDatas", r.ProbDatas)("lighthouseDatas", r.LighthouseDatas);
        f("seasonDatas", r.SeasonDatas)("seasonTasksDatas", r.SeasonTasksDatas)("taskDatas", r.TaskDatas);
        f("luckyCoinDatas", r.LuckyCoinDatas)("buffDatas", r.BuffDatas)("chainTasksDatas", r.ChainTaskDatas);
        f("advCounterDatas", r.AdvCounterDatas)("notificationDatas", r.NotificationDatas)("piggyBankDatas", r.PiggyBankDatas);
        f("dialogDatas", r.DialogDatas)("advertisingDatas", r.AdvertisingDatas)("vegEventsDatas", r.EventDatas);
        f("vegetablesDatas", r.VegetableDatas)("vegHouseDatas", r.GreenhouseDatas);
    }

 private:
    struct Indexes;
    friend std::shared_ptr<const Static> Load(std::string document, std::string* error);

    std::string _words;  // holds all texts of LocDatas, which are string_views
    std::unique_ptr<Indexes> _indexes;
};

// Returns null and sets `error` when the document is invalid. Can be called on any thread.
std::shared_ptr<const Static> Load(std::string document, std::string* error = nullptr);

// Whether a row applies at a player's level: from FromLevel on, but below ToLevel.
template <class Row>
bool AppliesAt(const Row& row, std::int64_t level) {
    return row.FromLevel <= level && level < row.ToLevel;
}

}  // namespace Net::Static
