#include "records/FarmReplies.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "records/requests/Sea.h"
#include "records/requests/Shop.h"
#include "records/requests/Social.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

// The domains whose requests are all actions and need no function of their own on the server. Each of the others has a file.
constexpr Handler kHandlers[] = {
    Does<Requests::BotStoreBuyNyConsum>,
    Does<Requests::BotStoreRubyRefreshBotStore>,
    Does<Requests::BotStoreTimerRefreshBotStore>,

    Does<Requests::BuildBuy>,
    Does<Requests::BuildsMove>,
    Does<Requests::BuildsPickupDecor>,
    Does<Requests::BuildsRepairBuilding>,
    Does<Requests::BuildsReplaceBuildingSite>,

    Does<Requests::SlotsOpenChest>,
    Does<Requests::BuildsRemoveChest>,
    Does<Requests::BuildsRemoveSubmarineBox>,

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

    Does<Requests::ConsumsBuy>,
    Does<Requests::ConsumsUpgradeStorage>,

    Does<Requests::RegionUnlock>,
    Does<Requests::BuildsRemoveEnvironmentObject>,
    Does<Requests::BuildCreateGrass>,
    Does<Requests::SlotsCollectNectar>,

    Does<Requests::LighthouseAxelerate>,
    Does<Requests::LighthouseComplete>,
    Does<Requests::LighthouseFill>,
    Does<Requests::LighthouseStart>,

    Does<Requests::MineAdd>,
    Does<Requests::MineComplete>,
    Does<Requests::MineOpen>,
    Does<Requests::PaymentsBuyCaveSoft>,
    Does<Requests::PaymentsGetCaveReward>,

    Does<Requests::OrdersAxelerate>,
    Does<Requests::OrdersComplete>,
    Does<Requests::OrdersCompleteAdv>,
    Does<Requests::OrdersRecreate>,
    Does<Requests::OrdersSkip>,

    Does<Requests::AchievsComplete>,
    Does<Requests::ChainTasksGetReward>,

    Does<Requests::SeasonUpdateSeasons>,
    Does<Requests::SeasonGetReward>,
    Does<Requests::SeasonGetRewards>,
    Does<Requests::SeasonSkipTask>,
    Does<Requests::SeasonBuySeasonByTicket>,
};

}  // namespace

std::span<const Handler> ActionHandlers() { return kHandlers; }

}  // namespace Server
