#include "records/FarmReplies.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "records/requests/Sea.h"
#include "records/requests/Shop.h"
#include "records/requests/Social.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

// The actions that need no function of their own on the server.
constexpr Handler kHandlers[] = {
    Does<Requests::PlayerLevelUp>,
    Does<Requests::PlayerGetMyGift>,
    Does<Requests::PlayerGetGoldenTreeReward>,
    Does<Requests::PlayerAdvTheaterReward>,

    Does<Requests::SlotsProduce>,
    Does<Requests::SlotsCollect>,
    Does<Requests::SlotsCancel>,
    Does<Requests::SlotsAccelerate>,
    Does<Requests::SlotsAdvAccelerate>,
    Does<Requests::SlotsFertilize>,
    Does<Requests::SlotsBuy>,
    Does<Requests::SlotsRandAxel>,
    Does<Requests::SlotsSelectAxel>,

    Does<Requests::BuildBuy>,
    Does<Requests::BuildsMove>,
    Does<Requests::BuildsPickupDecor>,
    Does<Requests::BuildsRepairBuilding>,
    Does<Requests::BuildsReplaceBuildingSite>,

    Does<Requests::SlotsOpenChest>,
    Does<Requests::BuildsRemoveChest>,
    Does<Requests::BuildsRemoveSubmarineBox>,

    Does<Requests::RegionUnlock>,
    Does<Requests::BuildsRemoveEnvironmentObject>,
    Does<Requests::BuildsRemoveFruitTree>,
    Does<Requests::BuildCreateGrass>,
    Does<Requests::SlotsCollectNectar>,

    Does<Requests::ConsumsBuy>,
    Does<Requests::ConsumsUpgradeStorage>,

    Does<Requests::BotStoreBuyNyConsum>,
    Does<Requests::BotStoreRubyRefreshBotStore>,
    Does<Requests::BotStoreTimerRefreshBotStore>,
    Does<Requests::TradesBuySlot>,

    Does<Requests::LuckyCoinActivate>,
    Does<Requests::PiggyBankSetLock>,
    Does<Requests::PiggyBankUpdate>,

    Does<Requests::BoatRentalFreeDelivery>,
    Does<Requests::BoatRentalHireDelivery>,
    Does<Requests::BoatRentalRewardDelivery>,
    Does<Requests::BoatRentalStartDelivery>,

    Does<Requests::ExpeditionAxelerate>,
    Does<Requests::ExpeditionComeback>,
    Does<Requests::ExpeditionComplete>,
    Does<Requests::ExpeditionFill>,
    Does<Requests::ExpeditionStart>,
    On<Perform<Requests::ExpeditionAdmin>, Access::Developers>,

    Does<Requests::LighthouseAxelerate>,
    Does<Requests::LighthouseComplete>,
    Does<Requests::LighthouseFill>,
    Does<Requests::LighthouseStart>,

    Does<Requests::MineAdd>,
    Does<Requests::MineComplete>,
    Does<Requests::MineOpen>,
    Does<Requests::PaymentsBuyCaveSoft>,
    Does<Requests::PaymentsGetCaveReward>,

    Does<Requests::GreenhouseFeedWorker>,
    Does<Requests::GreenhouseGenerateRewards>,
    Does<Requests::GreenhouseGetRatingReward>,
    Does<Requests::GreenhouseHireWorker>,
    Does<Requests::GreenhouseRefillEnergy>,
    Does<Requests::GreenhouseResolveEvent>,
    Does<Requests::GreenhouseUpgrade>,
    Does<Requests::GreenhouseUseBooster>,

    Does<Requests::OrdersAxelerate>,
    Does<Requests::OrdersComplete>,
    Does<Requests::OrdersCompleteAdv>,
    Does<Requests::OrdersRecreate>,
    Does<Requests::OrdersSkip>,

    Does<Requests::AchievsComplete>,
    Does<Requests::ChainTasksGetReward>,
    Does<Requests::DailyBonusGetReward>,
    Does<Requests::RatingGetReward>,

    Does<Requests::SeasonUpdateSeasons>,
    Does<Requests::SeasonGetReward>,
    Does<Requests::SeasonGetRewards>,
    Does<Requests::SeasonSkipTask>,
    Does<Requests::SeasonBuySeasonByTicket>,
};

}  // namespace

std::span<const Handler> ActionHandlers() { return kHandlers; }

}  // namespace Server
