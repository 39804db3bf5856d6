#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <regex>

#include "PlayedTest.h"
#include "SlowLine.h"
#include "app/InsideServer.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Moments.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/LocalServer.h"
#include "game/core/SupportManager.h"
#include "game/farm/StartGame.h"
#include "game/net/Operation.h"
#include "game/net/PlayerUtils.h"
#include "platform/AppStoreClient.h"
#include "platform/EventFile.h"
#include "records/Errors.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "web/WebServer.h"

namespace {

struct StartTest : PlayedTest {
    StartTest() { Patience = 5; }
    // Starts the game again with an empty support log.
    void Restart() {
        Files::Remove(Files::Data("last.data"));
        Reopen();
    }
    // The support log since the last Restart.
    std::string Told() {
        SupportManager::Instance()->SaveLogs();
        return Files::Read(Files::Data("last.data")).value_or("");
    }
    bool Told(std::string_view text) { return Told().find(text) != std::string::npos; }
    // Whether this text has been sent to the analytics service.
    static bool Reported(std::string_view text) {
        return Files::Read(EventFileOf("analytics")).value_or("").find(text) != std::string::npos;
    }
    static DataStoreManager::SaveOptions& Saved() { return DataStoreManager::Instance().Options(); }
    static std::string Farm() { return Player().Id; }
};

// Keeps the port of a stopped server: connections are refused, and no other program can take the port meanwhile.
struct KeptPort {
    explicit KeptPort(int port) {
        constexpr int kYes = 1;
        setsockopt(line, SOL_SOCKET, SO_REUSEADDR, &kYes, sizeof kYes);
        const sockaddr_in address{
            .sin_family = AF_INET, .sin_port = htons(std::uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        EXPECT_EQ(bind(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    ~KeptPort() { close(line); }
    KeptPort(const KeptPort&) = delete;
    const int line = socket(AF_INET, SOCK_STREAM, 0);
};

}  // namespace

TEST_F(StartTest, ReachesTheFarmFromNothingAndDownloadsOnlyOnce) {
    OpenServer();
    EnterFarm();
    EXPECT_EQ(Saved().GuestID.size(), 36u);
    EXPECT_TRUE(Saved().GuestID.starts_with("gen_"));
    EXPECT_TRUE(Told("Loading new 'static data'"));
    EXPECT_FALSE(Told(Saved().GuestID));
    EXPECT_TRUE(Reported("[Customer ID = " + Player().Uid + "]"));
    const std::string farm = Farm();

    Restart();
    Until("farm");
    EXPECT_EQ(Farm(), farm);
    EXPECT_FALSE(Told("Loading new 'static data'"));

    // A truncated configuration is downloaded again.
    for (const std::string& name : Files::List(folder.Path))
        if (name.ends_with(".data") && name.starts_with("static"))
            Files::Write(folder.Path + "/" + name, Files::Read(folder.Path + "/" + name)->substr(0, 1000));
    Restart();
    Until("farm");
    EXPECT_TRUE(Told("Loading new 'static data'"));
    EXPECT_GT(Session::Config()->BuildDatas.size(), 10u);
}

TEST_F(StartTest, WaitsForAServerThatComesLater) {
    OpenServer();
    const int port = Port();
    Options::Current().Server = "127.0.0.1:" + std::to_string(port);
    web.reset();
    const KeptPort kept(port);
    StartGame();
    Wait(20);
    EXPECT_EQ(TextOf("LoadingText"), "You have some kind of error with the internet :(");
    OpenServer(port);
    Until("farm");
}

TEST_F(StartTest, AGuestWhoHasToWaitIsToldSo) {
    OpenServer();
    SlowLine line(Port());
    line.Refuses = ErrorConsts::TOO_MANY_GUESTS;
    StartGame();
    Wait(20);
    EXPECT_TRUE(TextOf("LoadingText").starts_with("Many new farmers"));
    line.Refuses = 0;
    Until("farm");
}

TEST_F(StartTest, TheServerInsideTheGameOpensOnceThereIsRoom) {
    std::atomic<bool> room = false;
    Http::AnswerInside(kInside, [&](const HttpRequest& request) { return AnswerInside(*server, request); });
    LocalServer::Start = [&](const std::string&) {
        if (!room) throw std::runtime_error("the disk is full");
        server = std::make_unique<GameServer>(ServerOptions{.Content = ContentFolder()});
        return server->Key();
    };
    StartGame();
    Wait(5);
    EXPECT_TRUE(TextOf("LoadingText").starts_with("Your farm can’t be opened."));
    room = true;
    Until("farm");
    ExpectTheServerAgrees();
    LocalServer::Start = {};
    LocalServer::IsPlayedAt = false;
    LocalServer::IsOpen = false;
    Options::Current().Server = LocalServer::kAddress;
}

TEST_F(StartTest, AnEmptyConfigurationIsAskedForAgain) {
    OpenServer();
    SlowLine line(Port());
    line.EmptyConfigurations = {200, 304};
    EnterFarm();
    EXPECT_GT(Session::Config()->BuildDatas.size(), 10u);
}

TEST_F(StartTest, AConfigurationWithoutATagIsFetchedAtEachLogin) {
    OpenServer();
    std::atomic<int> fetched = 0;
    Http::AnswerInside(kInside, [&](const HttpRequest& request) {
        fetched += request.Url.find("/static") != request.Url.npos;
        HttpAnswer answer = AnswerInside(*server, request);
        answer.Body = std::regex_replace(answer.Body, std::regex(R"("cache":"\d+")"), R"("cache":"")");
        return answer;
    });
    EnterFarm();
    Restart();
    Until("farm");
    EXPECT_EQ(fetched, 2) << "it may be another one by now";
}

TEST_F(StartTest, AGuestWhoSignsInKeepsTheFarm) {
    OpenServer();
    EnterFarm();
    const std::string farm = Farm();
    Saved().EnterCounter = DataStoreManager::SaveOptions::kAskedToSignIn;
    DataStoreManager::Instance().OptionsSave();
    Restart();
    Until("farm");
    EXPECT_EQ(Farm(), farm);
    EXPECT_EQ(Saved().GuestID, "");
    EXPECT_EQ(Saved().LastStoreID, Global::Instance()->UserID());

    // The player is signed out of the store, but the device remembers the account.
    AppStoreClient::SignOut();
    Restart();
    Until("farm");
    EXPECT_EQ(Farm(), farm);
    EXPECT_FALSE(Told("Reconnecting..."));

    // Somebody plays as a new guest on the same device, signs in, and chooses the account's farm.
    Saved().GuestID = "";
    Saved().LastStoreID = "";
    AppStoreClient::SignOut();
    Restart();
    Until("farm");
    EXPECT_NE(Farm(), farm);
    Saved().EnterCounter = DataStoreManager::SaveOptions::kAskedToSignIn;
    DataStoreManager::Instance().OptionsSave();
    Restart();
    Tap("ButtonOk");
    Until("farm");
    EXPECT_EQ(Farm(), farm);
}

TEST_F(StartTest, AtTheThirdStartAGuestIsAdvisedToSignIn) {
    OpenServer();
    EnterFarm();
    const std::string farm = Farm();
    Options::Current().SkipIntro = false;
    Saved().IsStoryShowed = true;
    Preferences::Set("GuestReturns", "1");
    DataStoreManager::Instance().OptionsSave();
    Restart();
    Until("ButtonOk");
    Tap("ButtonOk");
    Until("farm");
    EXPECT_EQ(Farm(), farm);
    EXPECT_EQ(Saved().LastStoreID, Global::Instance()->UserID());
}

// A server on the internet has no store.
TEST_F(StartTest, WhereThereIsNoStoreEverybodyPlaysAsAGuest) {
    OpenServer();
    std::atomic<int> asked = 0, status = 404;  // requests to the store, and the answer to them
    Http::AnswerInside(kInside, [&](const HttpRequest& request) {
        if (request.Url.find("/store/") == request.Url.npos) return AnswerInside(*server, request);
        ++asked;
        return HttpAnswer{.Status = status};
    });
    EnterFarm();
    const std::string farm = Farm();
    Options::Current().SkipIntro = false;
    Saved().IsStoryShowed = true;
    Preferences::Set("GuestReturns", "1");
    Restart();
    Until("farm");
    EXPECT_EQ(Farm(), farm) << "no window advises to sign in";
    const int before = asked;
    Wait(60);
    EXPECT_EQ(asked, before);
    status = 0;
    Owner owner;
    AppStoreClient::Catalogue(owner, [](const auto&) {});
    Wait(1);
    EXPECT_EQ(asked, before + 1);
    EXPECT_FALSE(AppStoreClient::IsThere()) << "a lost connection brings no store";
    status = 404;

    // The player has signed in at another server.
    Saved().LastStoreID = "bob";
    Saved().GuestIDBeforeSignIn = std::exchange(Saved().GuestID, "");
    Files::Remove(DataStoreManager::GuestFile());
    Files::Write(Files::Data("account.json"), R"({"id": "bob"})");
    DataStoreManager::Instance().OptionsSave();
    Restart();
    Until("farm");
    EXPECT_EQ(Farm(), farm);
}

TEST_F(StartTest, AnAccountAtOneOfTwoServersNeedsNoQuestionAtEither) {
    OpenServer();
    std::atomic<bool> isHome = true;
    Http::AnswerInside(kInside, [&](const HttpRequest& request) {
        const bool hasNone = !isHome && request.Url.find("/store/") != request.Url.npos;
        return hasNone ? HttpAnswer{.Status = 404} : AnswerInside(*server, request);
    });
    EnterFarm();
    Saved().EnterCounter = DataStoreManager::SaveOptions::kAskedToSignIn;
    DataStoreManager::Instance().OptionsSave();
    std::map<bool, std::string> farms;
    for (const bool home : {true, false, true, false}) {
        isHome = home;
        Restart();
        Until("farm");
        EXPECT_EQ(farms.emplace(home, Farm()).first->second, Farm()) << (home ? "at home" : "elsewhere");
    }
    EXPECT_NE(farms[true], farms[false]);

    // The same after the farm at the other server was deleted.
    DataStoreManager::Instance().ClearData();
    DataStoreManager::Instance().ClearOptions();
    Restart();
    Until("farm");
    isHome = true;
    Restart();
    Until("farm");
    EXPECT_EQ(farms[true], Farm());
}

TEST_F(StartTest, DeletingAFarmKeepsThoseAtOtherServers) {
    OpenServer();
    GameServer another({.Content = ContentFolder(), .Key = "test", .Date = "2100-01-11T08:00"});
    Http::AnswerInside("http://another/", [&](const HttpRequest& request) { return AnswerInside(another, request); });
    EnterFarm();
    const std::string guest = Global::Instance()->UserID();
    Options::Current().Server = "another";
    Restart();
    Until("farm");
    PlayerUtils::NullMe({}, {});
    UntilAnswered();
    EXPECT_FALSE(another.PlayerOf(guest));
    DataStoreManager::Instance().ClearData();
    DataStoreManager::Instance().ClearOptions();
    for (const char* address : {"another", LocalServer::kAddress}) {
        Options::Current().Server = address;
        Restart();
        Until("farm");
    }
    EXPECT_EQ(Global::Instance()->UserID(), guest);
}

TEST_F(StartTest, MaintenanceIsShownAndTheStartIsRepeated) {
    Options::Current().SkipIntro = false;
    OpenServer();
    server->SetMaintenance(true);
    StartGame();
    Until("ButtonOk");
    Wait(60);
    server->SetMaintenance(false);
    Tap("ButtonOk");
    Tap("ButtonPlay");  // the story has waited
    Until("farm");
}

TEST_F(StartTest, AfterTheNoticeOfARestartItWaitsForTheNextServer) {
    OpenServer();
    EnterFarm();
    server->AnnounceRestart(65);
    const auto isLoading = [] { return Scenes::ActiveName() == "Loading"; };
    Until("the end of the notice", isLoading, 70);
    Wait(20);
    EXPECT_TRUE(isLoading()) << "it must not log in at the old server, which is about to restart";
    Until("the farm, as no restart comes", [&] { return !isLoading() && Sees("ButtonShop"); }, 30);
}

TEST_F(StartTest, AnUnexpectedRefusalRestartsTheGame) {
    OpenServer();
    EnterFarm();
    const std::string farm = Farm();
    SendOperation(Requests::SlotsCollect{.Sid = -1});
    Until("ButtonOk");
    EXPECT_TRUE(Session::NeedsReset());
    SendOperation(Requests::SlotsCollect{.Sid = -1});
    Wait(1);
    Tap("ButtonOk");
    Until("the farm again", [&] { return !Session::NeedsReset() && Moments::WasReached("farm"); });
    EXPECT_EQ(Farm(), farm);
}

TEST_F(StartTest, TheLastRequestsAreSentBeforeTheGameEnds) {
    OpenServer();
    EnterFarm();
    PlayerUtils::CompleteTutorialStep("catalyst", false);
    App::Quitting();
    const auto saved = server->PlayerOf();
    EXPECT_EQ(saved->Oneoff, std::vector<std::string>{"catalyst"});
    EXPECT_GT(saved->Service.LastExit, 0);
    EXPECT_TRUE(Reported("session close"));
    Player().Oneoff = saved->Oneoff;  // otherwise the guide adds the step to the game's record
    Player().Service.LastExit = saved->Service.LastExit;
}

TEST_F(StartTest, ANewDayBeginsOnceAndNotBeforeThatOfTheServer) {
    OpenServer();
    EnterFarm();
    Global& global = *Global::Instance();
    Wait(2);  // the game must know the day before it can change
    const auto day = global.MyProfile->Service.VisitDay;
    const auto toMidnight = global.TimeNextDayBegin() - global.Time();
    server->SkipTime(toMidnight - 4);
    global.SetupMyTime(global.Time() + toMidnight);
    Wait(14);
    EXPECT_EQ(global.MyProfile->Service.VisitDay, day + 1);
    std::size_t asked = 0;
    const std::string told = Told();
    constexpr std::string_view kSent = "\"method\":\"player.updateCountersAndTimers\"";
    for (auto at = told.find(kSent); at != told.npos; at = told.find(kSent, at + 1)) ++asked;
    EXPECT_EQ(asked, 2u) << "the game's clock is ahead, so the first answer only says how long the old day still lasts";
    EXPECT_EQ(server->PlayerOf()->Service.VisitDay, day + 1);
}

TEST_F(StartTest, MidnightWaitsForAFarmThatIsStillLoading) {
    OpenServer();
    std::atomic<bool> isAsked = false, comes = false;
    Http::AnswerInside(kInside, [&](const HttpRequest& request) {
        if (request.Url.find("/static") != request.Url.npos)
            for (isAsked = true; !comes;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return AnswerInside(*server, request);
    });
    StartGame();
    Until("the configuration", [&] { return isAsked.load(); });
    Global& global = *Global::Instance();
    Wait(2);
    const auto toMidnight = global.TimeNextDayBegin() - global.Time();
    server->SkipTime(toMidnight);
    global.SetupMyTime(global.Time() + toMidnight);
    Wait(2);
    comes = true;
    Until("farm");
    Wait(2);
    EXPECT_EQ(Player().Service.VisitDay, server->PlayerOf()->Service.VisitDay);
}
