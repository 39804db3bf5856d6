#include "PlayedTest.h"
#include "app/InsideServer.h"
#include "base/Lookup.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Moments.h"
#include "engine/Options.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/farm/StartGame.h"
#include "game/net/PlayerUtils.h"
#include "platform/AppStoreClient.h"

namespace {

constexpr const char *kHome = LocalServer::kAddress, *kFriends = "friend", *kPublic = "public";  // the last one has no store

// A player with two devices who plays on several servers.
struct IdentityTest : PlayedTest {
    using Farm = std::pair<std::string, std::int64_t>;  // its server and number

    static bool IsAsked(const HttpRequest& request, std::string_view what) {
        return std::ranges::any_of(request.Fields,
                                   [&](const auto& field) { return field.second.find(what) != std::string::npos; });
    }
    void Begin() {
        OpenServer();
        for (const std::string name : {kHome, kFriends, kPublic}) {
            auto& own = others[name];
            if (name != kHome) own = std::make_unique<GameServer>(ServerOptions{.Content = ContentFolder(), .Key = "test"});
            Http::AnswerInside("http://" + name + "/", [this, name, &one = own ? *own : *server](const HttpRequest& request) {
                if (name == kPublic && request.Url.find("/store/") != request.Url.npos) return HttpAnswer{.Status = 404};
                HttpAnswer answer = AnswerInside(one, request);
                return losesMove && IsAsked(request, "player.changeId") ? HttpAnswer{} : answer;
            });
        }
        StartGame();
        Until("farm");
    }
    // Starts the game at this server and returns the farm that opens. The game may ask whether to open the account's farm or
    // the guest's; `theAccounts` is the answer.
    Farm Visit(const std::string& server, bool theAccounts = true) {
        at = server;
        Reopen([&] {
            Options::Current().Server = at;
            Files::SetDataFolder(device);
            Files::Write(Files::Data("ProjectData.json"), R"({"SKey": "test"})");
        });
        Until("farm or question", [&] {
            if (CanTouch("ButtonOk")) Tap(theAccounts ? "ButtonOk" : "ButtonCancel");
            return Moments::WasReached("farm");
        });
        if (const auto account = Files::Read(Files::Data("account.json")); account && !Contains(accounts, *account))
            accounts.push_back(*account);
        const Farm farm{at, Player().ShortUid};
        if (!Contains(farms, farm)) farms.push_back(farm);
        return farm;
    }
    static void WantToSignIn() {
        DataStoreManager::Instance().Options().EnterCounter = DataStoreManager::SaveOptions::kAskedToSignIn;
        DataStoreManager::Instance().OptionsSave();
    }
    void Delete() {
        PlayerUtils::NullMe({}, {});
        UntilAnswered();
        const Farm deleted{at, Player().ShortUid};
        DataStoreManager::Instance().ClearData();
        DataStoreManager::Instance().ClearOptions();
        std::erase(farms, deleted);
        EXPECT_NE(Visit(at), deleted);
    }
    // Whether the player can still open the farm, on one of the devices, as a guest or with one of the accounts.
    bool Finds(const Farm& farm) {
        for (const std::string& one : {folder.Path, second.Path}) {
            device = one;
            if (Visit(farm.first) == farm) return true;
            for (const std::string& account : std::vector(accounts)) {
                AppStoreClient::SignOut();
                if (Visit(farm.first) == farm) return true;
                Files::Write(Files::Data("account.json"), account);
                if (Visit(farm.first) == farm) return true;
            }
        }
        return false;
    }

    const TempFolder second;
    std::string device = folder.Path, at = kHome;
    std::map<std::string, std::unique_ptr<GameServer>> others;
    std::atomic<bool> losesMove = false;  // loses the answer when a guest becomes an account
    std::vector<std::string> accounts{R"({"id": "anna", "name": "Anna"})"};
    std::vector<Farm> farms;
};

}  // namespace

TEST_F(IdentityTest, NoFarmIsEverLost) {
    std::mt19937 dice{unsigned(seed)};
    const auto roll = [&dice](unsigned sides) { return dice() % sides; };
    std::string told = "sign in at a friend's";
    Begin();
    Visit(kHome);
    Visit(kFriends);
    WantToSignIn();
    Visit(kFriends);
    for (int step = 0; step < Setting("STEPS", 2); ++step) {
        const auto does = [&](const std::string& what) { told += "; " + what; };
        const bool maySignIn = at != kPublic && Global::Instance()->EnterEngine == Global::LoginEngine::GuestID;
        switch (roll(maySignIn ? 8 : 6)) {
            case 0:
            case 1:
                Visit(std::vector{kHome, kFriends, kPublic}[roll(3)]);
                does("visit " + at);
                break;
            case 2:
                device = device == folder.Path ? second.Path : folder.Path;
                does("take the other device");
                Visit(at);
                break;
            case 3:
                does("sign out");
                AppStoreClient::SignOut();
                Visit(at);
                break;
            case 4:
                does("sign in as Anna");
                Files::Write(Files::Data("account.json"), accounts[0]);
                Visit(at);
                break;
            case 5:
                does("delete the farm");
                Delete();
                break;
            case 6:
                does("sign in, but keep the own farm");
                WantToSignIn();
                Visit(at, false);
                break;
            case 7:
                does("sign in, and close the game before the answer");
                WantToSignIn();
                losesMove = true;
                Reopen();
                Wait(5);
                losesMove = false;
                Visit(at);
                break;
        }
    }
    for (const Farm& farm : std::vector(farms)) EXPECT_TRUE(Finds(farm)) << farm.second << " at " << farm.first << ": " << told;
    device = folder.Path;
    Visit(kHome);
}
