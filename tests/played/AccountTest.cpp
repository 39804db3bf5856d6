#include "PlayedTest.h"
#include "engine/Files.h"
#include "engine/ui/Image.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "platform/AppStoreClient.h"
#include "server/GameServer.h"

namespace {

struct AccountTest : PlayedTest {
    void OpenOptions() {
        if (!CanTouch("ButtonOptions")) Tap("ButtonSideMenu");
        Tap("ButtonOptions");
        Until("DialogOptions", [] { return DialogSystem::IsOpen("DialogOptions"); });
    }
};

}  // namespace

TEST_F(AccountTest, SettingsApplyAtOnceAndTheNewNameIsKept) {
    EnterFarm();
    OpenOptions();
    EXPECT_FALSE(Sees("ButtonAdmin"));  // only developers see it
    Tap("Music");
    EXPECT_FALSE(DataStoreManager::Instance().Options().Music);
    Tap("de");
    EXPECT_EQ(LocalizeManager::Instance().CurrentLanguage(), ELanguage::DE);
    EXPECT_FALSE(Sees("ButtonWhriteVK"));
    Tap("ru");
    EXPECT_TRUE(Sees("ButtonWhriteVK"));
    Tap("en");
    Tap("ButtonChangeName");
    Tap("GuestID");
    Tap("ButtonApply");
    Until("the new name", [] { return !Player().Name.empty() && !DialogSystem::IsOpen("DialogNames"); });
    EXPECT_EQ(TextOf("UserName"), Player().Name);
    Tap("ButtonChangeAvatar");
    Tap("gp");
    Tap("ButtonApply");

    Reopen();
    Until("farm");
    OpenOptions();
    EXPECT_EQ(TextOf("UserName"), Player().Name);
    EXPECT_EQ(DialogSystem::Get("DialogOptions")->Host().Need<Image>("UserAvatar").Sprite().Id(), "stickers/gp");
}

TEST_F(AccountTest, AGuestWhoSignsInKeepsTheFarm) {
    EnterFarm();
    const std::int64_t farm = Player().ShortUid;
    const std::string guest = Global::Instance()->UserID();
    DataStoreManager::Instance().Data()->WatchedSales = {"starter"};
    OpenOptions();
    Tap("ButtonLoginGP");
    Tap("ButtonYes");
    Until("the account", [] { return Global::Instance()->EnterEngine == Global::LoginEngine::Store; });
    Until("farm");
    EXPECT_EQ(Player().ShortUid, farm);
    EXPECT_FALSE(server->PlayerOf(guest));
    EXPECT_EQ(DataStoreManager::Instance().Data()->WatchedSales, std::vector<std::string>{"starter"});
    OpenOptions();
    EXPECT_FALSE(Sees("ButtonLoginGP"));
    Tap("ButtonChangeName");
    EXPECT_TRUE(Sees("DialogNames/Store"));
    EXPECT_FALSE(Sees("DialogNames/Facebook")) << "it would offer the name of the account a second time";
    Tap("GuestID");
    Tap("ButtonApply");
    Until("the window to close", [] { return !DialogSystem::IsOpen("DialogNames"); });
    Tap("ButtonChangeName");
    const Object& chosen = DialogSystem::Get("DialogNames")->Host().Need("GuestID").Need("BorderActive");
    EXPECT_TRUE(chosen.ActiveSelf()) << "the player's present name is marked";
}

TEST_F(AccountTest, OffersNoNameThatTheServerRefuses) {
    Files::Write(Files::Data("account.json"), R"({"id": "anna", "name": "Anna <3"})");
    EnterFarm();
    OpenOptions();
    Tap("ButtonChangeName");
    EXPECT_TRUE(Sees("DialogNames/GuestID"));
    EXPECT_FALSE(Sees("DialogNames/Store"));
}

TEST_F(AccountTest, AGuestMayChooseTheFarmOfTheAccount) {
    Files::Write(Files::Data("account.json"), R"({"id": "anna", "name": "Anna"})");
    EnterFarm();
    const std::int64_t annas = Player().ShortUid;

    const TempFolder otherDevice;
    World::Clear();
    Files::SetDataFolder(otherDevice.Path);
    Files::Write(Files::Data("ProjectData.json"), R"({"SKey": "test"})");
    Reopen();
    Until("farm");
    const std::int64_t guests = Player().ShortUid;
    EXPECT_NE(guests, annas);
    Files::Write(Files::Data("account.json"), R"({"id": "anna", "name": "Anna"})");
    OpenOptions();
    Tap("ButtonChangeAvatar");
    Tap("gp");
    Tap("ButtonApply");
    Tap("ButtonLoginGP");
    Tap("ButtonYes");
    Tap("ButtonOk");  // chooses the account's farm
    Until("farm");
    Until("Anna's farm", [&] { return Global::Instance()->IsAuth && Player().ShortUid == annas; });
    EXPECT_EQ(UIUtils::AvatarOf(annas), "stickers/default");

    Reopen(AppStoreClient::SignOut);
    Until("farm");
    EXPECT_EQ(Player().ShortUid, guests) << "the guest's farm is still there";
    EXPECT_EQ(UIUtils::AvatarOf(guests), "stickers/gp");
}

TEST_F(AccountTest, OnlyTheRightWordDeletesTheFarm) {
    bool ended = false;
    App::WantsToQuit.Listen(*this, [&ended](bool& allowed) {
        ended = true;
        allowed = false;  // the test goes on without quitting
    });
    EnterFarm();
    const std::string guest = Global::Instance()->UserID();
    OpenOptions();
    Tap("ButtonAboutGame");
    Tap("ButtonAccountDelete");
    Tap("ButtonOk");
    Tap("InputId");
    Type("goodbye");
    Tap("ButtonOk");
    Wait(1);
    ASSERT_TRUE(server->PlayerOf(guest));
    Tap("InputId");
    for (int letter = 0; letter < 7; ++letter) Key("backspace");
    Type("GOODBYE");
    Tap("ButtonOk");
    Until("the game to quit", [&ended] { return ended; });
    EXPECT_FALSE(server->PlayerOf(guest));

    Reopen();
    Until("farm");
    EXPECT_NE(Global::Instance()->UserID(), guest);
    EXPECT_EQ(Player().Level, 1);
}
