#include <gtest/gtest.h>
#include <httplib.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <thread>

#include "TempFolder.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "records/AppStore.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "server/GameServer.h"
#include "server/Playmate.h"

namespace {

const std::string kAnn = "gen_0123456789abcdef0123456789abcdef", kBob = "gen_fedcba9876543210fedcba9876543210";

Net::AuthResponse::AuthResponse Read(const Playmate::Answer& answer) {
    Net::AuthResponse::AuthResponse login;
    EXPECT_TRUE(FromJson(answer.reply.Response.Text, login));
    return login;
}

TEST(Server, LogsGuestsIn) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server.Port(), "1234567890");
    const auto login = Read(ann.LogIn(kAnn, server.Key()));
    ASSERT_TRUE(login.Player);
    EXPECT_EQ(login.Player->Service.LastVisit, login.Player->Service.InstallTime);
    EXPECT_NEAR(double(login.Time), double(server.Now()), 2);
    EXPECT_FALSE(login.Player->Builds.empty());
    EXPECT_EQ(login.Player->Service.IndexId, std::int64_t(login.Player->Builds.size() + login.Player->Slots.size()));
    EXPECT_EQ(ToJson(login).find(kAnn), std::string::npos) << "the login id leaks";
    EXPECT_EQ(ann.Send(Requests::PlayerPing{}).error.Code, -1);

    Playmate thief(server.Port(), "1234567891");
    EXPECT_EQ(thief.Send(Requests::PlayerPing{}).error.Code, ErrorConsts::UNKNOWN_SESSION);
    EXPECT_EQ(thief.LogIn(kAnn, "wrong key").error.Code, ErrorConsts::REFUSED);
    Requests::SessionAuth store;
    store.Uid = "somebody";
    EXPECT_EQ(thief.Send(store).error.Code, ErrorConsts::REFUSED) << "a store id without a sign-in";

    Playmate secondPhone(server.Port(), "1234567892");
    const auto second = Read(secondPhone.LogIn(kAnn, server.Key()));
    EXPECT_EQ(second.Player->ShortUid, login.Player->ShortUid);
    EXPECT_NE(second.Player->Service.LastVisit, login.Player->Service.InstallTime) << "the farm would count as new again";
    EXPECT_EQ(ann.Send(Requests::PlayerPing{}).error.Code, ErrorConsts::OTHER_DEVICE) << "only the last login counts";
    EXPECT_EQ(LoggedFaults(), 0);
}

TEST(Server, StopsAPackAtTheFirstRefusal) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server.Port(), "1234567890");
    ann.LogIn(kAnn, server.Key());
    Requests::PlayerChangeName good, bad, late;
    good.Name = "Ann";
    late.Name = "Too late";
    const auto answer = ann.Send(good, bad, late, Requests::SessionSave{});
    EXPECT_EQ(answer.status, 200);
    EXPECT_EQ(answer.error.Code, ErrorConsts::REFUSED);
    EXPECT_EQ(answer.error.CommandId, 2);
    EXPECT_EQ(answer.error.UnDone, (std::vector<std::int64_t>{3, 4}));
    EXPECT_EQ(server.PlayerOf(kAnn)->Name, "Ann");

    for (const char* text : {"", "{", "[]", "{\"pack\":[1,{}],\"_sid\":\"1234567890\"}", "{\"pack\":{}}"}) {
        const auto odd = ann.PostText(text);
        EXPECT_EQ(odd.status, 200) << text;
        EXPECT_FALSE(odd.reply.Error.Text.empty()) << text;
    }
}

TEST(Server, KeepsEverythingItAnswered) {
    const TempFolder temporary;
    const std::string& folder = temporary.Path;
    std::string key;
    {
        GameServer server({.Content = ContentFolder(), .Data = folder});
        key = server.Key();
        Playmate ann(server.Port(), "1234567890");
        ann.LogIn(kAnn, key);
        Requests::PlayerChangeName name;
        name.Name = "Ann";
        ann.Send(name);
        server.SkipTime(1000);
        ann.Send(Requests::SessionSave{});
    }
    GameServer server({.Content = ContentFolder(), .Data = folder});
    EXPECT_EQ(server.Key(), key);
    EXPECT_EQ(server.PlayerOf(kAnn)->Name, "Ann");
    EXPECT_GE(server.Now(), server.PlayerOf(kAnn)->Service.LastExit) << "the clock went back";
    Playmate ann(server.Port(), "1234567890");
    EXPECT_EQ(ann.Send(Requests::PlayerPing{}).error.Code, -1) << "the session outlives the server";
}

// The server in a process of its own, so that it can be killed.
class ServerProcess {
 public:
    explicit ServerProcess(const std::string& folder) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        _process = fork();
        if (_process == 0) {
            const GameServer server({.Content = ContentFolder(), .Data = folder, .Key = "key"});
            const int port = server.Port();
            if (write(ends[1], &port, sizeof port) == sizeof port) pause();
            _exit(0);
        }
        close(ends[1]);
        if (read(ends[0], &port, sizeof port) != sizeof port) throw std::runtime_error("the server does not start");
        close(ends[0]);
    }
    ~ServerProcess() { Kill(); }
    void Kill() {
        if (_process > 0) kill(_process, SIGKILL), waitpid(std::exchange(_process, 0), nullptr, 0);
    }
    int port = 0;

 private:
    pid_t _process = 0;
};

TEST(Server, LosesNothingWhenItIsKilled) {
    const TempFolder temporary;
    const std::string& folder = temporary.Path;
    std::vector<std::string> answered;
    {
        ServerProcess server(folder);
        Playmate ann(server.port, "1234567890");
        ann.LogIn(kAnn, "key");
        std::atomic<bool> begun = false;
        std::thread killer([&] {
            begun.wait(false);
            std::this_thread::sleep_for(std::chrono::milliseconds(60));
            server.Kill();
        });
        for (int i = 0;; i += 2) {
            Requests::PlayerStep one{std::to_string(i), false}, two{std::to_string(i + 1), false};
            if (ann.Send(one, two).status != 200) break;
            answered.insert(answered.end(), {one.Id, two.Id});
            begun = true, begun.notify_one();
        }
        begun = true, begun.notify_one();
        killer.join();
    }
    ServerProcess server(folder);
    Playmate ann(server.port, "1234567891");
    auto kept = Read(ann.LogIn(kAnn, "key")).Player->Oneoff;
    // The last pack may have been kept without being answered, but then whole.
    ASSERT_FALSE(answered.empty());
    EXPECT_TRUE(kept.size() == answered.size() || kept.size() == answered.size() + 2) << kept.size() << " " << answered.size();
    kept.resize(answered.size());
    EXPECT_EQ(kept, answered);
}

TEST(Server, AnswersARepeatedPackOnce) {
    GameServer server({.Content = ContentFolder(), .Seed = 1});
    Playmate ann(server.Port(), "1234567890");
    ann.LogIn(kAnn, server.Key());
    server.SkipTime(86400);
    ann.now = server.Now();
    ann.Send(Requests::PlayerUpdateCountersAndTimers{});
    const std::string first = ann.lastReply;
    ann.PostText(std::string(ann.lastText));
    EXPECT_EQ(ann.lastReply, first);
    EXPECT_EQ(server.PlayerOf(kAnn)->Service.VisitDay, 2);
}

TEST(Server, GuestsMoveToTheStoreAccount) {
    GameServer server({.Content = ContentFolder()});
    httplib::Client store("127.0.0.1", server.Port());
    const auto ask = [&](const char* what, const std::string& body) {
        return store.Post(std::string("/store/") + what, body, "application/json");
    };
    AppStore::Profile profile;
    ASSERT_TRUE(FromJson(ask("signIn", R"({"device":"phone"})")->body, profile));
    Playmate ann(server.Port(), "1234567890"), again(server.Port(), "1234567891"), bob(server.Port(), "1234567892");
    ann.LogIn(kAnn, server.Key());
    bob.LogIn(kBob, server.Key());
    EXPECT_EQ(ann.Send(Requests::PlayerChangeID{"never signed in"}).error.Code, ErrorConsts::REFUSED);
    EXPECT_EQ(ann.Send(Requests::PlayerChangeID{profile.Id}).error.Code, -1);
    EXPECT_EQ(bob.Send(Requests::PlayerChangeID{profile.Id}).error.Code, ErrorConsts::Player::ID_TAKEN);

    // The answer got lost: the guest comes back as one and finds his farm, not a new one.
    const auto farm = server.PlayerOf(profile.Id)->ShortUid;
    Playmate unsure(server.Port(), "1234567893");
    EXPECT_EQ(Read(unsure.LogIn(kAnn, server.Key())).Player->ShortUid, farm);
    EXPECT_EQ(unsure.Send(Requests::PlayerChangeID{profile.Id}).error.Code, -1);

    Requests::SessionAuth login;
    login.Uid = profile.Id;
    EXPECT_EQ(Read(again.Send(login)).Player->ShortUid, server.PlayerOf(profile.Id)->ShortUid);
    EXPECT_FALSE(server.PlayerOf(kAnn));

    std::vector<AppStore::Article> articles;
    ASSERT_TRUE(FromJson(ask("catalogue", "{}")->body, articles));
    ASSERT_FALSE(articles.empty());
    AppStore::Purchase purchase;
    ASSERT_TRUE(FromJson(ask("buy", ToJson(AppStore::Buy{profile.Id, "", articles[0].Id}))->body, purchase));
    const std::string user = ToJson(AppStore::Buy{profile.Id, "", ""});
    EXPECT_EQ(ask("pending", user)->body, "[" + ToJson(purchase) + "]");
    ask("confirm", ToJson(purchase));
    EXPECT_EQ(ask("pending", user)->body, "[]");
    EXPECT_EQ(ask("buy", R"({"productId":"the moon"})")->status, 403);
}

TEST(Server, ForgetsADeletedPlayer) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server.Port(), "1234567890"), again(server.Port(), "1234567891");
    const auto before = Read(ann.LogIn(kAnn, server.Key()));
    server.AnnounceRestart(60);
    EXPECT_EQ(ann.Send(Requests::PlayerNullMe{}).error.Code, -1);
    EXPECT_FALSE(server.PlayerOf(kAnn));
    EXPECT_EQ(ann.Send(Requests::PlayerPing{}).error.Code, ErrorConsts::UNKNOWN_SESSION);
    EXPECT_NE(Read(again.LogIn(kAnn, server.Key())).Player->ShortUid, before.Player->ShortUid) << "a new farm";
}

TEST(Server, GivesEachPresentWhenItIsDue) {
    GameServer server({.Content = ContentFolder(), .Seed = 7});
    Playmate ann(server.Port(), "1234567890");
    ann.LogIn(kAnn, server.Key());
    ann.now = server.Now();
    EXPECT_EQ(ann.Send(Requests::PlayerGetMyGift{}).error.Code, ErrorConsts::REFUSED) << "too early, and below the level";
    EXPECT_EQ(ann.Send(Requests::PlayerGetGoldenTreeReward{}).error.Code, ErrorConsts::Player::NO_GOLDEN_TREE);
    EXPECT_EQ(ann.Send(Requests::PlayerAdvTheaterReward{}).error.Code, ErrorConsts::Adv::INSUFFICIENT_LEVEL_FOR_ADV);
}

TEST(Server, StartsEachDayOnce) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server.Port(), "1234567890");
    const auto login = Read(ann.LogIn(kAnn, server.Key()));
    auto answer = ann.Send(Requests::PlayerUpdateCountersAndTimers{});
    EXPECT_EQ(answer.error.Code, ErrorConsts::Player::DAY_NOT_CHANGED);
    EXPECT_NE(answer.error.Data.Text.find("correction"), std::string::npos);
    server.SkipTime(86400);
    EXPECT_EQ(ann.Send(Requests::PlayerUpdateCountersAndTimers{}).error.Code, -1);
    EXPECT_EQ(ann.Send(Requests::PlayerUpdateCountersAndTimers{}).error.Code, ErrorConsts::Player::DAY_NOT_CHANGED);
    EXPECT_EQ(server.PlayerOf(kAnn)->Service.VisitDay, login.Player->Service.VisitDay + 1);
}

TEST(Server, SendsNewsOneByOne) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server.Port(), "1234567890"), bob(server.Port(), "1234567891");
    ann.LogIn(kAnn, server.Key());
    bob.LogIn(kBob, server.Key());
    server.AnnounceRestart(65);
    server.AnnounceRestart(60);
    for (Playmate* one : {&ann, &bob})
        for (const char* data : {"{\"timeUntilRestart\":65}", "{\"timeUntilRestart\":60}"}) {
            const auto answer = one->Send(Requests::PlayerPing{});
            ASSERT_TRUE(answer.reply.Event);
            EXPECT_EQ(answer.reply.Event->Type, "serverRestart");
            EXPECT_EQ(answer.reply.Event->Data.Text, data);
        }
    EXPECT_FALSE(ann.Send(Requests::PlayerPing{}).reply.Event);
}

TEST(Server, HandsOutTheConfiguration) {
    GameServer server({.Content = ContentFolder()});
    httplib::Client http("127.0.0.1", server.Port());
    Playmate ann(server.Port(), "1234567890");
    const auto login = Read(ann.LogIn(kAnn, server.Key()));
    EXPECT_EQ(http.Get("/api")->status, 200);
    for (const std::string& address :
         {"/static.json?v=1&group=" + login.Player->Group, "/static/" + login.Player->Group + ".json?v=1"}) {
        const auto answer = http.Get(address);
        ASSERT_EQ(answer->status, 200);
        const auto config = Net::Static::Load(answer->body);
        ASSERT_TRUE(config);
        EXPECT_EQ(config->Cache, login.Cache);
        EXPECT_EQ(config->Group, login.Player->Group);
        EXPECT_EQ(config->Cache.size(), 13u);
    }
    EXPECT_EQ(http.Get("/static.json", httplib::Headers{{"If-None-Match", login.Cache}})->status, 304);
    EXPECT_EQ(http.Get("/static.json", httplib::Headers{{"If-None-Match", "1"}})->status, 200);
    EXPECT_EQ(http.Get("/static.json?group=../../etc/passwd")->body.substr(0, 9), "{\"cache\":");
}

}  // namespace
