#include "game/services/ActionReports.h"

#include "base/Lookup.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/map/BuildingUtils.h"
#include "game/services/AnalyticsManager.h"
#include "records/Greenhouse.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Sea.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "records/requests/Sea.h"
#include "records/requests/Shop.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Achievements.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/Daily.h"
#include "rules/Greenhouse.h"
#include "rules/Messages.h"
#include "rules/Orders.h"
#include "rules/Repairs.h"
#include "rules/Seasons.h"
#include "rules/Trades.h"

// The table of the player's actions that are reported to analytics. The first row that fits a request counts. ResourceCases.cpp
// says which attributes the events have.

namespace {

using namespace Requests;
using G = ActionGroup;
using N = ActionName;
using Makers = AnalyticsManager;

const Net::Static::BuildData* KindOf(const About& about) { return MyFarm().config.FindBuild(about.Building.Kind); }

// ---- production

void NewSlot(const Outcome&, About& about) { about.Slot = *MyFarm().player.Slots.back(); }
void NewPlace(const Outcome& outcome, About& about) {
    NewSlot(outcome, about);
    const Building* workshop = BuildingUtils::GetBuildingById(about.Building.Number);
    if (const auto* kind = KindOf(about)) Makers::Events_Buildings(ActionType::add_slot, G::building, *kind, workshop);
}
// A construction site is reported as the building that is built there.
constexpr auto Whole = [](const auto&, About& about) {
    const Farm farm = MyFarm();
    const auto site = Buildings::Find(farm.player, about.Building.Number);
    if (const auto* kind = farm.config.FindBuild(Repairs::ReplacerOf(farm, *site))) about.Building = {*kind, site->Id};
};
// The moon stones were already spent by SlotsRandAxel. They are reported only when the player has chosen a product.
void Chosen(const Outcome&, About& about) {
    ReportSpent(G::lucas_catalyst, N::lucas_catalyst_boost, SlotsRandAxel{}.Price(MyFarm()), about);
}

// ---- land and buildings

void Felled(const Outcome&, About& about) {
    const auto* kind = KindOf(about);
    if (kind && Contains(Global::Instance()->AllPlantsBuildIDs(), kind->Id))
        Makers::Events_Buildings(ActionType::remove, G::plant, *kind);
}
void LeftChests(const Outcome& outcome, About& about) {
    const std::string& group = about.Building.Group;
    const ChestSource source = group == "stone"        ? ChestSource::stone
                               : group == "decor_tree" ? ChestSource::tree
                                                       : ChestSource::area;
    for (const auto& left : outcome.Built)
        if (const auto* kind = MyFarm().config.FindBuild(left->Type); kind && ChestUtils::HasLock(*kind))
            Makers::Events_Chests(ChestActionType::get, N::chest_get, left->Type, ChestType::area, source);
}
void MyPresent(const PlayerGetMyGift&, About& about) { about.Building.Kind = "my_gift_box"; }
void FriendsPresent(const FriendsGetGift&, About& about) { about.Building.Kind = "gift_box_1"; }
void Land(const RegionUnlock& request, About& about) { about.Region = MyFarm().config.FindRegion(request.Rid); }
void Extended(const Outcome&, About& about) {
    const auto* kind = KindOf(about);
    if (kind) Makers::Events_Buildings(ActionType::upgrade, kind->Id == "barn" ? G::barn : G::warehouse, *kind);
}
Then Built(const BuildBuy& request, About& about) {
    if (about.Building.Group == "greenhouse") about.Name = "gh build";
    return [price = request.Price(MyFarm()), whole = request.Seconds < 1](const Outcome& outcome, About& about) {
        const auto among = [&](const std::vector<std::string>& kinds) { return Contains(kinds, about.Building.Kind); };
        about.Building.Number = outcome.Built.front()->Id;
        if (price.front().Type == about.Building.Kind) return;  // it came out of the storage
        Makers::Events_Buildings(ActionType::buy, among(Global::Instance()->AllPlantsBuildIDs()) ? G::plant : G::building,
                                 *KindOf(about), BuildingUtils::GetBuildingById(about.Building.Number));
        if (whole && among(Global::Instance()->AllDecorBuildIDs())) ReportSpent(G::decor, N::decor, price, about);
    };
}

// ---- orders and trips

template <OrderStatus Status>
constexpr auto Ended = [](const auto&, About& about) -> Then {
    return [advert = OrderUtils::IsAdvert(MyFarm().player, *about.Order)](const Outcome&, About& about) {
        Makers::Events_TradeOrders(Status, *about.Order, advert);
    };
};
Then Advertised(const OrdersCompleteAdv& request, About& about) {
    about.Name = "advertising";
    return Ended<OrderStatus::complete>(request, about);
}
void Tell(OrderStatus status, const Net::AuthResponse::Order& order) {
    Makers::Events_TradeOrders(status, order, OrderUtils::IsAdvert(MyFarm().player, order));
}
void Ordered(const Outcome& outcome, About&) {
    for (const auto& order : outcome.Ordered) Tell(OrderStatus::generate, *order);
}
void Succeeded(const Outcome& outcome, About& about) {
    if (OrderUtils::IsOpen(*about.Order)) Tell(OrderStatus::time_is_over, *about.Order);
    Ordered(outcome, about);
}
void Hired(const BoatRentalHireDelivery& request, About& about) { about.Name = std::to_string(request.OfferId); }
Then Fetched(const BoatRentalRewardDelivery& request, About& about) {
    about.Name = request.CountId;
    return [](const Outcome& outcome, About& about) { about.Bought = outcome.Gained.front(); };
}
constexpr auto NumberedBox = [](const auto& request, About& about) {
    about.Name = std::to_string(request.Order);
    about.Number = request.Order;
};
void CalledBack(const Outcome&, About&) { Makers::Events_TradeOrders(OrderStatus::submarine_back, *MyFarm().player.Expedition); }
// Saves how many boxes the submarine has left with, as all events until its return report that number.
Then Dived(const ExpeditionStart&, About&) {
    const auto boxes = std::ranges::count_if(MyFarm().player.Expedition->Boxes, &Net::AuthResponse::Box::Filled);
    return [boxes] {
        DataStoreManager::Remember([boxes](auto& data) { data.SubmarineBoxCount = std::int32_t(boxes); });
        Makers::Events_TradeOrders(OrderStatus::start, *MyFarm().player.Expedition);
    };
}
Then Landed(const ExpeditionComplete&, About&) {
    return [voyage = *MyFarm().player.Expedition](const Outcome& outcome, About&) {
        Makers::Events_TradeOrders(OrderStatus::finish, voyage);
        for (const auto& chest : outcome.Built)
            if (chest->Type.starts_with("sink_"))
                Makers::Events_Chests(ChestActionType::get, N::chest_get, chest->Type, ChestType::underwater,
                                      ChestSource::submarine);
    };
}
Then Departed(const LighthouseStart&, About&) {
    return [truck = *MyFarm().player.Lighthouse] { Makers::Events_TradeOrders(OrderStatus::completed_send, truck); };
}
Then Unloaded(const LighthouseComplete&, About& about) {
    about.Number = MyFarm().player.Lighthouse->Filled;
    return [truck = *MyFarm().player.Lighthouse](const Outcome&, About&) {
        Makers::Events_TradeOrders(OrderStatus::completed_collected, truck);
        Makers::Events_TradeOrders(OrderStatus::generated, *MyFarm().player.Lighthouse);
    };
}

// ---- chests and the mine

Then Opened(const BuildsRemoveChest& request, About&) {
    return [held = Buildings::Find(MyFarm().player, request.Bid)->RemoveRewards](const Outcome& outcome, About& about) {
        const std::string& kind = about.Building.Kind;
        const bool sunken = kind.starts_with("sink_");
        ReportGained(G::chest, N::chest_open, ConsumEx::AddConsums(outcome.Gained, held), about);
        Makers::Events_Chests(ChestActionType::open, N::chest_open, kind, sunken ? ChestType::underwater : ChestType::area,
                              sunken ? ChestSource::submarine : ChestSource::area);
    };
}
void Dug(const Outcome& outcome, About& about) {
    ReportGained(G::mining, N::mining_reward, ConsumEx::MergeDuplicates(outcome.Gained), about);
}
void Cave(const PaymentsGetCaveReward&, About& about) { about.Name = "cave"; }

// ---- markets

constexpr auto Stall = [](const auto& request, About& about) {
    about.ForFriends = request.FriendsMarket;
    about.Name = request.FriendsMarket ? "my market friends" : "market-on-the-radio";
    about.Market =
        std::make_shared<Net::AuthResponse::Market>(*TradeUtils::FindSlot(MyFarm().player, request.Sid, request.FriendsMarket));
};
Then NewStallSlot(const TradesBuySlot& request, About& about) {
    about.ForFriends = request.FriendsMarket;
    if (const Building* stall = BuildingUtils::GetBuildingByType("market")) about.Building = *stall;
    return [](const Outcome&, About& about) { about.Market = TradeUtils::GetRow(MyFarm().player, about.ForFriends).back(); };
}
void AtFriends(const TradesBuy& request, About& about) {
    about.ForFriends = true;
    about.Market = std::make_shared<Net::AuthResponse::Market>(Net::AuthResponse::Market{.Consum = request.Goods});
}
void ByRadio(const TradesBuy& request, About& about) {
    about.Trade = std::make_shared<Net::Trade::Trade>(Net::Trade::Trade{.Consum = request.Goods, .Owner = request.Uid});
}
void Offer(const BotStoreBuyNyConsum& request, About& about) {
    about.Name = std::to_string(request.Slot);
    about.Bought = FindById(MyFarm().player.NyMarket, request.Slot)->Consum;
}

// ---- letters

Then Letter(const MessagesGetGiftFromMail& request, About&) {
    for (const auto& letter : MyFarm().player.GiftMails)
        if (letter->Id == request.GiftMailId)
            return [letter](const Outcome& outcome, About& about) {
                using enum MessageUtils::EGiftMailState;
                const auto state = MessageUtils::GetState(*letter);
                if (state == DEFAULT && MessageUtils::IsFromMakers(*letter))
                    ReportGained(G::mail_reward, N::mail_reward, outcome.Gained, about);
                if (state == VEG_LOCAL_REWARD) ReportGained(G::gh_raiting, N::local, outcome.Gained, about);
                if (state == VEG_SEASON_REWARD) about.Number = letter->RatingPlace;
                if (state == VEG_SEASON_REWARD) ReportGained(G::gh_raiting, N::global, outcome.Gained, about);
            };
    return {};
}

// ---- the greenhouse

using GreenhouseUtils::Greenhouse;

Greenhouse Live(const About& about) {  // with its growth up to this moment
    Greenhouse greenhouse = *about.Greenhouse;
    GreenhouseUtils::Grow(WeatherUtils::Climate(MyFarm()), greenhouse, MyFarm().now);
    return greenhouse;
}
void Planted(const Outcome&, About& about) { Makers::Events_VegieCycleStages(Live(about), AnalyticEventGreenhouseStatus::start); }
Then Watered(const GreenhouseRefillEnergy& request, About& about) {
    about.Name = "energy";
    return [request](const Outcome&, About& about) {
        const std::string& water = request.ItemType;
        if (request.IsAds) ReportGained(G::gh_grow, N::add_res_rw, {{water, 1}}, about);
        if (water != GreenhouseUtils::kWaterPacks[0])  // the greenhouse collects these and reports them together
            Makers::Events_VegieEnergy(ActionType::get, G::by_water_pack, N::by_water_pack, Live(about), water, "",
                                       GreenhouseUtils::EnergyIn(MyFarm(), water));
    };
}
Then Boosted(const GreenhouseUseBooster& request, About& about) {
    about.Name = "booster";
    return
        [booster = about.Greenhouse->Boosters[std::size_t(request.Slot)], advert = request.IsAds](const Outcome&, About& about) {
            Makers::Events_VegieEnergy(ActionType::spent, G::booster, N::booster, Live(about), booster.Type, "",
                                       booster.EnergyNeeded);
            if (!advert) return;
            ReportSpent(G::gh_grow, N::gh_grow, {{booster.Type, 1}}, about);
            ReportGained(G::gh_grow, N::add_res_rw, {{booster.Type, 1}}, about);
        };
}
Then Answered(const GreenhouseResolveEvent& request, About& about) {
    about.Name = "event";
    const auto* event = MyFarm().config.FindEvent(about.Greenhouse->NextEventType);
    if (!event || event->Type == GreenhouseUtils::kInteractive) return {};  // insects were chased away
    const auto* answer = GreenhouseUtils::AnswerOf(*event, request.OptionIndex);
    if (!answer) return {};
    return [event, answer](const Outcome&, About& about) {
        Makers::Events_VegieEnergy(ActionType::spent, G::gh_event, N::gh_event, Live(about), event->Id, answer->Name,
                                   answer->EnergyPrice);
    };
}
void Improved(const GreenhouseUpgrade&, About& about) { about.Name = "gh upgrade"; }
void Helped(const GreenhouseHireWorker& request, About& about) { about.Number = request.OfferId; }
Then Harvested(const GreenhouseCollectVegetable&, About& about) {
    return [grown = Live(about), bests = MyFarm().player.Vegetables->PersonalBest](const Outcome& outcome, About& about) {
        const auto best = bests.find(grown.Vegetable->Type);
        if (best != bests.end() && best->second.Weight < std::int64_t(grown.Vegetable->Weight))
            ReportGained(G::gh_grow, N::personal_best, outcome.Gained, about);
        Makers::Events_VegieCycleStages(grown, AnalyticEventGreenhouseStatus::finish);
    };
}
// Reports each place in a rating separately, as it is done for rewards that come by letter.
Then Placed(const GreenhouseGetRatingReward& request, About&) {
    std::vector<Net::AuthResponse::ReciveVegetablesRatingPlace> places;
    std::ranges::copy_if(MyFarm().player.Vegetables->RatingRewards, std::back_inserter(places),
                         [&](const auto& place) { return Contains(request.RewardIdList, place.Id); });
    return [places](const Outcome&, About& about) {
        for (const auto& place : places) {
            about.Number = place.Place;
            ReportGained(G::gh_raiting, place.LocalRatingId.empty() ? N::global : N::local, place.List, about);
        }
    };
}
void HelpedFriend(const GreenhouseHelpToFriend& request, About& about) {
    const auto& owner = FarmOnScreen().player;
    about.Greenhouse = GreenhouseUtils::Find(owner, request.Bid);
    if (about.Greenhouse) about.Name = Makers::GreenhouseName(*about.Greenhouse, owner);
}

// ---- progress and seasons

void Task(const ChainTasksGetReward& request, About& about) {
    about.Number = MyFarm().config.FindChainTask(request.ChainTaskId)->Order;
}
Then Achieved(const AchievsComplete& request, About&) {
    return [id = request.Aid](const Outcome&, About& about) { about.Achiev = AchievementUtils::Find(MyFarm(), id); };
}
void ReportSeason(AnalyticEventSeasonStatus status, std::int64_t stage) {
    if (const auto& season = MyFarm().player.Season) Makers::Events_EventSeasonProgress(*season, status, stage);
}
void Joined(const Outcome&, About&) {
    ReportSeason(AnalyticEventSeasonStatus::unlock, 0);
    ReportSeason(AnalyticEventSeasonStatus::collect, 0);
}
Then Stage(const SeasonGetReward& request, About& about) {
    about.Number = request.Stage;
    return [stage = request.Stage, ofPass = request.Xreward] {
        ReportSeason(ofPass ? AnalyticEventSeasonStatus::collect_premium : AnalyticEventSeasonStatus::collect, stage);
    };
}
Then Owed(const SeasonGetRewards&, About&) {
    return [owed = SeasonUtils::CalcRewards(MyFarm())](const Outcome&, About& about) {
        for (const auto& one : owed) {
            about.Number = one.StageLevel;
            for (const N name : {one.IsXReward ? N::special : N::free, N::reward})
                ReportGained(G::event_season, name, {one.Reward}, about);
        }
    };
}

// The gained goods begin with the day's gifts. What follows is the extra gift of a milestone.
Then Present(const DailyBonusGetReward& request, About& about) {
    about.Number = request.Day;
    return [ofDay = DailyBonusUtils::GetDailyBonusReward(MyFarm())->List.size()](const Outcome& outcome, About& about) {
        const auto milestone = outcome.Gained.begin() + std::ptrdiff_t(std::min(ofDay, outcome.Gained.size()));
        ReportGained(G::daily_bonus, N::rewards, {outcome.Gained.begin(), milestone}, about);
        ReportGained(G::daily_bonus, N::extra_rewards, {milestone, outcome.Gained.end()}, about);
    };
}
void Theater(const PlayerAdvTheaterReward&, About& about) { about.Name = "ad_theater"; }

// ---- which request it is

bool IsWithTicket(const auto& request) { return request.UseTicket; }
bool IsForFriends(const auto& request) { return request.FriendsMarket; }
bool IsOfPass(const SeasonGetReward& request) { return request.Xreward; }
bool IsWhole(const BuildBuy& request) { return request.Seconds < 1; }

}  // namespace

std::span<const ActionReport> ActionReports() {
    // clang-format off
    static const ActionReport kRows[] = {
        // production
        On<SlotsProduce>{.At = "field", .Bought = G::buildings_produce},
        On<SlotsProduce>{.At = "yard", .Bought = G::buildings_produce},
        On<SlotsProduce>{.Spent = {G::decor, N::produce}, .Bought = {G::buildings_produce, G::decor}},
        On<SlotsCollect>{.At = "fruit_tree", .Gained = {G::plants_produce, N::produce}},
        On<SlotsCollect>{.Gained = {G::buildings_produce, N::produce}},
        On<SlotsCancel>{.Gained = {G::decor, N::produce_cancel}},
        On<SlotsFertilize>{.At = "fruit_tree", .Spent = {G::plants_produce, N::produce_double_harvest}, .Bought = G::plants_produce},
        On<SlotsFertilize>{.Spent = {G::buildings_produce, N::produce_double_harvest}, .Bought = G::buildings_produce},
        On<SlotsAccelerate>{.At = "fruit_tree", .Spent = {{G::produce, G::plants_produce}, N::speed_up}},
        On<SlotsAccelerate>{.At = "chest", .Spent = {{G::produce, G::chest}, N::speed_up}},
        On<SlotsAccelerate>{.At = "site", .Spent = {{G::produce, G::buildings_build}, N::speed_up}, .With = Whole},
        On<SlotsAccelerate>{.Spent = {{G::produce, G::buildings_produce}, N::speed_up}},
        On<SlotsBuy>{.At = "yard", .Spent = {G::buildings_build, N::animals}, .With = NewSlot},
        On<SlotsBuy>{.Spent = {G::buildings_build, N::build_add_slot}, .With = NewPlace},
        On<SlotsRandAxel>{.Bought = G::lucas_catalyst},
        On<SlotsSelectAxel>{.With = Chosen},
        On<PlayerGetGoldenTreeReward>{.Gained = {G::money_tree, N::money_tree}},

        // land and buildings
        On<BuildsRemoveFruitTree>{.Spent = {G::area, N::area_clean}, .Gained = {G::plants_delete, N::plants_delete}, .Bought = G::plants_delete, .With = Felled},
        On<BuildsRemoveEnvironmentObject>{.At = "grass"},
        On<BuildsRemoveEnvironmentObject>{.At = "decor_fence", .Spent = {G::area, N::area_clean}, .Bought = G::area, .With = LeftChests},
        On<BuildsRemoveEnvironmentObject>{.Spent = {G::area, N::area_clean}, .Gained = {G::area, N::area_clean}, .Bought = G::area, .With = LeftChests},
        On<PlayerGetMyGift>{.Gained = {G::gift_map, N::gift_map}, .With = MyPresent},
        On<FriendsGetGift>{.Gained = {G::gift_map, N::gift_map}, .With = FriendsPresent},
        On<RegionUnlock>{.Spent = {G::area_unlock, N::area_expansion}, .Bought = G::area_unlock, .With = Land},
        On<ConsumsUpgradeStorage>{.Spent = {G::storage_upgrade, N::storage_upgrade}, .Bought = G::storage_upgrade, .With = Extended},
        On<BuildsRepairBuilding>{.Spent = {G::buildings_repair, N::buildings_repair}, .Bought = G::buildings_repair, .With = Ordered},
        On<BuildsReplaceBuildingSite>{.Spent = {G::buildings_build_finish, N::buildings_build_finish}, .With = Whole},

        // orders; the rows without .At are for the paddlers
        On<OrdersComplete>{.At = "pier", .Bought = G::pier, .With = Ended<OrderStatus::complete>},
        On<OrdersComplete>{.At = "tunnel_road", .Gained = {G::tunnel, {N::tunnel_reward, N::reward}}, .Bought = G::tunnel, .With = Ended<OrderStatus::complete>},
        On<OrdersComplete>{.Gained = {G::boat, N::boat_reward}, .Bought = G::boat, .With = Ended<OrderStatus::complete>},
        On<OrdersCompleteAdv>{.Gained = {G::pier, N::pier_reward}, .With = Advertised},
        On<OrdersSkip>{.With = Ended<OrderStatus::reject>},
        On<OrdersRecreate>{.Gained = {{G::pier, G::gift}, {N::pier_reward, N::pier_gift}}, .With = Succeeded},
        On<OrdersAxelerate>{.At = "pier", .Spent = {G::pier, N::speed_up}},
        On<OrdersAxelerate>{.At = "tunnel_road", .Spent = {G::tunnel, N::speed_up}},
        On<OrdersAxelerate>{.Spent = {G::boat, N::speed_up}},
        On<BoatRentalHireDelivery>{.Spent = {G::toy_boat, {N::delivery, N::toy_boat_hire}}, .With = Hired},
        On<BoatRentalRewardDelivery>{.Spent = {G::toy_boat, N::toy_boat_buy}, .With = Fetched},

        // the sea
        On<ExpeditionFill>{.When = IsWithTicket, .Spent = {G::submarine, N::add_res}, .With = NumberedBox},
        On<ExpeditionFill>{.Spent = {G::submarine, N::submarine_fill_res}, .Bought = G::submarine, .With = NumberedBox},
        On<ExpeditionStart>{.With = Dived},
        On<ExpeditionComeback>{.With = CalledBack},
        On<ExpeditionAxelerate>{.Spent = {G::submarine, N::speed_up}},
        On<ExpeditionComplete>{.Gained = {G::submarine, N::submarine_reward}, .With = Landed},
        On<LighthouseFill>{.When = IsWithTicket, .Spent = {G::lighthouse, N::add_res}, .With = NumberedBox},
        On<LighthouseFill>{.Bought = G::lighthouse, .With = NumberedBox},
        On<LighthouseStart>{.With = Departed},
        On<LighthouseAxelerate>{.Spent = {G::lighthouse, N::speed_up}},
        On<LighthouseComplete>{.Gained = {G::lighthouse, N::order_reward}, .With = Unloaded},

        // chests and the mine
        On<SlotsOpenChest>{.Spent = {G::chest, N::chest_key}, .Bought = G::chest},
        On<BuildsRemoveChest>{.With = Opened},
        On<MineAdd>{.Spent = {G::mining, N::mining}, .Bought = G::mining},
        On<MineComplete>{.With = Dug},
        On<PaymentsGetCaveReward>{.Gained = {G::diamonds_mining, N::diamonds_mining_reward}, .With = Cave},

        // markets
        On<TradesSell>{.When = IsForFriends, .Spent = {G::my_market_friends, N::my_market_own_sell}, .With = Stall},
        On<TradesSell>{.Spent = {G::my_market, N::my_market_own_sell}, .With = Stall},
        On<TradesCancelSell>{.When = IsForFriends, .Spent = {G::my_market_friends, N::res_return}, .Gained = {G::my_market_friends, N::res_return}},
        On<TradesCancelSell>{.Spent = {G::my_market, N::res_return}, .Gained = {G::my_market, N::res_return}},
        On<TradesGetReward>{.When = IsForFriends, .Gained = {G::my_market_friends, N::my_market_own_sell}, .With = Stall},
        On<TradesGetReward>{.Gained = {G::my_market, N::my_market_own_sell}, .With = Stall},
        On<TradesBuySlot>{.Spent = {G::buildings_build, N::build_add_slot}, .With = NewStallSlot},
        On<TradesBuy>{.When = IsForFriends, .Gained = {G::my_market_friends, N::my_market_own_get}, .With = AtFriends},
        On<TradesBuy>{.Spent = {G::market__on__the__radio, N::market__on__the__radio_buy}, .Gained = {G::market__on__the__radio, N::market__on__the__radio_buy}, .With = ByRadio},
        On<TradesRefreshTrades>{.Spent = {G::market__on__the__radio, N::market__on__the__radio_add_res}, .Bought = G::market__on__the__radio},
        On<BotStoreBuyNyConsum>{.Spent = {G::gustav_shop, N::gustav_shop_buy}, .Gained = {G::gustav_shop, N::gustav_shop_buy}, .With = Offer},
        On<BotStoreRubyRefreshBotStore>{.Spent = {G::gustav_shop, N::gustav_shop_update}},

        // friends
        On<MessagesSendMessage>{.When = IsWithTicket, .Spent = {G::friend_chat, N::add_res}},
        On<MessagesSendMessage>{.Spent = {G::friend_chat, N::speed_up}},
        On<MessagesGetGiftFromMail>{.With = Letter},
        On<MessagesShare>{.Bought = G::friend_chat},
        On<BuildBuyForFriend>{.Spent = {G::gift, N::decor}},

        // the greenhouse
        On<GreenhousePlantVegetable>{.Spent = {G::gh_grow, N::gh_grow}, .With = Planted},
        On<GreenhouseRefillEnergy>{.Spent = {G::gh_grow, N::gh_grow}, .Bought = G::gh_grow, .With = Watered},
        On<GreenhouseUseBooster>{.Spent = {G::gh_grow, N::gh_grow}, .Bought = G::gh_grow, .With = Boosted},
        On<GreenhouseResolveEvent>{.Spent = {G::gh_grow, N::gh_grow}, .Gained = {G::gh_grow, N::gh_grow}, .Bought = G::gh_grow, .With = Answered},
        On<GreenhouseUpgrade>{.Spent = {G::gh_upgrade, N::gh_upgrade}, .Bought = G::gh_upgrade, .With = Improved},
        On<GreenhouseHireWorker>{.Spent = {G::gh_grow, N::irma}, .With = Helped},
        On<GreenhouseCollectVegetable>{.Gained = {G::gh_grow, N::stages_reward}, .With = Harvested},
        On<GreenhouseGetRatingReward>{.With = Placed},
        On<GreenhouseHelpToFriend>{.Gained = {G::gh_grow, N::friends}, .With = HelpedFriend},

        // progress and seasons
        On<PlayerLevelUp>{.Gained = {G::level_up, N::levelup_reward}},
        On<AchievsComplete>{.Gained = {G::achievement, N::achievement_reward}, .With = Achieved},
        On<DailyBonusGetReward>{.With = Present},
        On<PlayerAdvTheaterReward>{.Gained = {G::ad___theater, N::ad___theater}, .With = Theater},
        On<ChainTasksGetReward>{.Gained = {G::event_quest, N::reward}, .With = Task},
        On<RatingGetReward>{.Gained = {G::daily_raiting, {N::daily_raiting, N::reward}}},
        On<SeasonUpdateSeasons>{.With = Joined},
        On<SeasonGetReward>{.When = IsOfPass, .Gained = {G::event_season, {N::special, N::reward}}, .With = Stage},
        On<SeasonGetReward>{.Gained = {G::event_season, {N::free, N::reward}}, .With = Stage},
        On<SeasonGetRewards>{.With = Owed},
        On<SeasonSkipTask>{.Spent = {G::event_season, N::skip_task}},
        On<SeasonBuySeasonByTicket>{.Spent = {G::event_season, N::event_season}},

        // the shop
        On<BuildBuy>{.At = "flag", .When = IsWhole, .Spent = {G::flags, N::flags_buy}, .With = Built},
        On<BuildBuy>{.At = "fruit_tree", .When = IsWhole, .Spent = {G::plants, N::plants_buy}, .With = Built},
        On<BuildBuy>{.At = "sprinkle", .When = IsWhole, .Spent = {G::sprinkle, N::sprinkle}, .With = Built},
        On<BuildBuy>{.At = "greenhouse", .When = IsWhole, .Spent = {G::gh_build, N::gh_build}, .With = Built},
        On<BuildBuy>{.At = "greenhouse", .Spent = {{G::buildings_build, G::gh_build}, {N::build, N::gh_build}}, .With = Built},
        On<BuildBuy>{.Spent = {G::buildings_build, N::build}, .With = Built},
    };
    // clang-format on
    return kRows;
}
