#include <algorithm>

#include "FarmContent.h"
#include "engine/ui/ScrollRect.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/friends/FriendUtils.h"
#include "game/friends/MessageUtils.h"
#include "game/map/AlertItem.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/net/Operation.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UiInfoText.h"
#include "played/TestWithBob.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/requests/Social.h"
#include "rules/Days.h"
#include "rules/PlayerIds.h"

namespace {

struct FriendTest : TestWithBob {
    void Open(const char* friendsFrom = "4") {
        content.emplace(NewPlayer{.Level = 6,
                                  .Consums = {{"coins", 300}, {"ruby", 9}, {"wheat", 3}},
                                  .Custom = {{"barnCapacity", 75}, {"siloCapacity", 75}},
                                  .CustomNow = {"autoGrassTimer", "giftTimer"},
                                  .Builds = {{46, -15, "field", "wheat", 100000}, {52, 6, "lucas"}}});
        content->SetConst("friendsVisitMinLevel", friendsFrom);
        OpenServer(0, content->Path);
        EnterFarm();
    }
    static bool LucasAsks() {
        const auto wishes = BuildingUtils::GetBuildingByType("lucas")->View.Host().AllInChildren<AlertItem>();
        return wishes.at(0)->Host().Active();
    }
    static bool IsVisiting() { return Session::OnFriendFarm() && Game::Here(); }

    std::optional<FarmContent> content;
};

}  // namespace

TEST_F(FriendTest, APlayerOfALowLevelIsToldWhenFriendsAreAllowed) {
    Open("7");
    Tap("ButtonFriends");
    Tap("ButtonDialogAddFriend");
    Until("the proposals", [&] { return CanTouch("ButtonAdd"); });
    for (const char* button : {"ButtonAdd", "ButtonVisit"}) {
        Wait(3);
        Tap(button);
        EXPECT_TRUE(GameUI::Here()->UiInfoText->Host().Active()) << button;
        EXPECT_FALSE(DialogSystem::IsOpen("DialogError")) << "not the message that too many were asked today";
    }
}

TEST_F(FriendTest, AVisitBringsAPresentAndEndsWhereItBegan) {
    Open();
    const std::int64_t other = MakeFriend();
    const std::int64_t before = Player().Slots.front()->StartTime;
    EXPECT_TRUE(LucasAsks());
    Tap("ButtonFriends");
    Until("the cards", [&] { return Sees("ButtonTabGift"); });
    Tap("ButtonTabGift");
    Tap(ProjectUtils::GetShortStringID(other));
    Tap("ButtonVisitFriend");
    Until("the friend's farm", [&] { return IsVisiting() && Sees("ButtonHome"); });
    EXPECT_EQ(Global::Instance()->FullData->Player->ShortUid, other);
    Wait(1);
    EXPECT_FALSE(LucasAsks()) << "Lucas shows the player's own order only at home";

    const Building* gift = BuildingUtils::GetBuildingByType("gift_box_1");
    ASSERT_TRUE(gift);
    gift->Behavior->CenterCamOnMe(BuildingBehaviour::Zoom::Own);
    Until("the box", [&] { return Sees("gift_box_1"); });
    Wait(1);
    EXPECT_TRUE(Sees(ProjectUtils::GetShortStringID(other))) << "the row shows the friends who have a present";
    const Vec2 box = PointOf("gift_box_1");
    Tap(box);
    Tap(box);
    Until("the present to disappear", [] { return !BuildingUtils::GetBuildingByType("gift_box_1"); });
    EXPECT_FALSE(Sees(ProjectUtils::GetShortStringID(other)));
    EXPECT_FALSE(Player().Friends->List.at(other)->Gift);
    EXPECT_EQ(Player().Drops.size(), 1);

    Tap("ButtonShop");
    Tap("flower_bed/BuyButton");
    Tap("ButtonOk");
    Until("the price", [] { return Amount("ruby") == 7; });
    UntilAnswered();
    Wait(1);
    Tap("ButtonOk");
    Wait(1);
    Tap("ButtonClose");
    Wait(1);

    Game::Here()->Mover->AddBuildingToBuildList({{"flower_bed", 1}});
    EXPECT_FALSE(Game::Here()->MovedBuilding) << "a purchase that arrives now is placed at home";

    GoHome();
    Wait(2);
    EXPECT_EQ(Player().Slots.front()->StartTime, before);
    EXPECT_EQ(GameClock::Now(), GameClock::NowAtHome());
    EXPECT_TRUE(Sees("ButtonTabGift")) << "the row of friends is open as it was before the visit";
    EXPECT_FALSE(Sees(ProjectUtils::GetShortStringID(other))) << "and still shows only presents";
}

TEST_F(FriendTest, AnAchievementDuringAVisitIsShownAtHome) {
    content.emplace(NewPlayer{.Level = 6, .CustomNow = {"autoGrassTimer", "giftTimer"}, .Builds = {{46, -18, "guest_house"}}});
    content->SetAfter("achievDatas", R"("friend_gifts", "order": 17, "by": [], "loop": false, "levels": [{"need": )", "1");
    OpenServer(0, content->Path);
    EnterFarm();
    Game::Here()->GotoFriend(MakeFriend());
    Until("the present", [] { return IsVisiting() && BuildingUtils::GetBuildingByType("gift_box_1"); });
    BuildingUtils::GetBuildingByType("gift_box_1")->Behavior->CenterCamOnMe(BuildingBehaviour::Zoom::Own);
    Wait(1);  // until the view has stopped, so that the tap hits
    Tap("gift_box_1");
    Until("the present to disappear", [] { return !BuildingUtils::GetBuildingByType("gift_box_1"); });
    Tap("ButtonHome");
    Until("the news", [] { return !Session::OnFriendFarm() && DialogSystem::IsOpen("DialogNewAchieves"); });
}

TEST_F(FriendTest, ASearchSaysWhenItFindsAFriendOrThePlayer) {
    Open();
    const std::int64_t other = MakeFriend();
    struct Case {
        std::int64_t who;
        const char* told;
    };
    for (const auto& [who, told] : {Case{other, "friend.findResult.friend"}, {Player().ShortUid, "friend.findResult.self"}}) {
        Tap("ButtonFriends");
        Tap("ButtonDialogAddFriend");
        Tap("InputId");
        Type(ProjectUtils::GetShortStringID(who));
        Tap("ButtonSearch");
        Until("the answer", [&] { return TextOf("DescriptionText") == LocalizeManager::Get(told); });
        Tap("ButtonClose");
        Wait(1);
    }
}

TEST_F(FriendTest, ARefusedPlayerMayAskAgain) {
    Open();
    const std::int64_t me = Player().ShortUid;
    Bob();
    Tap("ButtonFriends");
    Tap("ButtonDialogAddFriend");
    const auto search = [&](const char* told) {
        Tap("InputId");
        Type(ProjectUtils::GetShortStringID(BobsId()));
        Tap("ButtonSearch");
        Until("the answer", [&] { return TextOf("DescriptionText") == LocalizeManager::Get(told); });
    };
    search("friend.findResult.desc");
    Tap("DialogAddFriends/ButtonAdd");
    UntilAnswered();
    Wait(1);
    search("friend.findResult.asked");
    Tap("DialogAddFriends/ButtonDismiss");
    Wait(1);
    Bob().Send(Requests::FriendsRemoveRequest{me});
    search("friend.findResult.desc");
}

TEST_F(FriendTest, ASentStickerAppearsInTheOwnChat) {
    Open();
    MakeFriend();
    Tap("ButtonFriends");
    Until("the chat", [&] { return Sees("ButtonStickers"); });
    Tap("ButtonStickers");
    ScrollRect& stickers = *GameUI::Here()->Host().Need("MenuStickers").GetInChildren<ScrollRect>();
    stickers.SetShare({0, 0});
    for (int time = 0; time < 2; ++time) Wait(0.5f), Tap("ButtonStickers");
    EXPECT_EQ(stickers.Share().y, 1) << "the list begins at the top each time";
    Tap("sticker_3");
    const auto isHeard = [](const auto& said) {
        return said->ShortUid == Player().ShortUid && said->Message.Sticker == "sticker_3";
    };
    Until("the message", [&] { return std::ranges::any_of(MessageUtils::ChatMessages, isHeard); });
    EXPECT_FALSE(MessageUtils::IsNewMessage());
    UntilAnswered();
}

TEST_F(FriendTest, TheChatOpensAtTheNewestMessage) {
    Open();
    BefriendBob();
    for (int i = 0; i < 4; ++i) Bob().Send(Requests::MessagesSendMessage{.Consum = {{"wheat", 1}}});
    Tap("ButtonFriends");
    const auto canFill = [&](const auto& wish) { return CanTouch("message " + std::to_string(wish->Id) + "/ButtonShare"); };
    const auto& wishes = MessageUtils::ChatMessages;
    Until("the newest", [&] { return wishes.size() == 4 && canFill(wishes.back()); });
    EXPECT_FALSE(canFill(wishes.front()));
}

TEST_F(FriendTest, EachQuickTapGivesOneMoreUntilTheFriendHasEnough) {
    Open();
    BefriendBob();
    for (const int amount : {2, 1}) Bob().Send(Requests::MessagesSendMessage{.Consum = {{"wheat", amount}}});
    Tap("ButtonFriends");
    const auto& wishes = MessageUtils::ChatMessages;
    const auto first = [&] { return "message " + std::to_string(wishes.front()->Id) + "/ButtonShare"; };
    Until("the requests", [&] { return wishes.size() == 2 && CanTouch(first()); });
    Wait(1);
    const Vec2 give = PointOf(first());
    for (int i = 0; i < 3; ++i) Tap(give), UntilAnswered();
    EXPECT_EQ(Amount("wheat"), 1) << "the last tap was not meant for the next request";
}

TEST_F(FriendTest, ARequestThatWasFulfilledWhileTheDeviceSleptDisappears) {
    Open();
    const auto wish = std::make_shared<Net::ChatMessage::ChatMessage>(
        Net::ChatMessage::ChatMessage{1'000'000, MakeFriend(), {.Consum = {{"wheat", 1, 0}}}, GameClock::Now() + 1000});
    MessageUtils::AddMessage(wish);
    Wait(5);  // after this time the row asks for news again
    Tap("ButtonFriends");
    Until("the chat", [&] { return Sees("ButtonAsk"); });
    Wait(1);
    EXPECT_FALSE(CanTouch("message 1000000/ButtonShare"));

    MessageUtils::AddMessage(wish);
    Until("the request", [&] { return CanTouch("message 1000000/ButtonShare"); });
    MessageUtils::GetMessages();
    Until("the end of the request", [&] { return !Sees("message 1000000/ButtonShare"); });  // others may write meanwhile
}

TEST_F(FriendTest, ARequestForUnknownGoodsIsNoNews) {
    Open();
    const std::int64_t asker = MakeFriend();
    std::int64_t id = 0;
    for (const char* product : {"pizza", "wheat"}) {
        MessageUtils::AddMessage(std::make_shared<Net::ChatMessage::ChatMessage>(
            Net::ChatMessage::ChatMessage{++id, asker, {.Consum = {{product, 1, 0}}}, GameClock::Now() + 1000}));
        EXPECT_EQ(MessageUtils::IsNewMessage(), product == std::string("wheat"));
    }
}

TEST_F(FriendTest, APlayerWhoAcceptsIsAFriendAtOnce) {
    Open();
    const std::int64_t me = Player().ShortUid;
    Bob();
    Tap("ButtonFriends");
    Until("the row without friends", [&] { return Sees("ContentNoFriends"); });
    FriendUtils::AddRequest(BobsId());
    UntilAnswered();
    Bob().Send(Requests::FriendsAddRequest{me});
    Until("Bob's card and the chat", [&] { return Sees(ProjectUtils::GetShortStringID(BobsId())) && Sees("ButtonAsk"); }, 120);
    UntilAnswered();
    EXPECT_TRUE(Player().Friends->Outgoing.empty());
    EXPECT_TRUE(Player().Friends->List.at(BobsId())->Gift);
}

TEST_F(FriendTest, APresentDisappearsWhenTheFriendshipEnds) {
    Open();
    const std::int64_t me = Player().ShortUid;
    BefriendBob();
    Game::Here()->GotoFriend(BobsId());
    Until("the present", [] { return IsVisiting() && BuildingUtils::GetBuildingByType("gift_box_1"); });
    Bob().Send(Requests::FriendsRemove{me});
    Until("the present to disappear", [] { return !BuildingUtils::GetBuildingByType("gift_box_1"); }, 120);
    Bob().Send(Requests::FriendsAddRequest{me});
    Tap("ButtonAskFriend");
    Until("the present of a friend again", [] { return BuildingUtils::GetBuildingByType("gift_box_1"); });
}

TEST_F(FriendTest, TheChatClosesWhenTheLastFriendIsGone) {
    Open();
    const std::int64_t me = Player().ShortUid;
    BefriendBob();
    Tap("ButtonFriends");
    Until("the chat", [&] { return Sees("ButtonAsk"); });
    Tap("ButtonAsk");
    Wait(1);
    Bob().Send(Requests::FriendsRemove{me});
    Until("the news", [] { return Player().Friends->List.empty(); }, 120);
    Wait(1);
    EXPECT_FALSE(Sees("ButtonRequest") || Sees("ButtonAsk"));
    EXPECT_TRUE(Sees("ButtonTabGift")) << "the player can still look for new friends";
}

TEST_F(FriendTest, AFriendsMenuClosesWhenTheListChanges) {
    Open();
    BefriendBob();
    Tap("ButtonFriends");
    const std::string card = ProjectUtils::GetShortStringID(BobsId());
    Until("Bob's card", [&] { return Sees(card); });
    Wait(1);
    Tap(card);
    EXPECT_TRUE(Sees("ButtonVisitFriend"));
    FriendUtils::AddRequest(Player().Friends->Active.begin()->first);  // a neighbour of a higher level comes first
    UntilAnswered();
    Wait(1);
    EXPECT_EQ(Player().Friends->List.size(), 2);
    EXPECT_FALSE(Sees("ButtonVisitFriend"));
}

TEST_F(FriendTest, NothingOpensByItselfWhileThePlayerUsesTheRowOfFriends) {
    Open();
    const std::string other = ProjectUtils::GetShortStringID(MakeFriend());
    Tap("ButtonFriends");
    Until("the cards", [&] { return Sees("ButtonTabGift"); });
    DialogSystem::ToQueue("DialogAchieves");
    for (int i = 0; i < 4; ++i) {
        Tap(other);
        Wait(3);
        EXPECT_FALSE(DialogSystem::IsOpen("DialogAchieves"));
    }
    Until("the queued window", [] { return DialogSystem::IsOpen("DialogAchieves"); }, 30);
}

TEST_F(FriendTest, MessagesOfANewFriendAppearAtOnce) {
    Open();
    MakeFriend();
    Bob().Send(Requests::FriendsAddRequest{1013});
    Bob().Send(Requests::MessagesSendMessage{.Sticker = "sticker_3"});
    Bob().Send(Requests::FriendsAddRequest{Player().ShortUid});
    FriendUtils::AddRequest(BobsId());
    UntilAnswered();
    Tap("ButtonFriends");
    Until("Bob's earlier message", [&] {
        return std::ranges::any_of(MessageUtils::ChatMessages, [&](const auto& said) { return said->ShortUid == BobsId(); });
    });
}

TEST_F(FriendTest, AMessageDuringAVisitIsNewsAtHome) {
    Open();
    const std::int64_t other = MakeFriend();
    BefriendBob();
    Visit(other);
    Bob().Send(Requests::MessagesSendMessage{.Sticker = "sticker_3"});
    Wait(10);
    for (int i = 0; i < 2; ++i) Tap("ButtonFriends"), Wait(1);  // the row has no chat during a visit
    GoHome();
    Until("the news", MessageUtils::IsNewMessage);
}

TEST_F(FriendTest, TheRowMakesRoomForABuildingsPanel) {
    Open();
    MakeFriend();
    Tap("ButtonFriends");
    Until("the cards", [&] { return Sees("ButtonTabGift"); });
    Find("field");
    Tap("field");
    Until("the field's panel", [] { return PanelSystem::OpenedCount() > 0; });
    Until("the row to close", [&] { return !Sees("ButtonTabGift"); });
    EXPECT_GT(PanelSystem::OpenedCount(), 0);
}

TEST_F(FriendTest, ALateAnswerClosesNothingThatWasOpenedMeanwhile) {
    Open();
    MakeFriend();
    Wait(5);  // after this time the lists are asked for again
    Find("field");
    isCutOff = true;
    Tap("ButtonFriends");
    Tap("field");
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_GT(PanelSystem::OpenedCount(), 0);

    Tap("ButtonFriends");
    Until("the chat", [&] { return Sees("ButtonAsk"); });
    Tap("ButtonAsk");
    Tap("TabSilo");
    Tap("wheat");
    isCutOff = true;
    Tap("ButtonRequest");
    Key("Escape");
    Wait(1);
    Tap("ButtonAsk");
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogRequestFriendProduct"));
}

TEST_F(FriendTest, TheThanksForAPresentOpenOnlyInTheShop) {
    Open();
    Visit(MakeFriend());
    Wait(1);
    Tap("ButtonShop");
    isCutOff = true;
    Tap("flower_bed/BuyButton");
    Tap("ButtonOk");
    Wait(1);
    Tap("ButtonClose");
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_EQ(Amount("ruby"), 7);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogInfo"));
}

TEST_F(FriendTest, GoodsFromFriendsAreCountedOnce) {
    Open();
    BefriendBob();
    Tap("ButtonFriends");
    Until("the chat", [&] { return Sees("ButtonStickers"); });
    MessageUtils::SendMessage(Consum{"wheat", 3}, false, {}, {}, {}, {});
    Until("the request", [] { return MessageUtils::ChatMessages.size() == 1; });
    Bob().Send(Requests::MessagesShare{MessageUtils::ChatMessages[0]->Id});
    MessageUtils::ClearAllMessages();  // as after a visit
    MessageUtils::GetMessages();
    MessageUtils::GetGiftMails();
    Until("the letter", [] { return Player().GiftMails.size() == 1; });
    MessageUtils::GetGiftFromMail(Player().GiftMails[0], {}, {});
    UntilAnswered();
    const auto& asked = *MessageUtils::ChatMessages.at(0)->Message.Consum;
    EXPECT_EQ(asked.Amount - asked.SharedAmount, 2);
}

TEST_F(FriendTest, ALateAnswerRemovesOnlyTheLetterThatWasTaken) {
    Open();
    Bob();
    for (const char* present : {"flower_bed", "haystack"}) Bob().Send(Requests::BuildBuyForFriend{Player().ShortUid, present});
    MessageUtils::GetGiftMails();
    Until("the letters", [] { return Player().GiftMails.size() == 2; });
    Tap("ButtonGiftMail");
    isCutOff = true;
    Tap("ButtonTake");
    Key("Escape");  // goes on to the next letter meanwhile
    Wait(1);
    EXPECT_TRUE(Sees("DialogGiftMail/ButtonTake"));
    Key("Escape");
    Wait(1);
    Tap("ButtonGiftMail");
    Tap("ButtonTake");  // the first letter again, for which the answer is still missing
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_TRUE(Sees("DialogGiftMail/ButtonTake")) << "the second letter is still there";
    EXPECT_EQ(Game::Here()->GameMode, GameMode::Normal) << "and its present has not been placed";
    Key("Escape");
    Until("the end of the letters", [] { return !DialogSystem::IsOpen("DialogGiftMail"); });
}

TEST_F(FriendTest, LettersOpenAtTheFirstTapAfterAPresentWasPlaced) {
    Open();
    Bob();
    for (const char* present : {"flower_bed", "haystack"}) Bob().Send(Requests::BuildBuyForFriend{Player().ShortUid, present});
    MessageUtils::GetGiftMails();
    Until("the letters", [] { return Player().GiftMails.size() == 2; });
    Tap("ButtonGiftMail");
    Wait(1);
    Key("Escape");  // the first letter can wait
    Wait(1);
    Tap("ButtonTake");
    Until("the haystack on the cursor", [] { return bool(Game::Here()->MovedBuilding); });
    Wait(1);
    Tap("ButtonOK");
    Until("the haystack",
          [] { return BuildingUtils::GetBuildingByType("haystack") && Game::Here()->GameMode == GameMode::Normal; });
    UntilAnswered();
    Wait(1);
    Tap("ButtonGiftMail");
    Wait(1);
    EXPECT_TRUE(Sees("DialogGiftMail/ButtonTake"));
}

TEST_F(FriendTest, AFriendRequestIsNewsOnce) {
    Open();
    Bob().Send(Requests::FriendsAddRequest{Player().ShortUid});
    Until("the news", [] { return FriendUtils::IsNewRequest; });
    Tap("ButtonFriends");
    Tap("ButtonDialogAddFriend");
    Until("Bob's request", [&] { return Sees("ButtonDismiss"); });
    Tap("ButtonClose");
    Wait(1);
    Reopen();
    Until("farm");
    Wait(1);
    EXPECT_FALSE(Player().Friends->Incoming.empty());
    EXPECT_FALSE(FriendUtils::IsNewRequest);
}

TEST_F(FriendTest, ARequestOfANeighbourOnANewDayIsNews) {
    Open();
    FriendUtils::GetFriends([] { FriendUtils::RemoveRequest(Player().Friends->Incoming.begin()->first); });
    Until("the end of the first request", [] { return Player().Friends->Incoming.empty(); });
    Wait(1);  // until the game has noted today
    FriendUtils::IsNewRequest = false;
    SkipTime(kDay);
    Until("the news", [] { return FriendUtils::IsNewRequest; });
}

// Such numbers come from another server, or from one that was restored from a backup.
TEST_F(FriendTest, NewsWithLowerNumbersThanBeforeIsShown) {
    Open();
    const std::int64_t me = Player().ShortUid;
    DataStoreManager::Remember([](auto& data) { data.LastChatMessageIdValue = data.LastFriendRequestExpireValue = 1LL << 40; });
    BefriendBob();
    Bob().Send(Requests::MessagesSendMessage{.Consum = {{"wheat", 1}}});
    Reopen();
    Until("farm");
    Tap("ButtonFriends");
    Until("the chat", [&] { return Sees("ButtonAsk"); });
    Tap("ButtonDialogAddFriend");
    Wait(1);
    Tap("ButtonClose");
    Wait(1);
    Bob().Send(Requests::MessagesSendMessage{.Consum = {{"wheat", 1}}});
    Until("Bob's request for wheat", MessageUtils::IsNewMessage);
    Playmate carl(*server, "1234567891");
    Reopen([&] {
        carl.LogIn("gen_abcdefabcdefabcdefabcdefabcdefab", server->Key());
        carl.now = server->Now();
        carl.Send(Requests::FriendsAddRequest{me});
    });
    Until("farm");
    Until("Carl's request", [] { return FriendUtils::IsNewRequest; });
}

TEST_F(FriendTest, FriendRequestsDoNotMoveUnderTheFinger) {
    Open();
    Playmate carl(*server, "1234567891");
    carl.LogIn("gen_abcdefabcdefabcdefabcdefabcdefab", server->Key());  // Carl's number is lower, so this request comes first
    Bob().Send(Requests::FriendsAddRequest{Player().ShortUid});
    carl.now = server->Now();
    Tap("ButtonFriends");
    Tap("ButtonDialogAddFriend");
    const std::string button = ProjectUtils::GetShortStringID(BobsId()) + "/ButtonDismiss";
    Until("Bob's request", [&] { return Sees(button); });
    Wait(1);
    const Vec2 place = PointOf(button);
    carl.Send(Requests::FriendsAddRequest{Player().ShortUid});
    for (int i = 0; i < 20; ++i) {
        Tap("Mine");
        Wait(0.5f);
        EXPECT_EQ(PointOf(button), place);
    }
    EXPECT_EQ(Player().Friends->Incoming.size(), 3);
    Until("the other requests", [&] { return PointOf(button) != place; });
}

TEST_F(FriendTest, ARefusalOnTheWayToAFriendRestartsTheGame) {
    Open();
    Game::Here()->GotoFriend(MakeFriend());
    SendOperation(Requests::SlotsCollect{.Sid = -1});
    Until("the way there", [] { return Session::OnFriendFarm(); });
    Until("the own farm", [&] { return !Session::OnFriendFarm() && Sees("ButtonMoveBuildings"); });
    EXPECT_FALSE(Session::NeedsReset());
}

TEST_F(FriendTest, TheNoticeOfARestartStaysDuringAVisit) {
    Open();
    const std::int64_t other = MakeFriend();
    server->AnnounceRestart(600);
    const auto notice = [&] { return Sees("message_restart/Timer"); };
    Until("the notice", notice);
    Visit(other);
    Until("the notice there", notice);
    GoHome();
    Until("the notice at home", notice);
}

TEST_F(FriendTest, ADoubleTapThatRefusesAPlayerDoesNotAskThem) {
    Open();
    Bob().Send(Requests::FriendsAddRequest{Player().ShortUid});
    FriendUtils::GetFriends();
    UntilAnswered();
    Visit(BobsId());
    Wait(1);
    const Vec2 no = PointOf("ButtonRequestDismiss");  // the button to ask Bob appears in its place
    Tap(no);
    Wait(0.1f);
    Tap(no);
    UntilAnswered();
    EXPECT_FALSE(Player().Friends->Incoming.contains(BobsId()));
    EXPECT_FALSE(Player().Friends->Outgoing.contains(BobsId()));
}

TEST_F(FriendTest, AVisitEndsWhenTheFriendsFarmWasDeleted) {
    Open();
    Bob();
    const std::int64_t bobsId = BobsId();
    Visit(bobsId);
    Wait(1);
    Bob().Send(Requests::PlayerNullMe{});
    Tap("ButtonShop");
    Tap("flower_bed/BuyButton");
    Tap("ButtonOk");
    Until("the news", [&] { return Sees("DialogInfo/ButtonOk"); });
    EXPECT_EQ(TextOf("DialogInfo/Text"), LocalizeManager::Get("friends.noPlayer"));
    Tap("DialogInfo/ButtonOk");
    Until("the own farm", [&] { return !Session::OnFriendFarm() && Sees("ButtonMoveBuildings"); });
    EXPECT_EQ(Amount("ruby"), 9);

    const std::function<void()> ways[] = {[&] { Game::Here()->GotoFriend(bobsId); }, [&] { FriendUtils::AddRequest(bobsId); }};
    for (const auto& way : ways) {
        way();
        Until("the news", [&] { return Sees("DialogInfo/ButtonOk"); });
        Tap("DialogInfo/ButtonOk");
        Wait(1);
        EXPECT_TRUE(Sees("ButtonMoveBuildings"));
    }
    EXPECT_NE(MakeFriend(), bobsId) << "other players can still be asked";
}
