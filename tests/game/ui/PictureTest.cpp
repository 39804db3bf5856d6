#include "WindowTest.h"
#include "base/Paths.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Canvas.h"

namespace {
constexpr int kAcross = 20, kDown = 15;

// Scales the picture down to the mean colour of each block of kAcross x kDown pixels. Small changes of letters and edges hardly
// count, a missing widget does.
Picture Coarse(const Picture& picture) {
    Picture small(picture.Width() / kAcross, picture.Height() / kDown);
    for (int y = 0; y < small.Height(); ++y)
        for (int x = 0; x < small.Width(); ++x) {
            std::uint32_t mean = 0xff000000;
            for (int shift : {0, 8, 16}) {
                std::uint32_t sum = 0;
                for (int i = 0; i < kAcross * kDown; ++i)
                    sum += picture.At(x * kAcross + i % kAcross, y * kDown + i / kAcross) >> shift & 255;
                mean |= sum / (kAcross * kDown) << shift;
            }
            small.Row(y)[x] = mean;
        }
    return small;
}

TEST_F(WindowTest, TheWidgetsLookAsTheyDid) {
    Screen::AddLayer(100, Canvas::DrawAll);
    BuildWidgetsScene();
    Frame();
    UpdateLayouts();
    Screen::Draw();
    Screen::ClearLayers();
    Picture now = Coarse(Screen::Shown()), then;
    Screen::Shown().SavePng(BuildFolder("/widgets.png"));
    now.SavePng(BuildFolder("/widgets.small.png"));
    ASSERT_TRUE(then.LoadPng(ContentFolder("/../tests/game/ui/widgets.small.png")));
    ASSERT_EQ(now.Area(), then.Area());
    int different = 0;
    for (int i = 0; i < now.Width() * now.Height(); ++i)
        for (int shift : {0, 8, 16})
            different += std::abs(int(now.Row(0)[i] >> shift & 255) - int(then.Row(0)[i] >> shift & 255)) > 24;
    EXPECT_LT(different, 12) << "Look at " << BuildFolder("/widgets.png")
                             << ". If the change is intended, copy widgets.small.png from there to tests/game/ui/";
}
}  // namespace
