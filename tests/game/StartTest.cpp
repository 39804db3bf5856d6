#include "GameTest.h"
#include "engine/App.h"
#include "engine/Moments.h"
#include "engine/Play.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/core/Global.h"
#include "game/core/LocalServer.h"
#include "game/core/SupportManager.h"
#include "game/data/DataStoreManager.h"
#include "game/farm/StartGame.h"
#include "platform/AppStoreClient.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "server/GameServer.h"

namespace {

// The whole game from its start, against a real server.
struct StartTest : GameTest {
    StartTest() {
        Moments::Clear();
        Options::Current().SkipIntro = true;
        App::Open({.Offscreen = true, .Width = 720, .Height = 405});
        Sprites::Open(PLOWMERE_BUILD "/sprites");
        Templates::Open(Files::Content("templates"));
        play.Patience = 5;
    }
    ~StartTest() override {
        World::Clear();
        App::Close();
        Moments::Clear();
        Http::Close();   // else the server waits for it
    }
    void OpenServer(int port = 0) {
        server = std::make_unique<GameServer>(ServerOptions{.Content = PLOWMERE_CONTENT, .Data = serverFolder.Path, .Key = "test", .Port = port});
        Options::Current().Server = "127.0.0.1:" + std::to_string(server->Port());
        Files::Write(Files::Data("ProjectData.json"), R"({"SKey": "test"})");
    }
    void Start() { StartGame(); }
    void ReachFarm() { play.Until("farm", 60); }
    // As if the player had closed the game and opened it again.
    void Restart() {
        World::Clear();
        Moments::Clear();
        ProgramRun::BeginAnew();
        Files::Remove(Files::Data("last.data"));
        Start();
    }
    // What went into the support log since the start.
    std::string Told() {
        SupportManager::Instance()->SaveLogs();
        return Files::Read(Files::Data("last.data")).value_or("");
    }
    bool Told(std::string_view text) { return Told().find(text) != std::string::npos; }
    static DataStoreManager::SaveOptions& Saved() { return DataStoreManager::Instance().Options(); }
    static std::string Farm() { return Global::Instance()->MyProfile->Id; }

    Play play;
    TempFolder serverFolder;
    std::unique_ptr<GameServer> server;
};

}  // namespace

TEST_F(StartTest, ReachesTheFarmFromNothingAndDownloadsOnlyOnce) {
    OpenServer();
    Start();
    ReachFarm();
    EXPECT_EQ(Saved().GuestID.size(), 36u);
    EXPECT_TRUE(Saved().GuestID.starts_with("gen_"));
    EXPECT_TRUE(Told("Loading new 'static data'"));
    EXPECT_FALSE(Told(Saved().GuestID));
    const std::string farm = Farm();

    Restart();
    ReachFarm();
    EXPECT_EQ(Farm(), farm);
    EXPECT_FALSE(Told("Loading new 'static data'"));

    // A document that was cut short is fetched anew.
    for (const std::string& name : Files::List(folder.Path))
        if (name.ends_with(".data") && name.starts_with("static"))
            Files::Write(folder.Path + "/" + name, Files::Read(folder.Path + "/" + name)->substr(0, 1000));
    Restart();
    ReachFarm();
    EXPECT_TRUE(Told("Loading new 'static data'"));
    EXPECT_GT(Global::Instance()->Static->BuildDatas.size(), 10u);
}

TEST_F(StartTest, WaitsForAServerThatComesLater) {
    OpenServer();
    const int port = server->Port();
    server.reset();
    Start();
    play.Wait(20);
    EXPECT_EQ(play.TextOf("LoadingText"), "You have some kind of error with the internet :(");
    OpenServer(port);
    ReachFarm();
}

TEST_F(StartTest, AGuestWhoSignsInKeepsHisFarm) {
    OpenServer();
    Start();
    ReachFarm();
    const std::string farm = Farm(), guest = Saved().GuestID;
    Saved().EnterCounter = 9;   // the mark of a wish to sign in
    DataStoreManager::Instance().OptionsSave();
    Restart();
    ReachFarm();
    EXPECT_EQ(Farm(), farm);
    EXPECT_EQ(Saved().GuestID, "");
    EXPECT_EQ(Saved().LastStoreID, Global::Instance()->UserID());

    // On the same device somebody plays as a guest again; the account's farm is asked for.
    Saved().GuestID = "";
    Saved().LastStoreID = "";
    AppStoreClient::SignOut();
    Restart();
    ReachFarm();
    EXPECT_NE(Farm(), farm);
    Saved().EnterCounter = 9;
    DataStoreManager::Instance().OptionsSave();
    Restart();
    play.Tap("ButtonFirst");
    ReachFarm();
    EXPECT_EQ(Farm(), farm);
}

TEST_F(StartTest, MaintenanceIsToldAndTheWayBeginsAnew) {
    OpenServer();
    server->SetMaintenance(true);
    Start();
    play.Until("ButtonFirst");
    server->SetMaintenance(false);
    play.Tap("ButtonFirst");
    ReachFarm();
}

TEST_F(StartTest, ANewDayIsAskedForOnceAndAnsweredOnce) {
    OpenServer();
    Start();
    ReachFarm();
    Global& global = *Global::Instance();
    play.Wait(2);   // the day must be known before it can turn
    const auto day = global.MyProfile->Service.VisitDay;
    const auto toMidnight = global.TimeNextDayBegin() - global.Time();
    server->SkipTime(toMidnight + 60);
    global.SetupMyTime(global.Time() + toMidnight);
    play.Wait(10);
    EXPECT_EQ(global.MyProfile->Service.VisitDay, day + 1);
    std::size_t asked = 0;
    const std::string told = Told();
    constexpr std::string_view kSent = "\"method\":\"player.updateCountersAndTimers\"";
    for (auto at = told.find(kSent); at != told.npos; at = told.find(kSent, at + 1)) ++asked;
    EXPECT_EQ(asked, 1u);
    EXPECT_EQ(server->PlayerOf()->Service.VisitDay, day + 1);
}
