#include <gtest/gtest.h>

#include "FarmContent.h"
#include "PlayedTest.h"
#include "app/InsideServer.h"
#include "base/Clock.h"
#include "engine/App.h"
#include "engine/Moments.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "engine/draw/Screen.h"
#include "engine/ui/RectTransform.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/farm/LoadingCanvas.h"
#include "game/map/Game.h"
#include "game/net/Operation.h"
#include "server/GameServer.h"

namespace {

TEST_F(PlayedTest, ATouchSkipsTheLogoAndSpeedsUpTheProgressBar) {
    Options::Current().SkipIntro = false;
    OpenServer();
    for (const auto& [touches, least, most] : {std::tuple{false, 6.2, 12.0}, {true, 0.0, 2.5}}) {
        Reopen();
        DataStoreManager::Instance().Options().IsStoryShowed = true;
        const double start = ClockSeconds();
        Until("logo");
        if (touches) Tap({700, 400});
        Until("farm");
        EXPECT_GE(ClockSeconds() - start, least);
        EXPECT_LE(ClockSeconds() - start, most);
    }
}

TEST_F(PlayedTest, TheStorysPicturesFillAWindowOfAnyShape) {
    Options::Current().SkipIntro = false;
    OpenServer();
    Reopen();
    Until("logo");
    Tap({700, 400});
    Until("StoryPicture");
    for (const auto& [width, height] : {std::pair{1080, 810}, {1440, 600}}) {
        Screen::Resize(width, height);
        App::Resized();
        const Rect picture = World::FindComponent<LoadingCanvas>()->Host().Need("StoryImage").Rect->OnScreen();
        EXPECT_TRUE(picture.x < 1 && picture.Right() > width - 1 && picture.Top() > height - 1) << width;
    }
}

// A server may answer that the player is still logged in. Then the game goes on with the reply of its last own login, not with
// the farm of the friend.
TEST_F(PlayedTest, ARestartDuringAVisitLeadsToTheOwnFarm) {
    const FarmContent content{{.Level = 9}};
    OpenServer(0, content.Path);
    EnterFarm();
    const std::int64_t self = Player().ShortUid;
    Visit(MakeFriend());
    Wait(3);
    Http::AnswerInside(kInside, [&](const HttpRequest& request) {
        HttpAnswer answer = AnswerInside(*server, request);
        const bool logsIn = !request.Fields.empty() && request.Fields[0].second.find("session.auth") != std::string::npos;
        if (!logsIn) return answer;
        AdvanceClock(20);  // a slow connection
        answer.Body = R"({"error": {"code": 18, "cid": 1}})";
        return answer;
    });
    Moments::Clear();
    Operations::Restart();
    Until("farm");
    EXPECT_EQ(Player().ShortUid, self);
    EXPECT_NEAR(GameClock::NowAtHome(), server->Now(), 2);
    // The server has carried out the login all the same, and counted a visit.
    Player().Service = server->PlayerOf(Global::Instance()->UserID())->Service;
}

}  // namespace
