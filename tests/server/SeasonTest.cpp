#include "records/Progress.h"

#include "records/AppStore.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Progress.h"
#include "records/requests/Shop.h"
#include "records/requests/Social.h"
#include "rules/Messages.h"
#include "server/FarmServer.h"

TEST(SeasonRequests, ComeAgainEveryYear) {
    FarmServer farm({.Level = 6, .Custom = {{"autoGrassTimer", 1}}});
    std::map<std::string, int> seasons;
    std::int64_t last = 0;
    for (int week = 0; week < 3 * 52; ++week) {
        farm.server.SkipTime(7 * 86400);
        farm.mate.LogIn("gen_0123456789abcdef0123456789abcdef", farm.server.Key());
        farm.mate.now = farm.server.Now();
        if (farm.Player()->Season)
            farm.Ask(Requests::SeasonGetRewards{});  // refused while the season runs
        else
            EXPECT_EQ(farm.Ask(Requests::SeasonUpdateSeasons{}), 0);
        const auto season = farm.Player()->Season;
        if (season && season->StartTime != last) ++seasons[season->Id], last = season->StartTime;
    }
    EXPECT_EQ(seasons.size(), 18u);
    for (const auto& [id, times] : seasons) EXPECT_GE(times, 2) << id;
}

// A request that arrives a few seconds early or late still counts for the old season: at its price, and only once.
TEST(SeasonRequests, ASeasonEndsOnce) {
    const FarmContent content({.Level = 12, .Consums = {{"coins", 10000}}}, true);
    GameServer server({.Content = content.Path, .Speed = 0, .Date = "2100-01-18T23:59"});
    Playmate ann(server, "1234567890");
    ann.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
    ann.now = server.Now();
    EXPECT_EQ(ann.Send(Requests::SeasonUpdateSeasons{}).error.Code, -1);
    int snowmen = 0, ends = 0;
    for (int second = 0; second < 80; second += 2, server.SkipTime(2), ann.now += 2) {
        snowmen += ann.Send(Requests::BuildBuy{44 + snowmen % 17, -22 + snowmen / 17, "snowman"}).error.Code == -1;
        ends += ann.Send(Requests::SeasonGetRewards{}).error.Code == -1;
        ann.Send(Requests::SeasonUpdateSeasons{});
    }
    EXPECT_GT(snowmen, 0);
    EXPECT_EQ(server.PlayerOf()->Consums["coins"], 10000 - 300 * snowmen);
    EXPECT_EQ(ends, 1);
}

// The rewards of a removed season have no window any more, and would block all later seasons.
TEST(SeasonRequests, ARemovedSeasonPaysByMail) {
    FarmContent content({.Level = 12, .Consums = {{"season_task_ticket", 3}}}, true);
    const TempFolder data;
    const auto open = [&](auto&& play) {
        GameServer server({.Content = content.Path, .Data = data.Path, .Date = kMorning});
        Playmate ann(server, "1234567890");
        ann.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
        ann.now = server.Now();
        play(server, ann);
    };
    open([](GameServer& server, Playmate& ann) {
        ann.Send(Requests::SeasonUpdateSeasons{});
        for (const char* task : {"11", "12", "13"}) ann.Send(Requests::SeasonSkipTask{task, true});
        EXPECT_EQ(server.PlayerOf()->Season->Stage, 1);
    });
    content.Write("seasonDatas", R"([{"id": "spring", "startTime": 946684800, "endTime": 978307199, "toLevel": 1000}])");
    open([](GameServer& server, Playmate& ann) {
        const auto letters = Read<SharedList<Net::AuthResponse::GiftMail>>(ann.Send(Requests::MessagesGetGiftMails{}));
        ASSERT_EQ(letters.size(), 1u);
        EXPECT_EQ(letters[0]->GiftMailRewards.at(0).Gift->Type, "coins");
        ann.Send(Requests::SeasonUpdateSeasons{});
        EXPECT_EQ(server.PlayerOf()->Season->Id, "spring");
    });
    open([](GameServer& server, Playmate&) { EXPECT_EQ(server.PlayerOf()->Season->Id, "spring"); });
}

TEST(SeasonRequests, APassForAFriendIsPaidOnce) {
    const FarmContent content({.Level = 6, .Custom = {{"autoGrassTimer", 1}}}, true);
    GameServer server({.Content = content.Path, .Date = "2100-01-10"});
    Playmate ann(server, "1234567890"), bob(server, "0987654321");
    const std::string bobsId = "gen_0123456789abcdef0123456789abcdef";
    for (Playmate* mate : {&ann, &bob}) {
        mate->LogIn(mate == &ann ? "gen_fedcba9876543210fedcba9876543210" : bobsId, server.Key());
        mate->now = server.Now();
        mate->Send(Requests::SeasonUpdateSeasons{});
    }
    const std::int64_t seq = server.PlayerOf(bobsId)->ShortUid;
    const auto store = [&](const char* what, const std::string& text) {
        const GameServer::Request request{.IsPost = true, .Path = std::string("/store/") + what, .Text = text};
        return server.Answer({&request, 1})[0].Text;
    };
    const auto give = [&] {
        AppStore::Purchase paid;
        FromJson(store("buy", ToJson(AppStore::Buy{.User = "", .Device = "phone", .ProductId = "season_to_friend"})), paid);
        const Requests::PlayerPurchaseIAP bring{.Receipt = {paid.PackageName, paid.ProductId, paid.PurchaseToken}, .ForSeq = seq};
        const std::int32_t refusal = ann.Send(bring).error.Code;
        if (refusal <= 0) store("confirm", ToJson(paid));
        return refusal;
    };
    const auto hasPass = [&] {
        const auto shown = Read<Net::AuthResponse::Player>(ann.Send(Requests::FriendsGetFriendProfile{seq}));
        return shown.Season && shown.Season->SeasonPass;
    };
    EXPECT_FALSE(hasPass());
    EXPECT_LE(give(), 0);
    EXPECT_TRUE(hasPass()) << "it is on its way, so nobody is offered to give another";
    EXPECT_FALSE(server.PlayerOf(bobsId)->Season->SeasonPass) << "his game has not been told yet";
    const AppStore::Purchase own = bob.Pay("season");
    EXPECT_EQ(bob.Send(Requests::PlayerPurchaseIAP{.Receipt = {own.PackageName, own.ProductId, own.PurchaseToken}}).error.Code,
              AppStore::kNotAccepted)
        << "he would pay for what he has already";
    bob.LogIn(bobsId, server.Key());
    EXPECT_TRUE(server.PlayerOf(bobsId)->Season->SeasonPass);
    EXPECT_EQ(give(), AppStore::kNotAccepted);
    const auto heard = Read<SharedList<Net::ChatMessage::ChatMessage>>(ann.Send(Requests::MessagesGetMessages{}));
    ASSERT_EQ(heard.size(), 1u) << "her friends get one message about it";
    EXPECT_EQ(heard[0]->Message.Sticker, MessageUtils::kSeasonGift);
}
