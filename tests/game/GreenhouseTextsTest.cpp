#include "game/greenhouse/GreenhouseTexts.h"

#include "FarmTest.h"
#include "engine/draw/Renderer.h"
#include "game/core/LocalizeManager.h"

TEST_F(GameTest, WeightsLeaveOutWhatIsZero) {
    struct Case {
        double grams;
        const char* text;  // has keys in place of words, because no texts are loaded
    };
    constexpr Case kCases[] = {
        {0, "1weight.g"},
        {999.9, "999weight.g"},
        {1000, "1weight.kg "},
        {1500, "1weight.kg 500weight.g"},
        {1'500'000, "1weight.t 500weight.kg "},
        {2'000'003, "2weight.t 3weight.g"},
    };
    for (const Case& one : kCases) EXPECT_EQ(GreenhouseUtils::ParseWeight(one.grams), one.text);
}

TEST_F(FarmTest, WhereNothingGrowsNoWeightIsTold) {
    const auto& stand = Add("decor_giant_pumpkin", 50, -16);
    Open();
    LocalizeManager::Instance().SetLanguage(ELanguage::DE);
    for (const WorldText* sign : ViewOf(stand).Host().AllInChildren<WorldText>()) EXPECT_EQ(sign->Layout().Text(), "");
}
