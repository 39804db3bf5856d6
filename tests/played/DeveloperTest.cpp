#include "FarmContent.h"
#include "PlayedTest.h"
#include "game/core/GameFarm.h"
#include "records/Social.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Seasons.h"

// The developers' window shows seasons and letters as players will see them.
TEST_F(PlayedTest, TheDevelopersWindowShowsAllSeasonsAndLetters) {
    const FarmContent content{{.Level = 9}};
    OpenServer(0, content.Path);
    EnterFarm();
    Open("StatManager");
    Tap("Tests");
    const auto look = [] { return SeasonUtils::GetActiveSeasonData(MyFarm())->DesignId; };
    const std::string before = look();
    Tap("Next season's look");
    EXPECT_NE(look(), before);

    for (const char* letter : {"Letter: decoration", "Letter: presents", "Letter: season"}) Tap(letter);
    EXPECT_EQ(Player().GiftMails.size(), 3u);
    const auto& config = MyFarm().config;
    for (const auto& letter : Player().GiftMails)
        for (const auto& present : letter->GiftMailRewards)
            EXPECT_TRUE(config.FindProduct(present.Gift->Type) || config.FindBuild(present.Gift->Type)) << present.Gift->Type;

    Reopen();  // the server doesn't know these letters
    Until("farm");
}
