#include <gtest/gtest.h>

#include "PlayedTest.h"
#include "base/Clock.h"
#include "engine/Options.h"
#include "game/core/DataStoreManager.h"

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

}  // namespace
