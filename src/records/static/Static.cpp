#include "records/static/Static.h"

#include <unordered_map>

#include "base/Json.h"
#include "records/Bounds.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Orders.h"
#include "records/static/Progress.h"
#include "records/static/Shop.h"
#include "records/static/Texts.h"

namespace Net::Static {

namespace {

template <class Key, class Row>
using Index = std::unordered_map<Key, const Row*>;

template <class Key, class Row, class Member>
void Fill(Index<Key, Row>& index, const std::vector<Row>& rows, Member Row::* key) {
    index.reserve(rows.size());
    for (const Row& row : rows) index.emplace(row.*key, &row);
}

template <class Key, class Row>
const Row* Find(const Index<Key, Row>& index, Key key) {
    const auto found = index.find(key);
    return found == index.end() ? nullptr : found->second;
}

// Releases the unused capacity of all lists.
struct Fit {
    template <class Member>
    Fit& operator()(std::string_view, Member& member) {
        if constexpr (Shapes::IsList<Member>) {
            member.shrink_to_fit();
            if constexpr (requires { Describe(*this, member.front()); })
                for (auto& row : member) Describe(*this, row);
        }
        return *this;
    }
};

// Calls a function for each member of a record.
template <class Function>
struct ForEach {
    Function function;
    ForEach& operator()(std::string_view, auto& member) {
        function(member);
        return *this;
    }
};

// The texts are string_views into the JSON document. Copies them into one string, so that the document can be freed.
void TakeWords(std::vector<LocData>& rows, std::string& words) {
    std::size_t size = 0;
    ForEach count{[&](std::string_view text) { size += text.size(); }};
    for (LocData& row : rows) Describe(count, row);
    words.reserve(size);
    ForEach take{[&](std::string_view& text) {
        if (!text.data()) return;
        words += text;
        text = {words.data() + words.size() - text.size(), text.size()};
    }};
    for (LocData& row : rows) Describe(take, row);
}

}  // namespace

struct Static::Indexes {
    Index<std::string_view, ProductData> Products;
    Index<std::string_view, BuildData> Builds;
    Index<std::string_view, RegionData> Regions;
    Index<std::int64_t, LevelData> Levels;
    Index<std::string_view, ConstData> Consts;
    Index<std::string_view, LocData> Texts;
    Index<std::string_view, TaskData> Tasks;
    Index<std::string_view, AchievData> Achievs;
    Index<std::string_view, ChainTaskData> ChainTasks;
    Index<std::string_view, BuffData> Buffs;
    Index<std::string_view, SaleData> Sales;
    Index<std::string_view, BankData> Banks;
    Index<std::string_view, VegetableData> Vegetables;
    Index<std::string_view, VegetableEventData> Events;
    Index<std::int64_t, GreenhouseData> Greenhouses;
};

Static::Static() : _indexes(std::make_unique<Indexes>()) {}
Static::~Static() = default;

const ProductData* Static::FindProduct(std::string_view id) const { return Find(_indexes->Products, id); }
const BuildData* Static::FindBuild(std::string_view id) const { return Find(_indexes->Builds, id); }
const RegionData* Static::FindRegion(std::string_view id) const { return Find(_indexes->Regions, id); }
const LevelData* Static::FindLevel(std::int64_t level) const { return Find(_indexes->Levels, level); }
const ConstData* Static::FindConst(std::string_view key) const { return Find(_indexes->Consts, key); }
const LocData* Static::FindText(std::string_view key) const { return Find(_indexes->Texts, key); }
const TaskData* Static::FindTask(std::string_view id) const { return Find(_indexes->Tasks, id); }
const AchievData* Static::FindAchiev(std::string_view id) const { return Find(_indexes->Achievs, id); }
const ChainTaskData* Static::FindChainTask(std::string_view id) const { return Find(_indexes->ChainTasks, id); }
const BuffData* Static::FindBuff(std::string_view id) const { return Find(_indexes->Buffs, id); }
const SaleData* Static::FindSale(std::string_view id) const { return Find(_indexes->Sales, id); }
const BankData* Static::FindBank(std::string_view id) const { return Find(_indexes->Banks, id); }
const VegetableData* Static::FindVegetable(std::string_view id) const { return Find(_indexes->Vegetables, id); }
const VegetableEventData* Static::FindEvent(std::string_view id) const { return Find(_indexes->Events, id); }
const GreenhouseData* Static::FindGreenhouse(std::int64_t level) const { return Find(_indexes->Greenhouses, level); }

std::shared_ptr<const Static> Load(std::string document, std::string* error) {
    auto config = std::make_shared<Static>();
    if (!ReadKept(document, *config, error)) return nullptr;
    Bounds::Keep(*config);
    TakeWords(config->LocDatas, config->_words);
    Fit fit;
    Describe(fit, *config);
    auto& indexes = *config->_indexes;
    Fill(indexes.Products, config->ProductDatas, &ProductData::Id);
    Fill(indexes.Builds, config->BuildDatas, &BuildData::Id);
    Fill(indexes.Regions, config->RegionDatas, &RegionData::Id);
    Fill(indexes.Levels, config->LevelDatas, &LevelData::Level);
    Fill(indexes.Consts, config->ConstDatas, &ConstData::Key);
    Fill(indexes.Texts, config->LocDatas, &LocData::Key);
    Fill(indexes.Tasks, config->TaskDatas, &TaskData::Id);
    Fill(indexes.Achievs, config->AchievDatas, &AchievData::Id);
    Fill(indexes.ChainTasks, config->ChainTaskDatas, &ChainTaskData::Id);
    Fill(indexes.Buffs, config->BuffDatas, &BuffData::Id);
    Fill(indexes.Sales, config->SaleDatas, &SaleData::Id);
    Fill(indexes.Banks, config->BankDatas, &BankData::Id);
    Fill(indexes.Vegetables, config->VegetableDatas, &VegetableData::Id);
    Fill(indexes.Events, config->EventDatas, &VegetableEventData::Id);
    Fill(indexes.Greenhouses, config->GreenhouseDatas, &GreenhouseData::Level);
    std::erase_if(indexes.Consts,
                  [](const auto& entry) { return entry.first.find_first_not_of(" \t\r\n") == std::string_view::npos; });
    return config;
}

}  // namespace Net::Static
