#include "game/services/ResourceCases.h"

#include "base/Fault.h"
#include "base/Format.h"
#include "base/Lookup.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/ProjectUtils.h"
#include "game/core/SystemEx.h"
#include "game/map/BuildingUtils.h"
#include "game/services/AnalyticsManager.h"
#include "records/Greenhouse.h"
#include "records/Progress.h"
#include "records/Shop.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Greenhouse.h"
#include "rules/PlayerIds.h"

// The table of all ways to get or spend something that are reported to analytics, with the attributes of each event. Nothing is
// reported without a row. If several rows fit, the first one counts.

namespace {

using G = ActionGroup;
using N = ActionName;
using Text = std::optional<std::string>;
using Amount = const ReportedAmount&;

const Net::Static::ProductData* FindProduct(const std::string& id) { return MyFarm().config.FindProduct(id); }
Text ResourceType(const std::string& product) {
    const auto* data = FindProduct(product);
    return data ? Text(data->ResourceType) : std::nullopt;
}
Text IfNotEmpty(const std::string& text) { return text.empty() ? std::nullopt : Text(text); }
template <class T>
const T& Need(const T* given, const char* what) {
    Assert(given != nullptr, what);
    return *given;
}

// ---- the words of the report
Text NameText(Amount a) { return SystemEx::ConvertAnalyticsParam(a.Name); }
Text GroupText(Amount a) { return SystemEx::ConvertAnalyticsParam(a.Group); }
Text TypeOfAmount(Amount a) { return a.Amount.Type; }
Text Nothing(Amount) { return std::nullopt; }

// ---- what the feature calls its object
Text Name(Amount a) {
    Assert(!a.Details.Name.empty(), "this case needs Name");
    return a.Details.Name;
}
Text NameIfAny(Amount a) { return IfNotEmpty(a.Details.Name); }
Text Number(Amount a) {
    Assert(a.Details.Number.has_value(), "this case needs Number");
    return std::to_string(*a.Details.Number);
}
Text NumberIfAny(Amount a) { return a.Details.Number ? Number(a) : std::nullopt; }
Text NumberOrZero(Amount a) { return std::to_string(a.Details.Number.value_or(0)); }
Text NumberPlusOne(Amount a) { return std::to_string(a.Details.Number ? *a.Details.Number + 1 : 0); }

// ---- the building
const ReportedBuilding& BuildingOf(Amount a) {
    Assert(!a.Details.Building.Kind.empty(), "this case needs Building");
    return a.Details.Building;
}
bool HasBuilding(Amount a) { return !a.Details.Building.Kind.empty(); }
Text Kind(Amount a) { return BuildingOf(a).Kind; }
Text KindGroup(Amount a) { return BuildingOf(a).Group; }
Text BuildingNumber(Amount a) { return std::to_string(BuildingOf(a).Number); }
Text BuildingCount(Amount a) { return std::to_string(BuildingUtils::GetBuildingCountOnMap(BuildingOf(a).Kind)); }
Text AreaSize(Amount a) {
    const std::string& kind = BuildingOf(a).Kind;
    return kind.find("medium") != kind.npos ? "medium" : kind.find("big") != kind.npos ? "big" : "small";
}
Text ChestName(Amount a) { return AnalyticsManager::ChestName(BuildingOf(a).Kind); }
Text ChestPlace(Amount a) {
    const std::string& kind = BuildingOf(a).Kind;
    return kind.starts_with("sink_") || kind == "box_chest" ? "underwater" : "area";
}
Text StorageName(Amount a) { return BuildingOf(a).Kind == "silo" ? "warehouse" : "barn"; }
Text StorageLevel(Amount a) {
    const Custom level = BuildingOf(a).Kind == "silo" ? Custom::SiloLevel : Custom::BarnLevel;
    return std::to_string(ProjectUtils::GetPlayerCustomLong(MyFarm().player, level));
}
// The animal's name is taken from its feed: "feed_chicken" gives "chicken".
Text Animal(Amount a) {
    const auto& config = MyFarm().config;
    const auto* yard = config.FindBuild(BuildingOf(a).Kind);
    const auto* good = yard && !yard->Produce.empty() ? config.FindProduct(yard->Produce.front()) : nullptr;
    return good && !good->Prices.empty() ? good->Prices.front().Type.substr(good->Prices.front().Type.find('_') + 1) : "";
}
Text GiftPlace(Amount a) { return BuildingOf(a).Kind == "gift_box_1" ? "gift map friend area" : "gift map own area"; }

// ---- the slot
const ReportedSlot& SlotOf(Amount a) {
    Assert(a.Details.Slot.has_value(), "this case needs Slot");
    return *a.Details.Slot;
}
bool HasSlot(Amount a) { return a.Details.Slot.has_value(); }
bool HasFieldSlot(Amount a) { return HasSlot(a) && BuildingOf(a).Kind == "field"; }
Text SlotNumber(Amount a) { return std::to_string(SlotOf(a).Id); }
Text SlotProduct(Amount a) { return a.Details.Slot ? IfNotEmpty(a.Details.Slot->Product) : std::nullopt; }
Text SlotProductType(Amount a) { return ResourceType(SlotOf(a).Product); }
Text SlotOrMarketNumber(Amount a) {
    return a.Details.Market ? Text(std::to_string(a.Details.Market->Id)) : HasSlot(a) ? SlotNumber(a) : std::nullopt;
}

// ---- what was bought for the rubies
bool HasBought(Amount a) { return a.Details.Bought && FindProduct(a.Details.Bought->Type); }
bool HasBoughtFertilizer(Amount a) { return a.Details.Bought && a.Details.Bought->Type == "fertilizer_crop"; }
Text Bought(Amount a) {
    Assert(a.Details.Bought.has_value(), "this case needs Bought");
    return a.Details.Bought->Type;
}
Text BoughtType(Amount a) { return ResourceType(*Bought(a)); }

// ---- orders, land, achievements, goods
const Net::AuthResponse::Order& OrderOf(Amount a) { return Need(a.Details.Order.get(), "this case needs Order"); }
Text Customer(Amount a) { return OrderOf(a).Customer; }
Text CustomerOrAdvert(Amount a) { return a.Details.Name.empty() ? Customer(a) : a.Details.Name; }
Text OrderedProduct(Amount a) {
    const auto& products = OrderOf(a).Products;
    return products.empty() || !FindProduct(products[0].Type) ? std::nullopt : Text(products[0].Type);
}
Text OrderedProductType(Amount a) { return OrderedProduct(a) ? ResourceType(*OrderedProduct(a)) : std::nullopt; }
bool HasRegion(Amount a) { return a.Details.Region; }
Text Region(Amount a) { return Need(a.Details.Region, "this case needs Region").Id; }
Text RegionIfAny(Amount a) { return HasRegion(a) ? Region(a) : std::nullopt; }
Text Achievement(Amount a) { return Need(a.Details.Achiev, "this case needs Achiev").Id; }
Text AchievementLevel(Amount a) { return std::to_string(Need(a.Details.Achiev, "this case needs Achiev").Level); }
Text Product(Amount a) { return Need(a.Details.Product, "this case needs Product").Id; }
Text ProductIfAny(Amount a) { return a.Details.Product ? Product(a) : std::nullopt; }
bool MakesDecor(Amount a) { return a.Details.Product && Contains(Global::Instance()->AllDecorBuildIDs(), a.Details.Product->Id); }
Text TreeFertilizerType(Amount) { return ResourceType("fertilizer_tree"); }
Text CropFertilizerType(Amount) { return ResourceType("fertilizer_crop"); }
Text MoonStoneType(Amount) { return ResourceType("ny_axel"); }
bool IsCropFertilizer(Amount a) { return a.Amount.Type == "fertilizer_crop"; }
bool IsAtPier(Amount a) { return BuildingOf(a).Kind == "pier"; }

// ---- the greenhouse
bool HasGreenhouse(Amount a) { return a.Details.Greenhouse != nullptr; }
Text Greenhouse(Amount a) { return AnalyticsManager::GreenhouseName(*a.Details.Greenhouse); }
Text GreenhouseLevel(Amount a) { return std::to_string(a.Details.Greenhouse->Level); }
Text GreenhouseResource(Amount a) {
    const auto& product = a.Product;
    const std::string& type = product.ResourceType;
    if (product.Storage != "greenhouse") return type;
    if (Contains(GreenhouseUtils::kWaterPacks, product.Id)) return "vegie water";
    return type == "greenhouseBooster" ? "vegie boosters" : type == "seeds" ? "vegie seeds" : type;
}

// ---- the store
Text LuckyCoinValue(Amount a) { return a.Details.LuckyCoin ? Format("{0}", a.Details.LuckyCoin->Value) : "0"; }
Text LuckyCoinKind(Amount a) { return a.Details.LuckyCoin ? a.Details.LuckyCoin->CoinDataId : ""; }
const Net::Static::SaleData* SaleOf(Amount a) { return AnalyticsManager::SaleInStore(a.Details.Name); }
bool IsSale(Amount a) { return !Contains(std::array{N::coin_of_luck, N::coin_store, N::diamond_store}, a.Name) && SaleOf(a); }
Text Sale(Amount a) { return SaleOf(a)->Id; }
Text SaleType(Amount a) { return SystemEx::ConvertAnalyticsParam(AnalyticsManager::SaleType(*SaleOf(a))); }

// ---- stalls and the radio
const Net::AuthResponse::Market& MarketOf(Amount a) { return Need(a.Details.Market.get(), "this case needs Market"); }
bool IsFriendsMarket(Amount a) { return a.Details.Market && a.Details.ForFriends; }
Text Sold(Amount a) { return MarketOf(a).Consum ? Text(MarketOf(a).Consum->Type) : std::nullopt; }
Text SoldType(Amount a) { return Sold(a) ? ResourceType(*Sold(a)) : std::nullopt; }
// The news of a sale doesn't contain the buyer's Uid.
Text Buyer(Amount a) { return MarketOf(a).Name.empty() ? "Gustav" : PlayerIds::UidOf(MarketOf(a).ShortUid); }
const Net::Trade::Trade& TradeOf(Amount a) { return Need(a.Details.Trade.get(), "this case needs Trade"); }
Text Seller(Amount a) { return TradeOf(a).Owner == "1" ? "bot" : "user"; }
Text Traded(Amount a) { return TradeOf(a).Consum.Type; }
Text TradedType(Amount a) { return ResourceType(TradeOf(a).Consum.Type); }

constexpr bool kGain = true, kSpend = false;
constexpr AnyOf<G> kOrders = {G::boat, G::pier, G::tunnel};
constexpr const char kObject[] = "Object name", kDetail1[] = "Detail 1", kDetail2[] = "Detail 2", kDetail3[] = "Detail 3",
                     kMore[] = "Additional name", kMoreType[] = "Additional type";

// clang-format off
constexpr ResourceCase kCases[] = {
    // ---- what was got
    {kGain, G::achievement, N::achievement_reward, "GDS", {{kObject, Achievement}, {kDetail3, AchievementLevel}}},
    {kGain, G::ad___theater, N::ad___theater, "GDS", {{kObject, NameText}}},
    {kGain, G::area, N::add_res, "S", {{kObject, Kind}, {kDetail1, AreaSize}}, HasBuilding},
    {kGain, G::area, N::add_res, "S"},
    {kGain, G::area, N::area_clean, "S", {{kObject, Kind}, {kDetail1, AreaSize}}},
    {kGain, G::area_unlock, N::add_res, "S", {{kObject, RegionIfAny}}},
    {kGain, G::bank, N::reward, "T"},
    {kGain, kOrders, N::add_res, "S", {{kObject, Customer}}},
    {kGain, kOrders, N::boat_reward, "G", {{kObject, Customer}, {kMore, OrderedProduct}, {kMoreType, OrderedProductType}}},
    {kGain, kOrders, N::pier_reward, "GD", {{kObject, CustomerOrAdvert}}},
    {kGain, kOrders, N::tunnel_reward, "GDS", {{kObject, Customer}}},
    {kGain, G::tunnel, N::reward, "B"},
    {kGain, G::buildings_build_finish, N::add_res, "S", {{kObject, Kind}, {kDetail2, KindGroup}}, HasBuilding},
    {kGain, G::buildings_produce, N::add_res, "S", {{kObject, Kind}, {kDetail1, SlotProduct}, {kMore, "crop fertilizer"}}, IsCropFertilizer},
    {kGain, G::buildings_produce, N::produce, "S", {{kObject, Kind}, {kDetail1, SlotProduct}}, HasFieldSlot},
    {kGain, G::buildings_produce, N::produce, "S", {{kObject, Kind}, {kDetail1, BuildingNumber}, {kDetail2, SlotNumber}}, HasSlot},
    {kGain, G::chest, N::add_res, "S", {{kObject, ChestName}, {kDetail2, ChestPlace}, {kMore, "key"}, {kMoreType, TypeOfAmount}}},
    {kGain, G::chest, N::chest_open, "GD", {{kObject, ChestName}, {kMoreType, ChestPlace}}},
    {kGain, G::chest, N::chest_open, "S", {{kObject, ChestName}, {kDetail2, ChestPlace}}},
    {kGain, G::daily_bonus, {N::rewards, N::extra_rewards}, "T"},
    {kGain, G::daily_bonus, {N::rewards, N::extra_rewards}, "GDS", {{kObject, NumberOrZero}}},
    {kGain, G::daily_raiting, N::daily_raiting, "GDS", {{kObject, "daily raiting"}}},
    {kGain, G::daily_raiting, N::reward, "T"},
    {kGain, G::decor, N::add_res, "S", {{kObject, Kind}, {kDetail1, ProductIfAny}}},
    {kGain, G::decor, N::produce_cancel, "S", {{kObject, Kind}, {kDetail1, ProductIfAny}}, MakesDecor},
    {kGain, G::diamonds_mining, N::diamonds_mining_reward, "D", {{kObject, Name}}},
    {kGain, G::event_quest, N::reward, "G", {{kObject, Number}}},
    {kGain, G::event_season, N::reward, "TB"},
    {kGain, G::event_season, {N::free, N::special}, "GDS", {{kObject, NumberOrZero}}},
    {kGain, G::gh_grow, N::add_res, "S", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}, {kMoreType, GreenhouseResource}}, HasGreenhouse},
    {kGain, G::gh_grow, N::add_res_rw, "S*", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}}, HasGreenhouse},
    {kGain, G::gh_grow, {N::stages_reward, N::personal_best, N::gh_grow}, "GDS", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}}, HasGreenhouse},
    {kGain, G::gh_grow, N::friends, "GDS", {{kObject, NameIfAny}, {kDetail1, GreenhouseLevel}}, HasGreenhouse},
    {kGain, G::gh_raiting, {}, "GD", {{kObject, NumberIfAny}}},
    {kGain, G::gh_raiting, {}, "S", {{kObject, NumberIfAny}, {kMore, Nothing}, {kMoreType, Nothing}}},
    {kGain, G::gh_upgrade, N::add_res, "DS", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}}, HasGreenhouse},
    {kGain, G::gift, N::pier_gift, "S", {{kObject, "gift pier"}}, IsAtPier},
    {kGain, G::gift_map, N::gift_map, "GDS", {{kObject, GiftPlace}}, HasBuilding},
    {kGain, G::gustav_shop, N::gustav_shop_buy, "S", {{kObject, Name}}},
    {kGain, G::in__app, N::coin_of_luck, "GD", {{kObject, Name}, {kDetail1, LuckyCoinValue}, {kMore, LuckyCoinKind}}},
    {kGain, G::in__app, N::coin_store, "G", {{kObject, Name}}},
    {kGain, G::in__app, N::diamond_store, "D", {{kObject, Name}}},
    {kGain, G::in__app, {N::coin_of_luck, N::coin_store, N::diamond_store}, "S"},
    {kGain, G::in__app, {}, "GDS", {{"Action name", SaleType}, {kObject, Sale}}, IsSale},
    {kGain, G::level_up, N::levelup_reward, "GDS", {{kObject, NameText}}},
    {kGain, G::lighthouse, N::order_reward, "GS", {{kObject, NumberOrZero}}},
    {kGain, G::lucas_catalyst, N::add_res, "S", {{kMore, "moon stone"}, {kMoreType, Nothing}}},
    {kGain, G::mail_reward, N::mail_reward, "GDS", {{kObject, NameText}}},
    {kGain, G::market__on__the__radio, N::add_res, "S", {{kObject, "market-on-the-radio"}, {kMore, "batteries"}, {kMoreType, "batteries"}}},
    {kGain, G::market__on__the__radio, {N::market__on__the__radio_buy, N::market__on__the__radio_friend_buy}, "S"},
    {kGain, G::mining, N::add_res, "S", {{kObject, "mining"}}},
    {kGain, G::mining, N::mining_reward, "GDS"},
    {kGain, G::money_tree, N::money_tree, "G*", {{kObject, "money tree"}}},
    {kGain, {G::my_market, G::my_market_friends}, N::res_return, "S", {{kObject, GroupText}}},
    {kGain, G::my_market, N::my_market_own_sell, "G", {{kObject, Buyer}, {kMore, Sold}, {kMoreType, SoldType}}},
    {kGain, G::my_market, N::my_market_own_sell, "S", {{kObject, "market-on-the-radio"}, {kMore, "batteries"}, {kMoreType, SoldType}}},
    {kGain, G::my_market_friends, N::my_market_own_get, "S", {{kObject, GroupText}, {kMore, Sold}, {kMoreType, SoldType}}},
    {kGain, G::my_market_friends, N::my_market_own_sell, "G", {{kObject, GroupText}, {kMore, Sold}, {kMoreType, SoldType}}},
    {kGain, G::my_market_friends, N::my_market_own_sell, "S", {{kObject, GroupText}, {kMore, "batteries"}, {kMoreType, SoldType}}},
    {kGain, G::pig_bank, N::pig_bank, "D*"},
    {kGain, G::plants_delete, {N::add_res, N::plants_delete}, "S", {{kObject, Kind}}},
    {kGain, G::plants_produce, N::add_res, "S", {{kObject, Kind}, {kMore, "tree fertilizer"}, {kMoreType, TreeFertilizerType}}},
    {kGain, G::plants_produce, N::produce, "S", {{kObject, Kind}}},
    {kGain, G::social, N::login, "D", {{kObject, "login fb"}}},
    {kGain, G::storage_upgrade, N::add_res, "S", {{kObject, StorageName}, {kDetail1, StorageLevel}}},
    {kGain, G::submarine, N::add_res, "S", {{kObject, Name}}},
    {kGain, G::submarine, N::submarine_reward, "G", {{kObject, "submarine"}}},

    // ---- what was spent
    {kSpend, G::area, N::add_res, "D", {{kObject, Kind}, {kDetail3, AreaSize}, {kMore, Bought}, {kMoreType, BoughtType}}, HasBought},
    {kSpend, G::area, N::area_clean, "S", {{kObject, Kind}, {kDetail1, AreaSize}}},
    {kSpend, G::area_unlock, N::add_res, "D", {{kObject, Region}}, HasRegion},
    {kSpend, G::area_unlock, N::area_expansion, "GS", {{kObject, Region}}},
    {kSpend, {G::barn, G::warehouse}, N::add_slot, "B"},
    {kSpend, kOrders, N::add_res, "D", {{kObject, Customer}, {kMore, Bought}, {kMoreType, BoughtType}}, HasBought},
    {kSpend, kOrders, N::add_res, "T"},
    {kSpend, kOrders, N::delivery, "T"},
    {kSpend, kOrders, N::speed_up, "D", {{kObject, "tunnel order"}}},
    {kSpend, G::buildings_build, N::animals, "G", {{kObject, Kind}, {kDetail1, BuildingNumber}, {kDetail2, SlotNumber}, {kMore, Animal}}},
    {kSpend, G::buildings_build, N::build, "G", {{kObject, Kind}, {kDetail1, BuildingNumber}, {kMoreType, KindGroup}}},
    {kSpend, G::buildings_build, N::build_add_slot, "D", {{kObject, "market for friend"}, {kDetail1, BuildingNumber}, {kDetail2, SlotOrMarketNumber}, {kMoreType, "market for friend"}}, IsFriendsMarket},
    {kSpend, G::buildings_build, N::build_add_slot, "D", {{kObject, Kind}, {kDetail1, BuildingNumber}, {kDetail2, SlotOrMarketNumber}, {kMoreType, KindGroup}}},
    {kSpend, G::buildings_build, N::speed_up, "D", {{kObject, Kind}, {kDetail1, BuildingNumber}, {kMoreType, KindGroup}}},
    {kSpend, G::buildings_build_finish, N::add_res, "D", {{kObject, Kind}, {kDetail1, BuildingCount}, {kMoreType, KindGroup}}, HasBuilding},
    {kSpend, G::buildings_build_finish, N::buildings_build_finish, "S", {{kObject, Kind}, {kDetail2, KindGroup}}, HasBuilding},
    {kSpend, G::buildings_produce, N::add_res, "D", {{kObject, Kind}, {kDetail3, SlotProduct}, {kMore, "crop fertilizer"}, {kMoreType, CropFertilizerType}}, HasBoughtFertilizer},
    {kSpend, G::buildings_produce, N::add_res, "D", {{kObject, Kind}, {kDetail1, BuildingNumber}, {kDetail2, SlotNumber}, {kDetail3, KindGroup}, {kMore, Bought}, {kMoreType, BoughtType}}},
    {kSpend, G::buildings_produce, N::produce_double_harvest, "S", {{kObject, Kind}, {kDetail1, SlotProduct}, {kMore, "crop fertilizer"}, {kMoreType, CropFertilizerType}}},
    {kSpend, G::buildings_produce, N::speed_up, "D", {{kObject, Kind}, {kDetail1, BuildingNumber}, {kDetail2, SlotNumber}, {kDetail3, KindGroup}, {kMore, SlotProduct}, {kMoreType, SlotProductType}}},
    {kSpend, G::buildings_repair, N::add_res, "D", {{kObject, Kind}, {kDetail3, KindGroup}, {kMore, Bought}, {kMoreType, BoughtType}}, HasBought},
    {kSpend, G::buildings_repair, N::buildings_repair, "S", {{kObject, Kind}, {kDetail2, KindGroup}}},
    {kSpend, G::chest, {N::add_res, N::speed_up}, "D", {{kObject, ChestName}, {kMoreType, ChestPlace}}},
    {kSpend, G::chest, N::chest_key, "S", {{kObject, ChestName}, {kDetail2, ChestPlace}, {kMore, "key"}}},
    {kSpend, G::decor, N::decor, "D", {{kObject, Kind}}},
    {kSpend, G::decor, N::produce, "S", {{kObject, Kind}, {kDetail1, SlotProduct}}},
    {kSpend, G::event_season, {N::event_season, N::skip_task}, "T"},
    {kSpend, G::fields, N::speed_up, "B"},
    {kSpend, G::flags, N::flags_buy, "GD", {{kObject, Kind}}},
    {kSpend, G::friend_chat, {N::add_res, N::speed_up}, "D", {{kObject, "friend chat"}}},
    {kSpend, G::friend_chat, N::add_res, "T"},
    {kSpend, G::gh_build, N::gh_build, "G", {{kObject, Kind}}},
    {kSpend, G::gh_build, N::gh_build, "D", {{kObject, Kind}, {kDetail2, NameIfAny}}},
    {kSpend, G::gh_grow, N::add_res, "GS", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}}, HasGreenhouse},
    {kSpend, G::gh_grow, N::add_res, "D", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}, {kDetail2, NameIfAny}}, HasGreenhouse},
    {kSpend, G::gh_grow, N::gh_grow, "GD", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}}, HasGreenhouse},
    {kSpend, G::gh_grow, N::gh_grow, "S", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}, {kMoreType, GreenhouseResource}}, HasGreenhouse},
    {kSpend, G::gh_grow, N::irma, "GS"},
    {kSpend, G::gh_grow, N::irma, "D", {{kObject, NumberIfAny}}},
    {kSpend, G::gh_upgrade, N::add_res, "D", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}, {kDetail2, NameIfAny}}, HasGreenhouse},
    {kSpend, G::gh_upgrade, N::gh_upgrade, "S", {{kObject, Greenhouse}, {kDetail1, GreenhouseLevel}}, HasGreenhouse},
    {kSpend, G::gift, N::decor, "D", {{kObject, Kind}}},
    {kSpend, G::gustav_shop, N::gustav_shop_buy, "GD", {{kObject, Name}, {kMore, Bought}, {kMoreType, BoughtType}}},
    {kSpend, G::gustav_shop, N::gustav_shop_update, "D", {{kObject, "gustav shop"}}},
    {kSpend, G::gustav_shop, N::gustav_shop_update, "T"},
    {kSpend, G::lighthouse, N::add_res, "GDS", {{kObject, NumberPlusOne}}},
    {kSpend, G::lighthouse, N::add_res, "T"},
    {kSpend, G::lighthouse, N::speed_up, "D", {{kObject, "lighthouse"}}},
    {kSpend, G::lucas_catalyst, N::add_res, "D", {{kMore, "moon stone"}, {kMoreType, MoonStoneType}}},
    {kSpend, G::lucas_catalyst, N::lucas_catalyst_boost, "S", {{kObject, Product}, {kMore, "moon stone"}}},
    {kSpend, G::market__on__the__radio, N::add_res, "D", {{kObject, "market-on-the-radio"}, {kMore, "batteries"}}},
    {kSpend, G::market__on__the__radio, N::market__on__the__radio_add_res, "S", {{kObject, "market-on-the-radio"}, {kMore, "batteries"}, {kMoreType, "batteries"}}},
    {kSpend, G::market__on__the__radio, N::market__on__the__radio_buy, "G", {{kObject, Seller}, {kMore, Traded}, {kMoreType, TradedType}}},
    {kSpend, G::mining, N::add_res, "D", {{kMore, Bought}, {kMoreType, BoughtType}}, HasBought},
    {kSpend, G::mining, N::mining, "S"},
    {kSpend, G::my_market, N::res_return, "D", {{kObject, "my market"}}},
    {kSpend, G::my_market_friends, N::res_return, "D", {{kObject, "my market friends"}}},
    {kSpend, {G::my_market, G::my_market_friends}, N::my_market_own_sell, "S", {{kObject, Name}}},
    {kSpend, G::plants, N::plants_buy, "G", {{kObject, Kind}}},
    {kSpend, G::plants_delete, N::add_res, "D", {{kObject, Kind}, {kMore, Bought}, {kMoreType, BoughtType}}, HasBought},
    {kSpend, G::plants_produce, N::add_res, "D", {{kObject, Kind}, {kMore, "tree fertilizer"}, {kMoreType, TreeFertilizerType}}},
    {kSpend, G::plants_produce, N::produce_double_harvest, "S", {{kObject, Kind}, {kMore, "tree fertilizer"}, {kMoreType, TreeFertilizerType}}},
    {kSpend, G::plants_produce, N::speed_up, "D", {{kObject, Kind}}},
    {kSpend, G::produce, N::speed_up, "TB"},
    {kSpend, G::sprinkle, N::sprinkle, "D", {{kObject, Kind}}},
    {kSpend, G::storage_upgrade, N::add_res, "D", {{kObject, StorageName}, {kDetail3, StorageLevel}, {kMore, Bought}, {kMoreType, BoughtType}}, HasBought},
    {kSpend, G::storage_upgrade, N::storage_upgrade, "S", {{kObject, StorageName}, {kDetail1, StorageLevel}}},
    {kSpend, G::submarine, N::add_res, "D", {{kObject, Name}, {kMore, Bought}, {kMoreType, BoughtType}}, HasBought},
    {kSpend, G::submarine, N::add_res, "T"},
    {kSpend, G::submarine, N::speed_up, "D", {{kObject, "submarine"}}},
    {kSpend, G::submarine, N::submarine_fill_res, "S", {{kObject, Name}}},
    {kSpend, G::toy_boat, N::delivery, "T"},
    {kSpend, G::toy_boat, N::toy_boat_buy, "G", {{kObject, Name}, {kMore, Bought}, {kMoreType, BoughtType}}},
    {kSpend, G::toy_boat, N::toy_boat_hire, "D", {{kObject, Name}}},
};
// clang-format on

}  // namespace

std::span<const ResourceCase> ResourceCases() { return kCases; }
