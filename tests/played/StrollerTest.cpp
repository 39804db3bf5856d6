#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Screen.h"
#include "game/core/GameClock.h"
#include "game/core/GameFarm.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "records/Player.h"
#include "records/Sea.h"

TEST_F(PlayedTest, AlfredStrollsWhereTheGroundIsFree) {
    const FarmContent content{{.Builds = {{45, -18, "guest_house"}, {48, -21, "mill"}}}};
    OpenServer(0, content.Path);
    EnterFarm();
    MapGrid& map = *Game::Here()->Map;
    const Object* alfred = map.Host().Find("person_alfred");
    ASSERT_TRUE(alfred);
    std::vector<Cell> seen;
    for (int second = 0; second < 60; ++second) {
        Wait(1);
        const auto at = map.GetCellCoordinates(alfred->WorldPosition().xy());
        if (second < 10 || !at) continue;  // Alfred appears in the first ten seconds
        const CellAvailability* cell = map.AvailabilityOf(at->Iso);
        EXPECT_TRUE(cell && cell->Available) << "second " << second;
        if (seen.empty() || !(seen.back() == at->Iso)) seen.push_back(at->Iso);
    }
    EXPECT_GT(seen.size(), 4u);
}

TEST_F(PlayedTest, AlfredIsNotInTwoPlacesAtOnce) {
    const FarmContent content{{.Builds = {{45, -18, "guest_house"}}}};
    OpenServer(0, content.Path);
    EnterFarm();
    const auto* alfred = Game::Here()->Map->Host().Find("person_alfred")->Get<SkeletonAnimator>();
    Wait(10);
    EXPECT_TRUE(alfred->Enabled());
    auto& expedition = *MyFarm().player.Expedition;
    const auto before = std::exchange(expedition.Timer, Net::AuthResponse::Timer{GameClock::Now(), 3600});
    Game::Here()->CamController->GoToZoomByStep({60, 0}, 1, false);  // Alfred leaves only while he is out of sight
    Until("Alfred to leave for the sea", [&] { return Screen::Draw(), !alfred->Enabled(); }, 60);
    expedition.Timer = before;
    Until("Alfred to come back", [&] { return alfred->Enabled(); }, 60);
}

TEST_F(PlayedTest, AFarmAtRestIsNotDrawnInEveryFrame) {
    const FarmContent content{
        {.Builds = {{45, -18, "guest_house"}, {48, -21, "pond"}, {51, -21, "hen_house"}, {55, -12, "bronze_chest"}}}};
    OpenServer(0, content.Path);
    EnterFarm();
    Wait(10);
    int drawn = 0;
    for (int frame = 0; frame < 500; ++frame) {
        Frames(1);
        Screen::Draw();
        drawn += !Screen::Changed().empty();
    }
    EXPECT_GT(drawn, 100) << "animations must still be drawn";
    EXPECT_LT(drawn, 280);
}
