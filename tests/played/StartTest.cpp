#include <gtest/gtest.h>

#include "PlayedTest.h"
#include "base/Clock.h"
#include "engine/App.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "engine/draw/Screen.h"
#include "engine/ui/RectTransform.h"
#include "game/core/DataStoreManager.h"
#include "game/farm/LoadingCanvas.h"

namespace {

TEST_F(PlayedTest, ATouchEndsTheLogoAndHurriesTheBar) {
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

TEST_F(PlayedTest, TheStorysPicturesCoverAWindowOfAnotherShape) {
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

}  // namespace
