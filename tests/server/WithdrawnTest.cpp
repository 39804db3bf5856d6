// The tables lose products, tasks and buildings that farms still have.
#include <algorithm>
#include <fstream>
#include <optional>
#include <sstream>

#include "base/Lookup.h"
#include "base/Paths.h"
#include "records/Buildings.h"
#include "records/Progress.h"
#include "records/Sea.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "records/requests/Social.h"
#include "rules/Expeditions.h"
#include "server/FarmServer.h"

namespace {

// A farm that is kept when its server restarts.
struct LastingFarm {
    explicit LastingFarm(NewPlayer newPlayer) : content(std::move(newPlayer), true) { Open(); }
    ~LastingFarm() { EXPECT_EQ(LoggedFaults(), 0); }

    void Open() {
        server.reset();  // closes its files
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

struct Row {
    std::string Id;

    friend void Describe(auto& f, Row& r) { f("id", r.Id); }
};

// Keeps only every second row of a table, and the rows that all farms need. Returns their ids.
std::vector<std::string> Halve(FarmContent& content, const std::string& table, std::size_t half) {
    std::ostringstream text;
    text << std::ifstream(ContentFolder() + "/config/" + table + ".json").rdbuf();
    std::vector<RawJson> rows, left;
    std::vector<std::string> ids;
    EXPECT_TRUE(FromJson(text.str(), rows));
    for (std::size_t i = 0; i < rows.size(); ++i) {
        Row row;
        FromJson(rows[i].Text, row);
        if (i % 2 != half && row.Id != "coins" && row.Id != "xp" && row.Id != "ruby") continue;
        left.push_back(rows[i]);
        ids.push_back(row.Id);
    }
    content.Write(table, ToJson(left));
    return ids;
}

}  // namespace

TEST(Withdrawn, RemovedGoodsAndTasksAreReplaced) {
    for (const std::size_t half : {0u, 1u}) {
        LastingFarm farm({.Level = 20,
                          .Consums = {{"ny_axel", 50}},
                          .Builds = {{46, 3, "pier"},
                                     {56, 3, "submarine_pier"},
                                     {78, 12, "lighthouse"},
                                     {71, -6, "bot_store"},
                                     {29, -7, "catalyst"}}});
        ASSERT_EQ(farm.Ask(Requests::BotStoreTimerRefreshBotStore{}), 0);
        ASSERT_EQ(farm.Ask(Requests::SlotsRandAxel{}), 0);
        ASSERT_EQ(farm.Ask(Requests::SeasonUpdateSeasons{}), 0);
        const auto lists = Read<Net::AuthResponse::Friends>(farm.mate->Send(Requests::FriendsGetFriends{}));
        ASSERT_FALSE(lists.Incoming.empty()) << "a neighbour has asked for friendship";
        const std::int64_t neighbour = lists.Incoming.begin()->first;
        farm.mate->Send(Requests::FriendsAddRequest{neighbour});
        const auto before = farm.Player();
        const auto products = Halve(farm.content, "productDatas", half), tasks = Halve(farm.content, "taskDatas", half);
        farm.Open();

        const auto player = farm.Player();
        const auto isThere = [&](const std::string& type) { return Contains(products, type); };
        for (const auto& order : player->Orders)
            for (const auto& wish : order->Products) EXPECT_TRUE(isThere(wish.Type)) << wish.Type << " for " << order->Customer;
        EXPECT_EQ(player->Expedition->Boxes.size(), before->Expedition->Boxes.size());
        for (const auto& box : player->Expedition->Boxes) EXPECT_TRUE(isThere(box.Price.Type)) << box.Price.Type << " in a box";
        EXPECT_EQ(player->Lighthouse->Boxes.size(), before->Lighthouse->Boxes.size());
        for (const auto& box : player->Lighthouse->Boxes) EXPECT_TRUE(isThere(box.Type)) << box.Type << " in a trailer";
        for (const auto& offer : player->NyMarket) EXPECT_TRUE(isThere(offer->Consum.Type)) << offer->Consum.Type << " for sale";
        for (const auto& choice : player->Service.AxelProducts) EXPECT_TRUE(isThere(choice)) << choice << " in the catalyst";
        const auto stall = Read<Net::Markets::Markets>(farm.mate->Send(Requests::TradesGetMarkets{neighbour}));
        for (const auto& offer : stall.FriendsMarket)
            EXPECT_TRUE(isThere(offer->Consum->Type)) << offer->Consum->Type << " at the neighbour's";
        ASSERT_TRUE(player->Season);
        for (const auto& stage : player->Season->Stages)
            for (const auto& task : stage.Tasks)
                EXPECT_TRUE(Contains(tasks, task.TaskId)) << task.TaskId << " in stage " << stage.Level;
    }
}

TEST(Withdrawn, RemovedBuildingsLeaveTheirPlaces) {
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
    EXPECT_EQ(farm.Ask(move), 0) << "a site of a removed building could never be finished";
    EXPECT_TRUE(isShoreFree()) << "otherwise the submarine could never be unloaded again";
}
