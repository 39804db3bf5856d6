#include "Farmer.h"
#include "records/Greenhouse.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Social.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Player.h"
#include "records/requests/Progress.h"
#include "records/requests/Sea.h"
#include "records/requests/Shop.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Daily.h"
#include "rules/Messages.h"
#include "rules/Orders.h"
#include "server/Days.h"
#include "server/Friendships.h"
#include "server/Letters.h"
#include "server/Shared.h"

// The beginning and the end of a visit, friends, and rewards.

void Farmer::Arrive() {
    constexpr std::int64_t kAway = 600;  // seconds
    _content.UpdateDates(_clock.Now());
    Server::DoChores(_world, [](std::int64_t) {});
    if (_clock.Now() - _left > kAway) {
        books.Use = "login";
        Server::Days::LogIn(_world, _account, _clock.Now());
    } else {
        Do(Requests::PlayerUpdateCountersAndTimers{}, 0);
    }
    Do(Requests::SeasonGetRewards{}, kWindow);
    Do(Requests::SeasonUpdateSeasons{}, 0);
    Do(Requests::RatingGetPlaces{}, 0);
    Do(Requests::GreenhouseCheckForRatingRewards{}, 0);
    Do(Requests::PaymentsBuyCaveSoft{}, kWindow);
    MeetFriends();
    _waiting.clear();
    for (const auto& order : _account.Player.Orders)
        if (OrderUtils::IsOpen(*order)) _waiting.insert(order->Id);
    log.Waited += int(_waiting.size());
}

// Sends the lighthouse tractor and the submarine away, so that they travel until the next visit.
void Farmer::Leave() {
    if (_account.Player.Lighthouse->Filled > 0) Do(Requests::LighthouseStart{}, kTap);
    Do(Requests::ExpeditionStart{}, kTap);
    _left = _account.LastNow = _clock.Now();
}

void Farmer::MeetFriends() {
    const auto friends = Server::Friendships::Lists(_world, _account.Player.ShortUid);
    for (const auto& [seq, look] : friends.Incoming) Do(Requests::FriendsAddRequest{seq}, kTap);
    for (const auto& [seq, look] : friends.List) {
        if (look->Gift) Do(Requests::FriendsGetGift{seq}, 2 * kWindow);
        const auto greenhouses = _world.Find(seq)->Player.Vegetables->Greenhouses;
        for (const auto& house : greenhouses) Do(Requests::GreenhouseHelpToFriend{house->Bid, seq}, kWindow);
    }
    for (const auto& letter : Server::Letters::Of(_world, _account.Player))
        Do(Requests::MessagesGetGiftFromMail{letter->Id}, kTap);
    if (!MessageUtils::MayChat(TheFarm()) || !MessageUtils::IsRequestFree(TheFarm())) return;
    const Net::Static::ProductData* most = nullptr;
    for (const auto& product : Config().ProductDatas)
        if (MessageUtils::MayBeRequested(TheFarm(), product) && (!most || Missing(product.Id) > Missing(most->Id)))
            most = &product;
    if (most)
        Do(
            Requests::MessagesSendMessage{
                Net::AuthResponse::Consum{most->Id, MessageUtils::GetRequestAmount(TheFarm(), *most)}, {}, {}},
            kWindow);
}

bool Farmer::TakeRewards() {
    constexpr double kAdvert = 30;  // seconds
    bool busy = Take<Requests::PlayerGetMyGift, Requests::PlayerGetGoldenTreeReward, Requests::RatingGetReward,
                     Requests::PaymentsGetCaveReward, Requests::LighthouseComplete, Requests::ExpeditionComeback,
                     Requests::ExpeditionComplete>();
    busy |= Do(Requests::PlayerAdvTheaterReward{}, kAdvert);
    if (const auto* day = DailyBonusUtils::GetDailyBonusReward(TheFarm()); day && DailyBonusUtils::IsPresentDue(TheFarm()))
        busy |= Do(Requests::DailyBonusGetReward{day->Day}, kWindow);
    for (const auto& data : Config().AchievDatas) busy |= Do(Requests::AchievsComplete{data.Id}, kTap);
    for (const auto& data : Config().ChainTaskDatas)
        if (Do(Requests::ChainTasksGetReward{data.Id}, kTap)) busy = true, log.News.push_back(data.Id);
    if (const auto season = _account.Player.Season) {
        busy |= Do(Requests::SeasonBuySeasonByTicket{}, kWindow);
        for (std::size_t i = 0; i < season->Stages.size(); ++i) {
            const std::int64_t level = season->Stages[i].Level;
            busy |= Do(Requests::SeasonGetReward{level, false, true}, kTap);
            if (Do(Requests::SeasonGetReward{level, true, false}, kTap))
                busy = true, log.News.push_back("season " + std::to_string(level));
            for (const auto& task : season->Stages[i].Tasks)
                if (Owned("season_task_ticket") > 0) busy |= Do(Requests::SeasonSkipTask{std::to_string(task.Tid), true}, kTap);
        }
    }
    std::vector<std::string> prizes;
    for (const auto& prize : _account.Player.Vegetables->RatingRewards) prizes.push_back(prize.Id);
    if (!prizes.empty()) busy |= Do(Requests::GreenhouseGetRatingReward{prizes}, kWindow);
    return busy;
}
