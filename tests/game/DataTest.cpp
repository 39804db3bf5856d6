#include "FarmTest.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/StaticData.h"
#include "game/core/SupportManager.h"
#include "platform/EventFile.h"
#include "records/Slots.h"

namespace {

struct DataTest : GameTest {
    void LogIn(const std::string& user) {
        Global::Instance()->localUser.id = user;
        Global::Instance()->IsLoggedIn = true;
    }
    static DataStoreManager& Store() { return DataStoreManager::Instance(); }
    // As if the program had been killed and started again.
    void Restart() {
        World::Clear();
        ProgramRun::BeginAnew();
        Files::SetDataFolder(folder.Path);
    }
};

}  // namespace

TEST_F(DataTest, ThePlayersDocumentIsWrittenOnceFiveSecondsAfterTheLastChange) {
    EXPECT_EQ(Store().Data(), nullptr) << "nobody has logged in yet";
    LogIn("ann");
    for (int i = 1; i <= 3; ++i) {
        Store().Data()->eggProduce = i;
        Store().DataSave();
        Pass(2);
    }
    EXPECT_FALSE(Preferences::Has("SaveData [ann]"));
    Pass(3.1);
    EXPECT_NE(Preferences::Get("SaveData [ann]").find("\"eggProduce\":3"), std::string::npos);
}

TEST_F(DataTest, EachFarmOfAPlayerHasItsOwnDocument) {
    LogIn("ann");
    Store().Data()->eggProduce = 1;  // saved by a version that had one document for all farms
    constexpr std::pair<const char*, int> kWay[] = {{"home", 1}, {"a friend's server", 0}, {"home", 1}, {"a friend's server", 2}};
    for (const auto& [farm, known] : kWay) {
        Store().SwitchToFarm(farm);
        EXPECT_EQ(Store().Data()->eggProduce, known) << farm;
        if (known == 0) Store().Data()->eggProduce = 2;
        Restart();
        LogIn("ann");
    }
}

TEST_F(DataTest, AFarmFindsItsDocumentAlsoWhenItsPlayerHasGotAnAccount) {
    const auto visit = [this](const char* user, const char* farm) {
        Restart();
        LogIn(user);
        Store().SwitchToFarm(farm);
        return Store().Data();
    };
    visit("acc", "of the account, elsewhere")->eggProduce = 3;
    visit("gen_1", "home")->eggProduce = 1;
    visit("gen_1", "a friend's server")->eggProduce = 2;
    Restart();
    LogIn("gen_1");
    Store().MoveDocument("gen_1", "acc");  // the guest signs in at home before the farm has opened
    EXPECT_EQ(visit("acc", "home")->eggProduce, 1);
    EXPECT_EQ(visit("gen_1", "a friend's server")->eggProduce, 2) << "on that server the player is still the guest";
    EXPECT_EQ(visit("acc", "of the account, elsewhere")->eggProduce, 3);
    Store().ClearOnInit();
    Store().Data()->eggProduce = 4;
    EXPECT_EQ(visit("acc", "somewhere new")->eggProduce, 0) << "only the document of the server that asked for it was cleared";
}

TEST_F(DataTest, EachPlayerKeepsADocumentAndAGuestsMovesToTheAccount) {
    LogIn("gen_1");
    Store().Data()->eggProduce = 1;
    LogIn("bob");
    EXPECT_EQ(Store().Data()->eggProduce, 0);
    LogIn("gen_1");
    EXPECT_EQ(Store().Data()->eggProduce, 1);
    Store().MoveDocument("gen_1", "acc");
    LogIn("acc");
    EXPECT_EQ(Store().Data()->eggProduce, 1);
    EXPECT_FALSE(Preferences::Has("SaveData [gen_1]"));
}

TEST_F(DataTest, OptionsSurviveAKillAndABrokenDocumentKeepsTheGuest) {
    EXPECT_TRUE(Store().IsNewOptions());
    Store().Options().GuestID = "gen_77";
    Store().Options().Music = false;
    Store().OptionsSave();
    Restart();
    EXPECT_FALSE(Store().Options().Music);

    const std::string whole = Preferences::Get("SaveOptions");
    Preferences::Set("SaveOptions", whole.substr(0, whole.size() - 5));
    Preferences::Flush();
    Restart();
    EXPECT_EQ(Store().Options().GuestID, "gen_77");
    EXPECT_TRUE(Store().Options().Music) << "the rest begins anew";
    EXPECT_TRUE(Preferences::Has("SaveOptions.broken"));
}

TEST_F(DataTest, EachGroupKeepsItsConfiguration) {
    const std::string document = R"({"buildDatas": [{"id": "barn"}]})";
    StaticData::SaveToDisk("first", document, "1");
    StaticData::SaveToDisk("second", document + " ", "2");
    std::string error;
    const auto first = StaticData::LoadFromDisk("first", error);
    ASSERT_TRUE(first) << error;
    EXPECT_EQ(first->Group, "first") << "also when the document doesn't name it";
    EXPECT_EQ(StaticData::CacheTag("first"), "1");
}

TEST_F(DataTest, TheDeviceClockDoesNotMoveTheServersTime) {
    Global& global = *Global::Instance();
    EXPECT_EQ(global.Time(), 0);
    global.SetupMyTime(1000);
    Pass(10);
    EXPECT_EQ(global.Time(), 1010);
    global.SetupUpdateTime(5000, true);
    EXPECT_EQ(global.Time(), 5000);
    EXPECT_EQ(global.MyTime(), 1010);
    global.SetupUpdateTime(0, false);
    EXPECT_EQ(global.Time(), 1010);
    Pass(40);
    global.Time();
    EXPECT_TRUE(Logged("Inactive interval is 40s"));
}

TEST_F(DataTest, TextsFillTheirPlacesByTheRulesOfTheLanguage) {
    auto& texts = LocalizeManager::Instance();
    auto form = [&](const std::string& value) {
        return LocalizeManager::Get("gp.choice.text", {{"name", value}}).find(value) != std::string::npos;
    };
    texts.SetLanguage("de");
    EXPECT_EQ(LocalizeManager::Get("date.m"), "min");
    EXPECT_TRUE(form("Ann"));
    EXPECT_EQ(LocalizeManager::Get("no.such.key"), "no.such.key");
    EXPECT_EQ(LocalizeManager::GetOrEmpty("no.such.key"), "");
    Global::Instance()->Static = Net::Static::Load(R"({"locDatas": [{"key": "builds.well.hint"}]})");
    EXPECT_EQ(LocalizeManager::GetOrEmpty("builds.well.hint"), "") << "the table has the key, but no text";
    Global::Instance()->Static = Net::Static::Load(R"({"locDatas": [{"key": "hello", "en": "Hello r[name]"}]})");
    EXPECT_EQ(LocalizeManager::Get("hello", {{"name", "Ann"}}), "Hello Ann") << "a text without a translation";

    for (const ELanguage chosen : {ELanguage::DE, ELanguage::JP}) {
        LocalizeManager::Instance().SetLanguage(chosen);
        Restart();
        EXPECT_EQ(LocalizeManager::Instance().CurrentLanguage(), chosen);
    }
    Options::Current().Language = "fr";
    Restart();
    EXPECT_EQ(LocalizeManager::Instance().CurrentLanguage(), ELanguage::FR);
    Options::Current().Language = "";
}

TEST_F(DataTest, SpansOfTimeShowTheirTwoLargestUnits) {
    LocalizeManager::Instance().SetLanguage("en");
    struct Case {
        std::int64_t seconds;
        bool zeros;
        const char* text;
    };
    for (const Case& one : {Case{2 * 86400 + 5 * 3600, false, "2d. 5h."},
                            {2 * 86400 + 420, false, "2d. 7m."},
                            {3 * 3600, true, "3h. 0m."},
                            {45, false, "45s."},
                            {0, false, "0s."}})
        EXPECT_EQ(ProjectUtils::ParseTimeGood(one.seconds, one.zeros), one.text);
}

TEST_F(DataTest, EventFilesOfStandInsAreCutAtTheirStart) {
    WriteEvent("analytics", "the first");
    Files::Write(EventFileOf("analytics"), std::string(3 << 20, 'a') + "\n" + std::string(1000, 'b') + "\n");
    WriteEvent("analytics", "the last");
    const std::string left = Files::Read(EventFileOf("analytics")).value();
    EXPECT_TRUE(left.starts_with("...\nbbb")) << left.substr(0, 100);
    EXPECT_TRUE(left.ends_with(" the last\n"));
}

TEST_F(DataTest, TheSupportLogIsCutAtItsStartAndHoldsNoLogin) {
    Files::Write(Files::Data("last.data"), std::string(520000, 'a') + "\nlast line\n");
    auto& support = *SupportManager::Instance();
    support.Init();
    EXPECT_EQ(Files::Read(Files::Data("last.data")), "...\nlast line\n");
    LogLine(LogLevel::Warning, std::string(5000, 'x'));
    support.SaveLogs();
    const std::string written = Files::Read(Files::Data("last.data")).value();
    const auto entry = written.find("[WARNING]\t\txxx");
    ASSERT_NE(entry, std::string::npos);
    EXPECT_EQ(written[entry - 5], ':') << "the UTC offset of the device is written like +03:00";
    EXPECT_NE(written.find("x ... [TRUNCATED] ...\n"), std::string::npos);

    auto& options = DataStoreManager::Instance().Options();
    const std::string guest = options.GuestID = options.GuestIDBeforeSignIn = options.DeviceGuestID = "gen_0123456789abcdef";
    options.OtherServers["farm.example.org"].GuestID = guest;
    support.GZipLogs();
    ASSERT_EQ(std::system(("gzip -dc < " + Files::Data("send.data") + " > " + Files::Data("sent")).c_str()), 0);
    const std::string sent = Files::Read(Files::Data("sent")).value();
    for (const char* part : {"  SYSTEM INFO  ", "Battery: ", "Vibration: ", "Graphics: ", "maxTextureSize = ", "\"SoundFX\":true",
                             " LAST LOGS ", "last line\n"})
        EXPECT_NE(sent.find(part), std::string::npos) << part;
    EXPECT_EQ(sent.find(guest), std::string::npos);
    EXPECT_EQ(options.GuestID, guest);
}

TEST_F(FarmTest, AVisitorIsWarnedOfTheirOwnLastCrop) {
    Global& global = *Global::Instance();
    const auto growing = std::make_shared<Net::AuthResponse::PlayerSlot>();
    growing->Pid = "wheat";
    global.FullData->Player = global.FriendProfile = std::make_shared<Net::AuthResponse::Player>();
    global.IsFriendFarm = true;
    ProjectUtils::AddConsum("wheat", 1);
    std::vector<std::string> warned;
    Inventory::Windows::LastCrop = [&](const std::vector<std::string>& crops, const auto&) { warned = crops; };
    global.FriendProfile->Slots = {growing};
    ProjectUtils::IsSpentLastProduct({{"wheat", 1}}, {});
    EXPECT_EQ(std::exchange(warned, {}), std::vector<std::string>{"wheat"}) << "only the friend has sown it";
    player.Slots = {growing};
    ProjectUtils::IsSpentLastProduct({{"wheat", 1}}, {});
    EXPECT_TRUE(warned.empty());
    Inventory::Windows::LastCrop = {};
}

TEST_F(FarmTest, TheShopLeavesOutWhatThisGameHasNoPictureOf) {
    Global& global = *Global::Instance();
    global.Static =
        Net::Static::Load(R"({"buildDatas": [{"id": "of_next_year", "group": "decor"}, {"id": "lantern", "group": "decor"}]})");
    EXPECT_EQ(global.AllDecorBuildIDs(), std::vector<std::string>{"lantern"});
}

TEST_F(FarmTest, CountedThingsTakeTheFormOfTheirNumber) {
    struct Case {
        const char *language, *count, *text;
    };
    for (const Case& one : {Case{"en", "0", "0 pieces"},
                            {"en", "1", "1 piece"},
                            {"en", "3", "3 pieces"},
                            {"fr", "0", "0 pièce"},
                            {"ru", "21", "21 штука"},
                            {"ru", "12", "12 штук"}}) {
        LocalizeManager::Instance().SetLanguage(one.language);
        EXPECT_EQ(LocalizeManager::Get("sale.thing", {{"thing", one.count}}), one.text);
    }
}
