// A server gets other tables while its players are in the middle of something.
#include <optional>

#include "records/Buildings.h"
#include "records/requests/Buildings.h"
#include "rules/Expeditions.h"
#include "server/FarmServer.h"

namespace {

// A farm that outlasts its server.
struct LastingFarm {
    explicit LastingFarm(NewPlayer newPlayer) : content(std::move(newPlayer), true) { Open(); }
    ~LastingFarm() { EXPECT_EQ(LoggedFaults(), 0); }

    void Open() {
        server.reset();  // it lets go of its files
        server = std::make_unique<GameServer>(
            ServerOptions{.Content = content.Path, .Data = folder.Path, .Key = "test", .Date = kMorning, .Seed = 1});
        mate.emplace(*server, "1234567890");
        mate->LogIn("gen_0123456789abcdef0123456789abcdef", "test");
        mate->now = server->Now();
    }
    std::int32_t Ask(const auto& request) { return std::max(0, mate->Send(request).error.Code); }
    auto Player() { return server->PlayerOf(); }

    TempFolder folder;
    FarmContent content;
    std::unique_ptr<GameServer> server;
    std::optional<Playmate> mate;
};

}  // namespace

TEST(Withdrawn, BuildingsLeaveTheirPlaces) {
    LastingFarm farm(
        {.Level = 20, .Builds = {{46, -18, "mill"}, {46, -22, "buildsite_2", "bakery", 100}, {56, 8, "bronze_chest"}}});
    const Requests::BuildsMove move{46, -22, farm.Player()->Builds.front()->Id};
    const auto isShoreFree = [&] {
        Effects effects;
        const Server::Content content(farm.content.Path);
        return ExpeditionUtils::IsShoreFree(Farm{*farm.Player(), content.Of("").Config(), farm.server->Now(), effects});
    };
    EXPECT_NE(farm.Ask(move), 0);
    EXPECT_FALSE(isShoreFree());
    farm.content.Change("buildDatas", R"("id": "bakery")", R"("id": "brewery")");
    farm.content.Change("buildDatas", R"("id": "bronze_chest")", R"("id": "bronze_box")");
    farm.Open();
    EXPECT_EQ(farm.Ask(move), 0) << "nobody could ever finish that site";
    EXPECT_TRUE(isShoreFree()) << "or the submarine would never be unloaded again";
}
