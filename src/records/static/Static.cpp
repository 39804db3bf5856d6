#include "records/static/Static.h"

#include "base/Json.h"

namespace Net::Static {

namespace {

template <class Key, class Row, class Member>
void Fill(std::unordered_map<Key, const Row*>& index, const std::vector<Row>& rows, Member Row::* key) {
    index.reserve(rows.size());
    for (const Row& row : rows) index.emplace(row.*key, &row);
}

}  // namespace

std::shared_ptr<const Static> Load(std::string document, std::string* error) {
    auto config = std::make_shared<Static>();
    config->_document = std::move(document);
    if (!ReadKept(config->_document, *config, error)) return nullptr;
    Fill(config->_products, config->ProductDatas, &ProductData::Id);
    Fill(config->_builds, config->BuildDatas, &BuildData::Id);
    Fill(config->_regions, config->RegionDatas, &RegionData::Id);
    Fill(config->_levels, config->LevelDatas, &LevelData::Level);
    Fill(config->_consts, config->ConstDatas, &ConstData::Key);
    Fill(config->_texts, config->LocDatas, &LocData::Key);
    Fill(config->_orders, config->OrderDatas, &OrderData::Id);
    Fill(config->_tasks, config->TaskDatas, &TaskData::Id);
    Fill(config->_achievs, config->AchievDatas, &AchievData::Id);
    Fill(config->_chainTasks, config->ChainTaskDatas, &ChainTaskData::Id);
    Fill(config->_buffs, config->BuffDatas, &BuffData::Id);
    Fill(config->_sales, config->SaleDatas, &SaleData::Id);
    Fill(config->_banks, config->BankDatas, &BankData::Id);
    Fill(config->_vegetables, config->VegetableDatas, &VegetableData::Id);
    Fill(config->_events, config->EventDatas, &VegetableEventData::Id);
    Fill(config->_greenhouses, config->GreenhouseDatas, &GreenhouseData::Level);
    std::erase_if(config->_consts,
                  [](const auto& entry) { return entry.first.find_first_not_of(" \t\r\n") == std::string_view::npos; });
    return config;
}

}  // namespace Net::Static
