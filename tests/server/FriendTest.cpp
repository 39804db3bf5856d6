#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

#include "records/Buildings.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Social.h"
#include "server/FarmServer.h"

using namespace ErrorConsts;

namespace {

// Two players on one server.
struct Friendship : testing::Test {
    FarmServer farm{{.Level = 5, .Consums = {{"ruby", 50}, {"coins", 500}, {"wheat", 5}}, .Oneoff = {"sale;starter"}}};
    Playmate bob{farm.server, "0987654321"};
    std::int64_t ann = farm.Player()->ShortUid, bobs = 0;

    Friendship() {
        const auto login = bob.LogIn("gen_fedcba9876543210fedcba9876543210", farm.server.Key());
        bobs = Read<Net::AuthResponse::AuthResponse>(login).Player->ShortUid;
        bob.now = farm.server.Now();
    }
    Net::AuthResponse::Friends Lists(Playmate& who) {
        return Read<Net::AuthResponse::Friends>(who.Send(Requests::FriendsGetFriends{}));
    }
    Requests::FriendsAddRequestResponse Add(Playmate& who, std::int64_t other) {
        return Read<Requests::FriendsAddRequestResponse>(who.Send(Requests::FriendsAddRequest{other}));
    }
    std::int64_t RequestsLeft() {
        return std::int64_t(
            *farm.server.PlayerOf("gen_0123456789abcdef0123456789abcdef")->Custom["friendsRequestCounter"].AsNumber());
    }
};

}  // namespace

TEST_F(Friendship, NeedsBothPlayersAndEndsForBoth) {
    EXPECT_TRUE(Add(farm.mate, bobs).Request);
    EXPECT_EQ(Lists(farm.mate).Outgoing.count(bobs), 1);
    const auto told = bob.Send(Requests::PlayerPing{});
    ASSERT_TRUE(told.reply.Event);
    EXPECT_EQ(told.reply.Event->Type, "incomingFriendRequest");
    ASSERT_EQ(Lists(bob).Incoming.count(ann), 1);
    EXPECT_EQ(Lists(bob).Active.count(ann), 0) << "a player who has asked is not in the list of proposals";
    EXPECT_TRUE(Add(farm.mate, bobs).Request) << "a second request replaces the first";
    EXPECT_EQ(RequestsLeft(), 29);

    EXPECT_TRUE(Add(bob, ann).Friendship);
    const auto accepted = farm.mate.Send(Requests::PlayerPing{});
    ASSERT_TRUE(accepted.reply.Event);
    EXPECT_EQ(accepted.reply.Event->Type, "friendAdded");
    EXPECT_EQ(accepted.reply.Event->Data.Text, std::to_string(bobs));
    EXPECT_EQ(Lists(farm.mate).List.count(bobs), 1);
    EXPECT_EQ(Lists(farm.mate).Outgoing.count(bobs) + Lists(bob).Incoming.count(ann), 0);

    EXPECT_EQ(farm.Ask(Requests::FriendsRemove{bobs}), 0);
    EXPECT_EQ(farm.Ask(Requests::FriendsRemove{bobs}), Friends::PLAYER_NOT_FRIEND);
    EXPECT_EQ(Lists(bob).List.size(), 0);
}

TEST(Friendships, AreProposedFromTheLevelOfFriendsOn) {
    for (const std::int64_t level : {4, 5}) {
        FarmServer farm({.Level = level});
        const std::int64_t ann = farm.Player()->ShortUid;
        Playmate bob(farm.server, "0987654321");
        bob.LogIn("gen_fedcba9876543210fedcba9876543210", farm.server.Key());
        bob.now = farm.server.Now();
        const auto lists = Read<Net::AuthResponse::Friends>(bob.Send(Requests::FriendsGetFriends{}));
        EXPECT_EQ(lists.Active.contains(ann), level == 5) << level;
    }
}

TEST_F(Friendship, IsRefused) {
    EXPECT_EQ(farm.Ask(Requests::FriendsAddRequest{ann}), Friends::PLAYER_ADD_REQUEST_SELF);
    EXPECT_EQ(farm.Ask(Requests::FriendsAddRequest{999999999}), Player::NO_PLAYER_WITH_SEQ);
    EXPECT_EQ(farm.Ask(Requests::FriendsGetGift{bobs}), Friends::PLAYER_NOT_FRIEND);
    EXPECT_TRUE(Read<Net::FriendsGetProfileResponse::FriendsGetProfileResponse>(
                    farm.mate.Send(Requests::FriendsGetFriendProfile{999999999}))
                    .NotFound);
}

TEST_F(Friendship, BringsAPresentAndThenAPause) {
    Add(farm.mate, bobs), Add(bob, ann);
    EXPECT_TRUE(Lists(farm.mate).List[bobs]->Gift);
    const auto gifts = Read<std::vector<Net::AuthResponse::Consum>>(farm.mate.Send(Requests::FriendsGetGift{bobs}));
    ASSERT_EQ(gifts.size(), 1);
    EXPECT_GE(farm.server.PlayerOf("gen_0123456789abcdef0123456789abcdef")->Drops[gifts[0].Type], gifts[0].Amount);
    EXPECT_FALSE(Lists(farm.mate).List[bobs]->Gift);
    EXPECT_EQ(farm.Ask(Requests::FriendsGetGift{bobs}), Friends::PLAYER_NOT_FRIEND);
    farm.Ask(Requests::FriendsRemove{bobs});
    Add(farm.mate, bobs), Add(bob, ann);
    EXPECT_FALSE(Lists(farm.mate).List[bobs]->Gift) << "a new friendship brings no new present";
}

TEST_F(Friendship, SendsADecorationByMail) {
    EXPECT_EQ(farm.Ask(Requests::BuildBuyForFriend{bobs, "barn"}), Builds::BUILDING_NOT_SALABLE);
    EXPECT_EQ(farm.Ask(Requests::BuildBuyForFriend{bobs, "mill"}), Builds::BUILDING_NOT_GIFTABLE);
    EXPECT_EQ(farm.Ask(Requests::BuildBuyForFriend{ann, "flower_bed"}), Player::NO_PLAYER_WITH_SEQ);
    EXPECT_EQ(farm.Ask(Requests::BuildBuyForFriend{bobs, "flower_bed"}), 0);
    EXPECT_EQ(farm.server.PlayerOf("gen_0123456789abcdef0123456789abcdef")->Consums["ruby"], 48) << "the price for presents";
    const auto letters = farm.server.PlayerOf("gen_fedcba9876543210fedcba9876543210")->GiftMails;
    ASSERT_EQ(letters.size(), 1);
    EXPECT_EQ(letters[0]->GiftMailRewards.at(0).Gift->Type, "flower_bed");
}

TEST(Present, MayBeWhatOnlyOneGroupOfPlayersHas) {
    const FarmContent content({.Level = 5, .Consums = {{"ruby", 50}}});
    const auto config = std::filesystem::path(content.Path) / "config", group = config / "groups" / "Gardeners";
    std::stringstream kinds;
    kinds << std::ifstream(config / "buildDatas.json").rdbuf();
    std::filesystem::create_directories(group);
    std::ofstream(group / "buildDatas.json") << std::regex_replace(kinds.str(), std::regex("\"flower_bed\""), "\"new_bed\"");
    GameServer server{{.Content = content.Path, .Date = kMorning}};
    std::vector<std::string> gardeners;  // every second player is in this group
    std::optional<Playmate> giver;
    for (const char last : {'0', '1', '2', '3'}) {
        const std::string id = std::string("gen_0123456789abcdef0123456789abcde") + last;
        Playmate mate(server, std::string("123456789") + last);
        mate.LogIn(id, server.Key());
        mate.now = server.Now();
        if (server.PlayerOf(id)->Group == "Baseline") continue;
        gardeners.push_back(id);
        giver.emplace(mate);
    }
    ASSERT_EQ(gardeners.size(), 2);
    EXPECT_LE(giver->Send(Requests::BuildBuyForFriend{server.PlayerOf(gardeners[0])->ShortUid, "new_bed"}).error.Code, 0);
    EXPECT_EQ(server.PlayerOf(gardeners[0])->GiftMails.size(), 1);
}

TEST_F(Friendship, ShowsAFarmWithoutItsSecrets) {
    const std::string farmOfAnn = bob.Send(Requests::FriendsGetFriendProfile{ann}).reply.Response.Text;
    EXPECT_NE(farmOfAnn.find("\"Ann\""), farmOfAnn.npos);
    EXPECT_EQ(farmOfAnn.find("0123456789abcdef"), farmOfAnn.npos) << "anybody could log in with it";
    EXPECT_EQ(farmOfAnn.find("sale;"), farmOfAnn.npos) << "others must not see what a player has bought";
    const auto shown = Read<Net::AuthResponse::Player>(bob.Send(Requests::FriendsGetFriendProfile{ann}));
    EXPECT_TRUE(shown.Consums.empty());
    EXPECT_EQ(shown.Service.TimeVisits, 0);
    farm.server.SkipTime(3 * 86400);
    const std::string later = bob.Send(Requests::FriendsGetFriendProfile{ann}).reply.Response.Text;
    EXPECT_EQ(later.find("\"giftTimer\""), later.npos) << "others must not see since when a player plays";
}

// A stranger creates one farm after another to give presents to these players.
TEST_F(Friendship, LimitsPresentsFromManyNewFarms) {
    int presents = 0;
    for (int i = 0; i < 103; ++i) {
        Playmate guest(farm.server, std::to_string(2'000'000'000 + i));
        const auto login = guest.LogIn("gen_stranger_" + std::to_string(i), farm.server.Key());
        const std::int64_t seq = Read<Net::AuthResponse::AuthResponse>(login).Player->ShortUid;
        guest.now = farm.server.Now();
        Add(guest, bobs);
        guest.Send(Requests::BuildBuyForFriend{bobs, "flower_bed"});
        Add(guest, ann), Add(farm.mate, seq);
        presents += farm.Ask(Requests::FriendsGetGift{seq}) == 0;
        farm.Ask(Requests::FriendsRemove{seq});
        if (i < 50) guest.Send(Requests::PlayerNullMe{});  // presents from deleted farms must count, too
    }
    EXPECT_EQ(presents, 100);
    EXPECT_EQ(Lists(bob).Incoming.size(), 50);
    EXPECT_EQ(farm.server.PlayerOf("gen_fedcba9876543210fedcba9876543210")->GiftMails.size(), 50);
}

// ---- the chat

TEST_F(Friendship, FillsARequestUnitByUnit) {
    Add(farm.mate, bobs), Add(bob, ann);
    const auto asked = Read<Requests::SendMessageResponse>(
        farm.mate.Send(Requests::MessagesSendMessage{.Consum = Net::AuthResponse::Consum{"wheat", 2}}));
    ASSERT_EQ(asked.Messages.size(), 1);
    const auto heard = Read<SharedList<Net::ChatMessage::ChatMessage>>(bob.Send(Requests::MessagesGetMessages{}));
    ASSERT_EQ(heard.size(), 1);
    EXPECT_EQ(heard[0]->ShortUid, ann);

    EXPECT_EQ(farm.Ask(Requests::MessagesShare{asked.Mid}), Messages::OWN_REQUEST_NOT_ALLOWED);
    EXPECT_EQ(Read<Requests::ShareResponse>(bob.Send(Requests::MessagesShare{asked.Mid})).RemainingAmount, 1);
    EXPECT_EQ(Read<Requests::ShareResponse>(bob.Send(Requests::MessagesShare{asked.Mid})).RemainingAmount, 0);
    EXPECT_EQ(bob.Send(Requests::MessagesShare{asked.Mid}).error.Code, Messages::MISSING_OR_EXPIRED);
    const auto giver = farm.server.PlayerOf("gen_fedcba9876543210fedcba9876543210");
    EXPECT_EQ(giver->Consums["wheat"], 3);
    EXPECT_GT(giver->Consums["sharePoints"], 0);
    EXPECT_EQ(Read<SharedList<Net::ChatMessage::ChatMessage>>(bob.Send(Requests::MessagesGetMessages{})).size(), 0);

    const auto letters = Read<SharedList<Net::AuthResponse::GiftMail>>(farm.mate.Send(Requests::MessagesGetGiftMails{}));
    ASSERT_EQ(letters.size(), 1) << "units that arrive before the player has seen the letter are added to it";
    EXPECT_EQ(letters[0]->Mid, asked.Mid);
    EXPECT_EQ(bob.Send(Requests::MessagesGetGiftFromMail{letters[0]->Id}).error.Code, Messages::MAIL_NOT_EXIST)
        << "the letter isn't Bob's";
    EXPECT_EQ(farm.Ask(Requests::MessagesGetGiftFromMail{letters[0]->Id}), 0);
    EXPECT_EQ(farm.Ask(Requests::MessagesGetGiftFromMail{letters[0]->Id}), Messages::MAIL_NOT_EXIST);
    EXPECT_EQ(farm.server.PlayerOf("gen_0123456789abcdef0123456789abcdef")->Consums["wheat"], 7);
}

TEST_F(Friendship, BringsOnlyGoodsThatTheFriendHas) {
    Add(farm.mate, bobs), Add(bob, ann);
    const auto ask = [&](const char* product) {
        return Read<Requests::SendMessageResponse>(
                   farm.mate.Send(Requests::MessagesSendMessage{.Consum = Net::AuthResponse::Consum{product, 1}}))
            .Mid;
    };
    const std::int64_t egg = ask("egg"), wheat = ask("wheat");
    EXPECT_EQ(bob.Send(Requests::MessagesShare{egg}).error.Code, NOT_ENOUGH);
    farm.Ask(Requests::FriendsRemove{bobs});
    EXPECT_EQ(bob.Send(Requests::MessagesShare{wheat}).error.Code, Messages::MISSING_OR_EXPIRED) << "they are no longer friends";
    EXPECT_TRUE(farm.server.PlayerOf("gen_0123456789abcdef0123456789abcdef")->GiftMails.empty());
}

TEST_F(Friendship, ShowsMessagesInTheirOrder) {
    Add(farm.mate, bobs), Add(bob, ann);
    const auto said = Read<Requests::SendMessageResponse>(bob.Send(Requests::MessagesSendMessage{.Sticker = "sticker_8"}));
    const auto answered = Read<Requests::SendMessageResponse>(
        farm.mate.Send(Requests::MessagesSendMessage{.Sticker = "sticker_4"}));  // sent before she has received any message
    ASSERT_EQ(answered.Messages.size(), 2);
    EXPECT_EQ(answered.Messages[0]->Id, said.Mid);
    EXPECT_EQ(answered.Messages[0]->Message.Sticker, "sticker_17")
        << "this sticker is reserved for the server, so it becomes another one";
    EXPECT_EQ(answered.Messages[1]->Id, answered.Mid);
}

TEST_F(Friendship, LimitsMessages) {
    const auto ask = [&](const char* product, std::int64_t amount) {
        return farm.Ask(Requests::MessagesSendMessage{.Consum = Net::AuthResponse::Consum{product, amount}});
    };
    EXPECT_EQ(ask("wheat", 1), Messages::MISSING_OR_EXPIRED) << "there are no friends to read it";
    Add(farm.mate, bobs);
    Add(bob, ann);
    EXPECT_EQ(ask("ruby", 1), REFUSED);
    EXPECT_EQ(ask("wheat", -5), REFUSED);
    EXPECT_EQ(ask("wheat", 100000), REFUSED);
    const auto rubies = [&] { return farm.server.PlayerOf("gen_0123456789abcdef0123456789abcdef")->Consums["ruby"]; };
    EXPECT_EQ(ask("wheat", 1), 0);
    EXPECT_EQ(rubies(), 50) << "one request an hour is free";
    EXPECT_EQ(ask("wheat", 1), 0);
    EXPECT_EQ(rubies(), 48);
    EXPECT_EQ(farm.Ask(Requests::MessagesSendMessage{.Sticker = "sticker_3"}), 0);
    EXPECT_EQ(farm.Ask(Requests::MessagesSendMessage{.Sticker = "sticker_3"}), Messages::INTERVAL_FAILED);
    EXPECT_EQ(farm.Ask(Requests::MessagesSendMessage{.Sticker = "<b>"}), REFUSED);
}

TEST_F(Friendship, IsAcceptedByNeighbours) {
    const std::int64_t neighbour = Lists(farm.mate).Incoming.begin()->first;
    EXPECT_TRUE(Add(farm.mate, neighbour).Friendship) << "a neighbour asks each new player";
    const auto flowers = [&] {
        const auto shown = Read<Net::AuthResponse::Player>(farm.mate.Send(Requests::FriendsGetFriendProfile{neighbour}));
        return std::count_if(shown.Builds.begin(), shown.Builds.end(), [](const auto& one) { return one->Type == "flower_bed"; });
    };
    const auto before = flowers();
    EXPECT_EQ(farm.Ask(Requests::BuildBuyForFriend{neighbour, "flower_bed"}), 0);
    const auto asked = Read<Requests::SendMessageResponse>(
        farm.mate.Send(Requests::MessagesSendMessage{.Consum = Net::AuthResponse::Consum{"wheat", 2}}));
    farm.server.SkipTime(3700);
    farm.mate.now = farm.server.Now();
    farm.mate.Send(Requests::PlayerPing{});
    EXPECT_GT(flowers(), before) << "the present has been placed on the neighbour's farm";
    const auto letters = Read<SharedList<Net::AuthResponse::GiftMail>>(farm.mate.Send(Requests::MessagesGetGiftMails{}));
    ASSERT_EQ(letters.size(), 1);
    EXPECT_EQ(letters[0]->Mid, asked.Mid) << "the neighbour sends what was asked for";
}

TEST(Neighbours, KeepOnlyTheNewestPresents) {
    FarmServer farm({.Level = 5, .Consums = {{"ruby", 300}}});
    const std::int64_t neighbour = 1001;
    const auto things = [&] {
        return std::ssize(Read<Net::AuthResponse::Player>(farm.mate.Send(Requests::FriendsGetFriendProfile{neighbour})).Builds);
    };
    const auto before = things();
    for (int hour = 0; hour < 3; ++hour) {
        for (int i = 0; i < 50; ++i) farm.Ask(Requests::BuildBuyForFriend{neighbour, "flower_bed"});
        farm.server.SkipTime(3700);
        farm.mate.now = farm.server.Now();
        farm.mate.Send(Requests::PlayerPing{});
    }
    EXPECT_LE(things(), before + 40) << "only the newest ones are kept";
}

TEST_F(Friendship, WithANeighbourShowsOnlyThePlayersOwnHelp) {
    const auto greenhousesOf = [&](Playmate& who, std::int64_t seq) {
        return Read<Net::AuthResponse::Player>(who.Send(Requests::FriendsGetFriendProfile{seq})).Vegetables->Greenhouses;
    };
    std::int64_t neighbour = 1000;
    while (greenhousesOf(bob, neighbour).empty()) ++neighbour;
    const std::int64_t bid = greenhousesOf(bob, neighbour)[0]->Bid;
    for (Playmate* who : {&farm.mate, &bob}) {
        EXPECT_TRUE(Add(*who, neighbour).Friendship);
        EXPECT_EQ(who->Send(Requests::GreenhouseHelpToFriend{bid, neighbour}).error.Code, -1);
        EXPECT_EQ(who->Send(Requests::GreenhouseHelpToFriend{bid, neighbour}).error.Code, Vegetables::FRIEND_HELP_ALREADY_DONE)
            << "otherwise each time would bring a present";
    }
    for (Playmate* who : {&farm.mate, &bob}) EXPECT_EQ(greenhousesOf(*who, neighbour)[0]->Logs.size(), 1);
}

TEST_F(Friendship, OfNeighboursGoesOnWhileNobodyPlays) {
    for (std::int64_t neighbour = 1000; neighbour < 1020; ++neighbour) Add(farm.mate, neighbour);
    for (const auto& [neighbour, look] : Lists(farm.mate).List) EXPECT_TRUE(look->Gift) << look->Name << " leaves a present";
    ASSERT_EQ(farm.Ask(Requests::MessagesSendMessage{.Consum = Net::AuthResponse::Consum{"wheat", 3}}), 0);
    farm.server.SkipTime(2 * 86400);
    farm.server.Tidy();
    const auto letters = farm.server.PlayerOf("gen_0123456789abcdef0123456789abcdef")->GiftMails;
    std::int64_t wheat = 0;
    for (const auto& letter : letters)
        for (const auto& reward : letter->GiftMailRewards) wheat += reward.Gift ? reward.Gift->Amount : 0;
    EXPECT_EQ(wheat, 3) << "all that was asked for, and no more";
    farm.mate.LogIn("gen_0123456789abcdef0123456789abcdef", farm.server.Key());
    farm.mate.now = farm.server.Now();
    EXPECT_GT(Read<SharedList<Net::ChatMessage::ChatMessage>>(farm.mate.Send(Requests::MessagesGetMessages{})).size(), 5)
        << "neighbours have sent messages meanwhile";
}
