#include <gtest/gtest.h>

#include "base/Json.h"
#include "records/Buildings.h"
#include "records/FarmReplies.h"
#include "records/Greenhouse.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Replies.h"
#include "records/Sea.h"
#include "records/Shop.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "records/requests/Reply.h"
#include "records/requests/Sea.h"
#include "records/requests/Shop.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Orders.h"
#include "records/static/Progress.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"

namespace {

namespace A = Net::AuthResponse;
namespace S = Net::Static;
namespace R = Requests;

template <class...>
struct Kinds {};
using AllRecords = Kinds<
    A::Build, A::PlayerSlot, A::RegionPrepaid, A::Buff, A::Consum, A::Timer, A::Level, A::VegetablesWeatherParams,
    A::VegetablesWeather, A::VegetablesPersonalBest, A::VegetablesGreenhouseEnergy, A::VegetablesGreenhouseBoosterSlot,
    A::VegetablesGreenhouseUniqueEffectsEventCorrections, A::VegetablesGreenhouseUniqueEffectsReqCorrections,
    A::VegetablesGreenhouseUniqueEffects, A::VegetablesVegetable, A::VegetablesLog, A::VegetablesWorker, A::VegetablesGreenhouse,
    A::VegetablesRatingPlace, A::VegetablesLocalRatingData, A::ReciveVegetablesRatingPlace, A::Vegetables, A::Service, A::Player,
    A::AuthResponse, A::Order, A::AdvGift, A::Achiev, A::ChainTask, A::ChainTasks, A::SeasonTask, A::SeasonStage, A::Season,
    A::DailyBonusReward, A::DailyBonus, A::DailyRatingData, A::DailyRating, A::ReciveDataBuildBuy, A::ReciveDataRemoveBuilding,
    A::ReciveDataReplaceBuildingSite, A::ReciveDataOrderRecreate, A::ReciveDataDailyBonusReward, A::ReciveDataCollectVegetable,
    A::ReciveDataVegetableFriendHelp, A::LighthouseBox, A::Lighthouse, A::Box, A::Note, A::Expedition, A::MineSlot, A::Mine,
    A::Sale, A::SaleSituational, A::LuckyCoin, A::Sales, A::PiggyBankCurrent, A::PiggyBank, A::Friend, A::Friends,
    A::GiftMailReward, A::GiftMail, A::Market, A::NyMarket, R::PlayerUpdateCountersAndTimersResponse,
    R::PlayerLinkRestoreFBResponse, R::FriendsAddRequestResponse, R::BotStoreTimerRefreshBotStoreResponse,
    R::LuckyCoinActivateDataResponse, R::SendMessageResponse, R::ShareResponse, R::ServerRestartData, R::TilePoint, R::BuildBuy,
    R::BuildBuyForFriend, R::BuildsMove, R::BuildCreateGrass, R::BuildsPickupDecor, R::BuildsRemoveChest,
    R::BuildsRemoveEnvironmentObject, R::BuildsRemoveFruitTree, R::BuildsRemoveSubmarineBox, R::BuildsRepairBuilding,
    R::BuildsReplaceBuildingSite, R::RegionUnlock, R::GreenhousePlantVegetable, R::GreenhouseUseBooster,
    R::GreenhouseRefillEnergy, R::GreenhouseResolveEvent, R::GreenhouseUpgrade, R::GreenhouseHireWorker, R::GreenhouseFeedWorker,
    R::GreenhouseHelpToFriend, R::GreenhouseGenerateRewards, R::GreenhouseCollectVegetable, R::GreenhouseGetLocalPlaces,
    R::GreenhouseGetSeasonPlaces, R::GreenhouseGetRatingReward, R::GreenhouseCheckForRatingRewards, R::Auth, R::Init,
    R::SessionAuth, R::SessionSave, R::PlayerAdvTheaterReward, R::PlayerCacheCleared, R::PlayerChangeID, R::PlayerChangeName,
    R::PlayerGetData, R::PlayerGetGoldenTreeReward, R::PlayerGetMyGift, R::PlayerGetSeed, R::PlayerGetXsollaToken,
    R::PlayerLevelUp, R::PlayerLinkRestoreFB, R::PlayerNullMe, R::PlayerPing, R::PlayerStep, R::PlayerSync,
    R::PlayerUpdateCountersAndTimers, R::SlotsBuy, R::SlotsProduce, R::SlotsCollect, R::SlotsCancel, R::SlotsAccelerate,
    R::SlotsAdvAccelerate, R::SlotsFertilize, R::SlotsOpenChest, R::SlotsCollectNectar, R::SlotsRandAxel, R::SlotsSelectAxel,
    R::BuffsDisable, R::ConsumsBuy, R::ConsumsUpgradeStorage, R::ConsumsAdmin, R::AchievsComplete, R::ChainTasksGetReward,
    R::DailyBonusGetReward, R::DailyBonusOnLevelUp, R::RatingGetPlaces, R::RatingGetReward, R::RatingGetAllPlaces,
    R::OrdersComplete, R::OrdersCompleteAdv, R::OrdersAxelerate, R::OrdersSkip, R::OrdersRecreate, R::SeasonUpdateSeasons,
    R::SeasonGetReward, R::SeasonGetRewards, R::SeasonSkipTask, R::SeasonBuySeasonByTicket, R::OpData, R::BaseData,
    R::ResponseError, R::BoatRentalHireDelivery, R::BoatRentalStartDelivery, R::BoatRentalFreeDelivery,
    R::BoatRentalRewardDelivery, R::ExpeditionStart, R::ExpeditionFill, R::ExpeditionAxelerate, R::ExpeditionComeback,
    R::ExpeditionComplete, R::ExpeditionAdmin, R::LighthouseStart, R::LighthouseFill, R::LighthouseAxelerate,
    R::LighthouseComplete, R::LighthouseRecreate, R::MineAdd, R::MineOpen, R::MineComplete, R::ServerReceipt,
    R::PlayerPurchaseConnector, R::PlayerPurchaseFBIAP, R::PlayerPurchaseIAP, R::PlayerPurchaseMSSIAP, R::PlayerPurchaseTestIAP,
    R::PlayerPurchaseYAIAP, R::SalesUpdateSales, R::SalesMarkSaleAsShown, R::LuckyCoinActivate, R::LuckyCoinSetEnableAdmin,
    R::PiggyBankUpdate, R::PiggyBankSetLock, R::PaymentsBuyCaveSoft, R::PaymentsGetCaveReward, R::PaymentsBuyCaveHard,
    R::PaymentsGetMedianPayment, R::FriendsGetFriends, R::FriendsAddRequest, R::FriendsRemoveRequest, R::FriendsRemove,
    R::FriendsGetFriendInfo, R::FriendsGetFriendProfile, R::FriendsGetGift, R::MessagesGetMessages, R::MessagesSendMessage,
    R::MessagesShare, R::MessagesGetGiftMails, R::MessagesGetGiftFromMail, R::BotStoreBuyNyConsum, R::BotStoreRubyRefreshBotStore,
    R::BotStoreTimerRefreshBotStore, R::TradesGetMarkets, R::TradesBuy, R::TradesSell, R::TradesCancelSell, R::TradesGetReward,
    R::TradesBuySlot, R::TradesGetTrades, R::TradesRefreshTrades, R::TradesGetMarket, Net::Markets::Markets, Net::Trade::Trade,
    Net::ChatMessage::MessageConsum, Net::ChatMessage::Message, Net::ChatMessage::ChatMessage, Net::FriendInfo::FriendInfo,
    Net::FriendsBuyResponse::FriendsBuyResponse, Net::FriendsGetProfileResponse::FriendsGetProfileResponse,
    Net::BaseResponse::BaseServerEvent, Net::BaseResponse::BaseResponse, S::RewardElement, S::ProductData, S::BuildDataPrice,
    S::BuildData, S::Area, S::RegionData, S::LevelData, S::GreenhouseData, S::VegetableStageReward, S::VegetableStage,
    S::VegetableData, S::VegetableEventAnswerResult, S::VegetableEventAnswer, S::VegetableEventData, S::OrderData, S::ProbOne,
    S::ProbData, S::BoxData, S::GiftData, S::LighthouseProductProb, S::LighthouseData, S::NoteData, S::TaskData, S::AchievData,
    S::ChainTaskData, S::SeasonDataStage, S::SeasonData, S::SeasonTasksData, S::BuffData, S::SaleDataPrice, S::SaleData,
    S::BankDataPrice, S::Product, S::BankData, S::LuckyCoinData, S::PiggyBankData, S::AdvCounterData, S::AdvertisingData,
    S::ConstData, S::LocData, S::NotificationData, S::Character, S::DialogPhrase, S::DialogData, S::IdData>;

// JSON for a value of this shape. It differs from what any constructor sets.
std::string Sample(const Shape& shape, int depth = 0) {
    switch (shape.Is) {
        case Shape::Kind::Bool: return "true";
        case Shape::Kind::Signed: return "-3";
        case Shape::Kind::Unsigned: return "3";
        case Shape::Kind::Float: return "2.5";
        case Shape::Kind::Text:
        case Shape::Kind::View: return R"("\"a\" é")";
        case Shape::Kind::Raw: return R"({"x":[1,null]})";
        case Shape::Kind::Choice: return Json::Quote(shape.Choices().back());
        case Shape::Kind::List: return "[" + Sample(*shape.Inner, depth + 1) + "," + Sample(*shape.Inner, depth + 1) + "]";
        case Shape::Kind::Map: return R"({"12":)" + Sample(*shape.Inner, depth + 1) + "}";
        case Shape::Kind::Maybe: return Sample(*shape.Inner, depth + 1);
        case Shape::Kind::Record: break;
    }
    std::string text = "{";
    for (const Field& field : shape.Members())
        text += (text.size() > 1 ? ",\"" : "\"") + std::string(field.Key) + "\":" + Sample(*field.Type, depth + 1);
    return text + "}";
}

struct Kind {
    const Shape& shape;
    std::shared_ptr<void> (*make)();
};

template <class... Record>
std::vector<Kind> KindsOf(Kinds<Record...>) {
    return {{kShape<Record>, [] { return std::shared_ptr<void>(new Record); }}...};
}

TEST(Records, StayTheSameWhenWrittenAndRead) {
    for (const auto& [shape, make] : KindsOf(AllRecords{})) {
        std::string full = Sample(shape), error;
        SCOPED_TRACE(full.substr(0, 300));
        const auto written = [&](const std::shared_ptr<void>& record) {
            std::string text;
            Json::Write(text, shape, record.get());
            return text;
        };
        const auto read = make(), untouched = make(), again = make(), fresh = make();
        const std::string expected = full;
        ASSERT_TRUE(Json::ReadKept(full, shape, read.get(), &error)) << error;
        EXPECT_EQ(written(read), expected);

        std::string nulls = R"({"unknown":{"a":[{}]})";
        for (const Field& field : shape.Members()) nulls += ",\"" + std::string(field.Key) + "\":null";
        nulls += "}";
        ASSERT_TRUE(Json::ReadKept(nulls, shape, untouched.get(), &error)) << error;
        EXPECT_EQ(Json::FirstDifference(shape, untouched.get(), fresh.get()), "");

        std::string bare = written(fresh);
        ASSERT_TRUE(Json::ReadKept(bare, shape, again.get(), &error)) << error;
        EXPECT_EQ(Json::FirstDifference(shape, again.get(), fresh.get()), "");

        for (const Field& a : shape.Members())
            for (const Field& b : shape.Members()) EXPECT_TRUE(&a == &b || (a.Key != b.Key && a.Offset != b.Offset)) << a.Key;
    }
}

TEST(Replies, MayBeEmptyWhenThePlayerGetsNothing) {
    const auto isRead = []<class Request>(const Request&) {
        typename Request::Reply reply = {};
        return Requests::ReadReply<Request>("", reply);
    };
    EXPECT_TRUE(isRead(R::BuildsRemoveEnvironmentObject()));
    EXPECT_TRUE(isRead(R::BuildsRepairBuilding()));
    EXPECT_TRUE(isRead(R::BuildsReplaceBuildingSite()));
    EXPECT_TRUE(isRead(R::LuckyCoinActivate()));
    EXPECT_TRUE(isRead(R::MessagesGetMessages()));
    EXPECT_FALSE(isRead(R::ExpeditionStart())) << "the player must get a voyage";
}

}  // namespace
