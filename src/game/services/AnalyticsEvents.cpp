#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "base/StringUtils.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/SystemEx.h"
#include "game/map/BuildingUtils.h"
#include "game/services/AnalyticsManager.h"
#include "platform/Attribution.h"
#include "records/Greenhouse.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Days.h"

// The analytics events about what players do, with their attributes.

namespace {

using Details = EventAnalytics::Attributes;
using StringUtils::TwoDecimals;
using SystemEx::ConvertAnalyticsParam;

std::int64_t Counted(Custom key) { return ProjectUtils::GetPlayerCustomLong(MyFarm().player, key); }
std::string NameOf(StorageType storage) { return storage == StorageType::Barn ? "barn" : "warehouse"; }
std::string Whole(float weight) { return std::to_string(std::int64_t(std::floor(weight))); }

std::string AdvertPlace(const Net::Static::BuildData* kind, const std::string& objectName) {
    if (!kind) return "";
    if (kind->Id == "greenhouse") return objectName;
    return kind->Id == "mine" ? "mining" : kind->Id == "submarine_pier" ? "submarine" : kind->Id;
}

std::string Total(std::string_view type) { return std::to_string(ProjectUtils::GetTotalConsumAmount(type)); }

}  // namespace

std::string AnalyticsManager::ChestName(const std::string& kind) {
    for (const std::string metal : {"golden", "silver", "bronze"}) {
        if (kind == metal + "_chest") return metal;
        if (kind == "sink_" + metal + "_chest") return "sunken " + metal;
    }
    return kind;
}

std::string AnalyticsManager::GreenhouseName(const Net::AuthResponse::VegetablesGreenhouse& greenhouse) {
    return GreenhouseName(greenhouse, MyFarm().player);
}
std::string AnalyticsManager::GreenhouseName(const Net::AuthResponse::VegetablesGreenhouse& greenhouse,
                                             const Net::AuthResponse::Player& owner) {
    int place = 0;
    for (const auto& build : owner.Builds)
        if (build->Type == "greenhouse" && (++place, build->Id == greenhouse.Bid)) return "greenhouse" + std::to_string(place);
    return "";
}

AnalyticSaleType AnalyticsManager::SaleType(const Net::Static::SaleData& sale) {
    return sale.Type == "situational" ? AnalyticSaleType::sales_situational
           : sale.Type == "launching" ? AnalyticSaleType::sales_launched
                                      : AnalyticSaleType::sales_regular;
}

void AnalyticsManager::Events_Loading(LoadingStage stage, double seconds) {
    if (stage == LoadingStage::game_screen_opened && _attributionInited) Track("game_screen_opened");
    EventAnalytics::TagEvent("Loading", {{"Stage", std::string(EnumName(stage))}, {"Length", TwoDecimals(seconds)}});
}

void AnalyticsManager::Events_AssetsUpload(bool start, double seconds) {
    Details attributes{{"Status", start ? "start" : "complete"}};
    if (!start) attributes.emplace_back("Length", TwoDecimals(FloatDoubleEx::ToFixed(seconds, 2)));
    Send("Assets upload", std::move(attributes));
}

void AnalyticsManager::Events_FarmCreate() {
    Tag("Events_FarmCreate", "First Open", [](Details&) {});
}

void AnalyticsManager::Events_FarmStart() {
    Tag("Events_FarmStart", "Session start", [](Details& a) {
        EventAnalytics::OpenSession();
        a = {{"Diamonds", Total("ruby")}, {"Gold", Total("coins")}};
    });
}

void AnalyticsManager::Events_Tutorial(const std::string& name, const std::string& step, bool skipped) {
    Tag("Events_Tutorial", "Tutorial",
        [&](Details& a) { a = {{"Tutorial name", name}, {"Step", step}, {"Skipped", skipped ? "1" : "0"}}; });
}

void AnalyticsManager::Events_LevelUp(double realDays, double) {
    const auto measured = Global::Instance()->CodeMeter.Measure("Events_LevelUp");
    UpdateRequired();
    Tag("Events_LevelUp", "Level up", [&](Details& a) { a = {{"Real time", Format("{0}", realDays)}}; });
    Tag("Events_LevelUp", "LevelUp Balance",
        [](Details& a) { a = {{"Batteries", Total("battery")}, {"Diamonds", Total("ruby")}, {"Gold", Total("coins")}}; });
    for (const StorageType storage : {StorageType::Barn, StorageType::Silo})
        Tag("Events_LevelUp", "LevelUp Fullness", [&](Details& a) {
            const std::int64_t all = Counted(Inventory::CapacityKey(storage));
            a = {{"Storage", NameOf(storage)},
                 {"Storage level", std::to_string(Counted(Inventory::LevelKey(storage)))},
                 {"Slots all", std::to_string(all)},
                 {"Slots free", std::to_string(all - Counted(Inventory::FilledKey(storage)))}};
        });
}

void AnalyticsManager::Events_Sales(const Net::Static::SaleData* sale, AnalyticSaleStatus status) {
    if (!sale) return;
    Tag("Events_Sales", "Sales", [&](Details& a) {
        const AnalyticSaleType type = SaleType(*sale);
        a = {{"Sales type", ConvertAnalyticsParam(type)}, {"Sales id", sale->Id}, {"Status", std::string(EnumName(status))}};
        if (type != AnalyticSaleType::sales_regular) return;
        if (!sale->Pool.empty()) a.emplace_back("Pool", sale->Pool);
        if (!sale->Stage.empty()) a.emplace_back("Stage", sale->Stage);
        const auto* data = DataStoreManager::Instance().Data();
        const auto number = data ? data->RegularNumbers.find(sale->Id) : DataStoreManager::Amounts::const_iterator{};
        if (data && number != data->RegularNumbers.end() && number->second > 0)
            a.emplace_back("Sales num", std::to_string(number->second));
    });
}

void AnalyticsManager::Events_Chests(ChestActionType type, ActionName name, const std::string& chest, ChestType chestType,
                                     ChestSource source, bool, bool) {
    Tag("Events_Chests", "Chests", [&](Details& a) {
        a = {{"Action type", std::string(EnumName(type))},
             {"Chest name", ChestName(chest)},
             {"Chest type", std::string(EnumName(chestType))},
             {"Action name", ConvertAnalyticsParam(name)},
             {"Source", type == ChestActionType::get ? std::string(EnumName(source)) : "unknown"}};
    });
}

void AnalyticsManager::Events_Blocks(bool barn) {
    const StorageType storage = barn ? StorageType::Barn : StorageType::Silo;
    Tag("Events_Blocks", "Blocks", [&](Details& a) {
        a = {{"Mechanic", NameOf(storage)},
             {"StorageLevel", std::to_string(Counted(Inventory::LevelKey(storage)))},
             {"StorageSlots", std::to_string(Counted(Inventory::CapacityKey(storage)))}};
    });
}

void AnalyticsManager::Events_TradeOrders(OrderStatus status, const Net::AuthResponse::Order& order, bool advert) {
    const bool pier = order.Build == "pier", tunnel = order.Build == "tunnel_road";
    Tag("Events_TradeOrders", "Trade orders", [&](Details& a) {
        a = {{"Mechanic", pier     ? "pier"
                          : tunnel ? "tunnel"
                                   : "boat"},
             {"Status", ConvertAnalyticsParam(status)},
             {"Detail", pier                     ? "pier"
                        : tunnel                 ? "tunnel"
                        : order.Build == "lucas" ? "men boat"
                                                 : "women boat"},
             {"Object name", advert ? "advertising" : order.Customer},
             {"Order info", order.IsProbModified && !advert ? "modified" : "simple"}};
    });
}
void AnalyticsManager::Events_TradeOrders(OrderStatus status, const Net::AuthResponse::Expedition& voyage) {
    const auto* data = DataStoreManager::Instance().Data();
    Tag("Events_TradeOrders", "Trade orders", [&](Details& a) {
        a = {{"Mechanic", "submarine"},
             {"Status", ConvertAnalyticsParam(status)},
             {"Detail", std::to_string(data ? data->SubmarineBoxCount : 0)},
             {"Object name", "submarine"},
             {"Order info", voyage.IsProbModified ? "modified" : "simple"}};
    });
}
void AnalyticsManager::SubmarineDrifts(bool drifts) {
    const auto* data = DataStoreManager::Instance().Data();
    if (!data || data->SubmarinDriftingEventSend == drifts) return;
    if (drifts) Events_TradeOrders(OrderStatus::drifting, *MyFarm().player.Expedition);
    DataStoreManager::Remember([drifts](auto& saved) { saved.SubmarinDriftingEventSend = drifts; });
}
void AnalyticsManager::Events_TradeOrders(OrderStatus status, const Net::AuthResponse::Lighthouse& truck) {
    Tag("Events_TradeOrders", "Trade orders", [&](Details& a) {
        a = {{"Mechanic", "lighthouse"}, {"Status", ConvertAnalyticsParam(status)}};
        if (status != OrderStatus::generated && status != OrderStatus::opened)
            a.emplace_back("Detail", std::to_string(truck.Filled));
        a.emplace_back("Object name", std::to_string(truck.Boxes.size()));
        const bool modified = std::ranges::any_of(truck.Boxes, &Net::AuthResponse::LighthouseBox::IsProbModified);
        a.emplace_back("Order info", modified ? "modified" : "simple");
    });
}

void AnalyticsManager::Events_Buildings(ActionType type, ActionGroup group, const Net::Static::BuildData& kind,
                                        const Building* building) {
    if (type == ActionType::get || type == ActionType::spent || type == ActionType::advertising) return;
    Tag("Events_Buildings", "Buildings", [&](Details& a) {
        a = {{"Action type", ConvertAnalyticsParam(type)}, {"Action group", ConvertAnalyticsParam(group)}};
        auto add = [&a](const char* key, std::string value) { a.emplace_back(key, std::move(value)); };
        auto number = [&a](const char* key, std::int64_t value) { a.emplace_back(key, std::to_string(value)); };

        const std::int64_t slotsEach = kind.StartSlots + std::int64_t(kind.SlotPrices.size());
        const auto same = BuildingUtils::GetBuildingsByType(kind.Id);
        const std::int64_t allSlots = std::int64_t(same.size()) * slotsEach;
        const bool yard = kind.Group == "yard", more = ProjectUtils::GetNewBuildingPrice(kind),
                   hasPrice = more || ProjectUtils::GetLastBuildingPrice(kind);
        const std::string slots = slotsEach < 2 ? "no_slots" : "slot";
        auto addKindOfSlots = [&] {
            add("Additional name", yard ? kind.Id.substr(0, kind.Id.find('_')) : slots);  // "hen_house"
            add("Additional type", yard ? "animal" : slots);
        };
        auto addLeft = [&] { number("CountObjectsToDo", BuildingUtils::GetBuildingCountAvailabelForBuild(kind.Id)); };

        if (type == ActionType::upgrade) {
            const StorageType storage = group == ActionGroup::barn ? StorageType::Barn : StorageType::Silo;
            add("Action name", NameOf(storage) + " upgrade");
            add("Object name", NameOf(storage));
            number("BaseObjectInfo", Counted(Inventory::LevelKey(storage)));
            number("BaseSlotInfo", Counted(Inventory::CapacityKey(storage)));
        } else if (type == ActionType::buy) {
            if (hasPrice) addLeft();
            if (hasPrice && group == ActionGroup::building) {
                number("AvailableSlotInfo", allSlots);
                addKindOfSlots();
            }
            if (group == ActionGroup::building) {
                add("Action name", kind.Group);
                number("BaseSlotInfo", kind.StartSlots);
            } else if (group == ActionGroup::plant) {
                add("Action name", "plant");
                add("Additional type", "live");
            }
            add("Object name", kind.Id);
            if (building) number("BaseObjectInfo", building->Id());
        } else if (type == ActionType::remove) {
            if (more) addLeft();
            add("Action name", "plant");
            add("Object name", kind.Id);
            number("BaseObjectInfo", BuildingUtils::GetBuildingCountOnMap(kind.Id));
            add("Additional type", "dead");
        } else {
            if (hasPrice) {
                std::int64_t used = 0;
                for (const Building* one : same) used += std::int64_t(one->Slots.size());
                addLeft();
                number("AvailableSlotInfo", allSlots < 1 ? 0 : allSlots - used);
                addKindOfSlots();
            }
            add("Action name", kind.Group);
            add("Object name", kind.Id);
            if (building) number("BaseObjectInfo", building->Id());
            if (building) number("BaseSlotInfo", std::int64_t(building->Slots.size()));
        }
    });
}

void AnalyticsManager::Events_EventSeasonProgress(const Net::AuthResponse::Season& season, AnalyticEventSeasonStatus status,
                                                  std::int64_t rewardNum) {
    const std::string day = std::to_string(MyFarm().now / kDay - season.StartTime / kDay + 1);
    Tag("Events_EventSeasonProgress", "Event season progress", [&](Details& a) {
        a = {{"Season id", season.Id},
             {"Start day", day},
             {"Reward num", std::to_string(rewardNum)},
             {"Status", ConvertAnalyticsParam(status)}};
    });
    if (AttributionReady())
        Track("season", {.With = {{"season_id", season.Id},
                                  {"status", ConvertAnalyticsParam(status)},
                                  {"start_day", day},
                                  {"reward_num", std::to_string(rewardNum)}}});
}

void AnalyticsManager::Events_VegieCycleStages(const Net::AuthResponse::VegetablesGreenhouse& greenhouse,
                                               AnalyticEventGreenhouseStatus status) {
    if (!greenhouse.Vegetable) return;
    Tag("Events_VegieCycleStages", "Vegie cycle stages", [&](Details& a) {
        a = {{"Grow stage", ConvertAnalyticsParam(status)},
             {"Weight", Whole(greenhouse.Vegetable->Weight)},
             {"Vegie name", greenhouse.Vegetable->Type},
             {"GH name", GreenhouseName(greenhouse)}};
    });
}

void AnalyticsManager::Events_VegieEnergy(ActionType type, ActionGroup group, ActionName name,
                                          const Net::AuthResponse::VegetablesGreenhouse& greenhouse,
                                          const std::string& objectName, const std::string& detail, std::int64_t energy) {
    Tag("Events_VegieEnergy", "Vegie energy", [&](Details& a) {
        const auto& vegetable = greenhouse.Vegetable;
        a = {{"Action type", ConvertAnalyticsParam(type)},
             {"Action group", ConvertAnalyticsParam(group)},
             {"Action name", ConvertAnalyticsParam(name)},
             {"Object name", objectName}};
        if (!detail.empty()) a.emplace_back("Detail 1", detail);
        if (vegetable) a.emplace_back("Vegie name", vegetable->Type);
        a.emplace_back("GH name", GreenhouseName(greenhouse));
        a.emplace_back("EnergyCurrent", std::to_string(energy));
        a.emplace_back("EnergyBalance", std::to_string(std::int64_t(greenhouse.Energy.Current)));
        if (!vegetable) return;
        a.emplace_back("Size actual", Whole(vegetable->Weight));
        const auto* data = MyFarm().config.FindVegetable(vegetable->Type);
        if (!data) return;
        float full = 0;
        for (const auto& stage : data->Stages) full = std::max(full, stage.WeightFrom);
        a.emplace_back("Size complete", Format("{0}", full));
    });
}

void AnalyticsManager::Advertising(ActionGroup group, ActionName name, const Net::Static::BuildData* kind,
                                   const std::string& additionalName, const std::string& objectName) {
    if (BuffUtils::ExistPlayerAdsBuff(MyFarm())) return;
    Attribution_Advertising(group, name, kind, additionalName, objectName);
    Tag("Advertising", "Advertising", [&](Details& a) {
        a = {{"Action group", ConvertAnalyticsParam(group)},
             {"Type", group == ActionGroup::trigger ? "int" : "rw"},
             {"Action name", ConvertAnalyticsParam(name)}};
        const std::string place = AdvertPlace(kind, objectName);
        if (!place.empty()) a.emplace_back("Object name", place);
        if (!additionalName.empty()) a.emplace_back("Additional name", additionalName);
        a.emplace_back("Status", "started");
    });
}

void AnalyticsManager::Attribution_Advertising(ActionGroup group, ActionName name, const Net::Static::BuildData* kind,
                                               const std::string& additionalName, const std::string& objectName) {
    if (!AttributionReady()) return;
    Attribution::Parameters with{{"cbp_type", group == ActionGroup::trigger ? "int" : "rw"},
                                 {"cbp_action_group", ConvertAnalyticsParam(group)},
                                 {"cbp_action_name", ConvertAnalyticsParam(name)}};
    // Most buildings are named only in adverts that speed up their work.
    const bool hastened = group == ActionGroup::speed_up && (name == ActionName::produce || name == ActionName::build);
    constexpr std::string_view kNamed[] = {"pier", "mine", "submarine_pier", "ad_theater"};
    const bool hasName = !kind || kind->Group == "chest" || Contains(kNamed, kind->Id);
    const std::string object = hasName || hastened ? AdvertPlace(kind, objectName) : objectName;
    if (!StringUtils::IsNullOrWhiteSpace(object)) with.emplace_back("cbp_object_name", object);
    if (!StringUtils::IsNullOrWhiteSpace(additionalName)) with.emplace_back("cbp_additional_name", additionalName);
    Track("advertising", {.With = std::move(with)});
}
