#include "FarmContent.h"
#include "PlayedTest.h"
#include "app/InsideServer.h"
#include "engine/Http.h"
#include "game/ui/DialogSystem.h"

namespace {

struct CatalystTest : PlayedTest {
    static const std::vector<std::string>& Offer() { return Player().Service.AxelProducts; }
    void OpenCatalyst() {
        Tap("catalyst");
        Until("the window", [] { return DialogSystem::IsOpen("DialogCatalyst"); });
    }

    FarmContent content{{.Level = 34, .Consums = {{"coins", 100}, {"ny_axel", 4}}, .Builds = {{50, -16, "catalyst"}}}};
};

}  // namespace

TEST_F(CatalystTest, AnOfferWaitsUntilOneIsChosen) {
    OpenServer(0, content.Path);
    EnterFarm();
    OpenCatalyst();
    Tap("ButtonAccelerate");
    Until("two products", [] { return Offer().size() == 2; });
    EXPECT_EQ(Amount("ny_axel"), 1);
    Wait(1);
    Tap("Reel1");
    EXPECT_EQ(Offer().size(), 2u) << "a tap on a reel that still turns chooses nothing";

    Reopen();
    Until("farm");
    OpenCatalyst();
    Wait(1);
    const std::string chosen = Offer().at(1);
    isCutOff = true;
    Tap("Reel2");
    Close();
    Tap("catalyst");
    Wait(1);
    EXPECT_FALSE(Sees("Reel1")) << "the player has chosen, but the server hasn't answered yet";
    isCutOff = false;
    Until("the choice", [&] { return Player().Axels.contains(chosen); });
    Wait(1);
    EXPECT_TRUE(Offer().empty());
    EXPECT_FALSE(Sees("Reel1"));
    EXPECT_TRUE(Sees("AccelerationRemainingTime"));
}

TEST_F(CatalystTest, AnEmptyReplyCostsNothing) {
    OpenServer(0, content.Path);
    EnterFarm();
    OpenCatalyst();
    UntilAnswered();
    Http::AnswerInside(kInside, [](const HttpRequest&) { return HttpAnswer{.Status = 200, .Body = R"({"response":[]})"}; });
    Tap("ButtonAccelerate");
    Wait(1);
    EXPECT_EQ(Amount("ny_axel"), 4);
    EXPECT_FALSE(Sees("Reel1"));
    Http::AnswerInside(kInside, [this](const HttpRequest& request) { return AnswerInside(*server, request); });
}
