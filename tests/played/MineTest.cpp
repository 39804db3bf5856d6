#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/Files.h"
#include "game/core/SupportManager.h"
#include "game/map/BuildingUtils.h"
#include "game/mine/TunnelBehaviour.h"
#include "game/ui/DialogSystem.h"
#include "records/Sea.h"
#include "rules/Mine.h"
#include "rules/Orders.h"

namespace {

// A farm of level 12 with a mine and a tunnel road.
struct MineTest : PlayedTest {
    void Open() {
        OpenServer(0, content.Path);
        EnterFarm();
        DialogSystem::CloseAll(true);
    }
    static const Net::AuthResponse::Mine& Field() { return *Player().Mine; }
    static bool HasAsked(std::string_view method) {
        SupportManager::Instance()->SaveLogs();
        return Files::Read(Files::Data("last.data")).value_or("").find(method) != std::string::npos;
    }
    static std::string CellWith(const auto& fits) {
        for (const auto& cell : Field().Slots)
            if (!cell.IsOpen && fits(cell.Type)) return "Cell" + std::to_string(cell.Id);
        return "";
    }
    void OpenMine() {
        Tap("mine");
        Until("the window", [] { return DialogSystem::IsOpen("DialogMine"); });
    }
    void StartDig() {
        Tap("StartElement1");
        Until("the dig", [] { return Field().Started; });
    }
    void Strike(const std::string& cell) {
        const std::int64_t left = Field().Attempts;
        Tap(cell);
        Until("the strike", [&] { return Field().Attempts < left; });
        Wait(0.2f);
    }

    FarmContent content{{.Level = 12,
                         .Consums = {{"coins", 900}, {"ruby", 90}, {"pickaxe", 2}},
                         .Custom = {{"barnCapacity", 5000}, {"siloCapacity", 5000}, {"barnLevel", 1}, {"siloLevel", 1}},
                         .Builds = {{46, -16, "mine"}, {52, -17, "tunnel_road"}}}};
};

constexpr auto kIsBomb = [](const std::string& type) { return type == "bomb"; };
constexpr auto kIsNoBomb = [](const std::string& type) { return type != "bomb"; };
constexpr auto kIsBrick = [](const std::string& type) { return type == "brick"; };

}  // namespace

TEST_F(MineTest, ADigGoesOnAfterANewLoginAndEndsWithABomb) {
    content.Change("giftDatas", R"({"type": "brick", "min": 1, "max": 1, "prob": 1.5}, {"type": "bolt")",
                   R"({"type": "brick", "min": 2, "max": 2, "prob": 30}, {"type": "bolt")");
    content.Change("giftDatas", R"({"type": "bomb", "min": 1, "max": 1, "prob": 3})",
                   R"({"type": "bomb", "min": 1, "max": 1, "prob": 15})");
    Open();
    OpenMine();
    Tap("Cell3");
    UntilAnswered();
    EXPECT_FALSE(HasAsked("mine.open")) << "a tool comes first";
    StartDig();
    EXPECT_EQ(Amount("pickaxe"), 1);
    const std::string forgiven = CellWith(kIsBomb);
    Strike(forgiven);
    EXPECT_FALSE(Field().Completed);
    EXPECT_TRUE(HasAsked("mine.open"));

    Reopen();
    Until("farm");
    EXPECT_EQ(Field().Attempts, 5);
    OpenMine();
    Strike(CellWith(kIsBrick));
    Strike(CellWith(kIsBomb));
    EXPECT_TRUE(Field().Completed);
    Wait(2);
    Tap("ButtonEnd");
    Until("the window to close", [] { return !DialogSystem::IsOpen("DialogMine"); });
    EXPECT_EQ(Amount("brick"), 2);
    EXPECT_FALSE(Field().Started);
}

TEST_F(MineTest, AnAdvertGivesMoreStrikesAndDecliningItShowsTheField) {
    content.SetConst("noadsOfferEnable", "false");
    content.SetConst("advMineProb", "0");
    content.SetConst("axeMineCount", "1");
    content.SetConst("advMineAttemptsInc", "1");
    content.SetConst("advMineAttemptsInterval", "0");
    Open();
    OpenMine();
    StartDig();
    Strike(CellWith(kIsNoBomb));
    Until("the question", [] { return DialogSystem::IsOpen("DialogConfirmAdsMine"); });
    Tap("ButtonOK");
    Until("one more strike", [] { return Field().Attempts == 1; }, 60);
    EXPECT_FALSE(Sees("ButtonEnd"));
    Strike(CellWith(kIsNoBomb));
    Until("the question", [] { return DialogSystem::IsOpen("DialogConfirmAdsMine"); });
    Tap("ButtonCancel");
    Wait(1);
    EXPECT_TRUE(Sees("ButtonEnd"));
}

TEST_F(MineTest, ALateAnswerOpensAndClosesNothing) {
    content.SetConst("noadsOfferEnable", "false");
    content.SetConst("advMineProb", "0");
    content.SetConst("axeMineCount", "1");
    Open();
    OpenMine();
    StartDig();

    const auto cell = [](bool besideBomb) {
        const auto fits = [&](const auto& one) {
            return one.Type != MineUtils::kBomb && MineUtils::IsBesideBomb(Field(), one.Id) == besideBomb;
        };
        const auto found = std::ranges::find_if(Field().Slots, fits);
        return "Cell" + std::to_string(found == Field().Slots.end() ? 0 : found->Id);
    };
    isCutOff = true;
    Tap(cell(false));
    Tap(cell(true));
    Wait(0.3f);
    EXPECT_FALSE(Sees("DialogMine/Information")) << "during a strike, other cells give no hint about bombs";
    Wait(1);
    Tap("DialogMine/ButtonClose");
    Wait(1);
    isCutOff = false;
    Until("the last strike", [] { return Field().Completed; });
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogConfirmAdsMine"));

    OpenMine();
    isCutOff = true;
    Tap("ButtonEnd");
    Wait(1);
    Tap("DialogMine/ButtonClose");
    Wait(1);
    Tap("mine");
    Wait(1);
    isCutOff = false;
    Until("the next field", [] { return !Field().Started; });
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogMine"));
    EXPECT_TRUE(Sees("TextSelectTool"));
}

TEST_F(MineTest, EachCustomerOfTheTunnelRoadIsFollowedByTheNext) {
    content.SetConst("orderTime_tunnel_road", "60");
    Open();
    auto& tunnel = *BuildingUtils::GetBehaviourByBuildingType<TunnelBehaviour>("tunnel_road");
    const auto order = tunnel.CurrentOrder();
    ASSERT_TRUE(order);
    Tap("tunnel_road");
    Until("the window", [] { return DialogSystem::IsOpen("DialogTunnelRoad"); });
    isCutOff = true;
    Tap("ButtonSkip");
    Wait(0.2f);
    Tap("tunnel_road");
    Wait(0.2f);
    EXPECT_FALSE(Sees("ButtonSkip")) << "the refusal is on its way to the server";
    isCutOff = false;
    Until("the customer to drive away", [&] { return tunnel.IsInTheWay(); });
    Tap("tunnel_road");
    Wait(0.2f);
    EXPECT_FALSE(Sees("ButtonSkip")) << "the customer is driving away";
    Wait(5);
    Tap("tunnel_road");
    Tap("ButtonSkip");
    Tap("ButtonOK");
    Until("the next customer", [&] { return tunnel.CurrentOrder()->Id != order->Id; });
    EXPECT_LT(Amount("ruby"), 90);
    EXPECT_TRUE(tunnel.IsInTheWay()) << "the next customer is still arriving";
    Wait(6);
    EXPECT_FALSE(tunnel.IsInTheWay());

    // A customer who is not served in time leaves.
    const std::int64_t waited = tunnel.CurrentOrder()->Id;
    Until("another one", [&] { return tunnel.CurrentOrder()->Id != waited; }, 65);
}

TEST_F(MineTest, TheMineAndTheRoadBeginRightAfterTheirRepair) {
    content.SetFarm({.Level = 12,
                     .Consums = {{"coins", 9000}, {"pickaxe", 5}, {"dynamite_barrel", 3}, {"plank", 8}, {"hammer", 6}},
                     .Builds = {{46, -16, "mine_repair"}, {52, -17, "tunnel_road_repair"}}});
    Open();
    for (const char* broken : {"mine_repair", "tunnel_road_repair"}) {
        Tap(broken);
        Tap("ButtonRepair");
        Until("the repair", [&] { return !BuildingUtils::GetBuildingByType(broken); });
        Wait(1);
    }
    EXPECT_EQ(Field().Slots.size(), 36u);
    const auto& tunnel = *BuildingUtils::GetBehaviourByBuildingType<TunnelBehaviour>("tunnel_road");
    EXPECT_TRUE(tunnel.CurrentOrder());
    EXPECT_TRUE(tunnel.IsInTheWay()) << "the first customer drives in";
}
