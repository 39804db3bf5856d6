// The example of docs/templates.md: its code is compiled here, its template is opened.
#include "DialogGift.cpp"

#include "WindowTest.h"
#include "engine/Files.h"
#include "engine/ui/Canvas.h"

TEST_F(WindowTest, OpensTheExampleOfTheDocuments) {
    const std::string page = Files::Read(ContentFolder("/../docs/templates.md")).value();
    const std::size_t start = page.find("```xml\n") + 7;
    Templates::AddText("DialogGift.xml", page.substr(start, page.find("```", start) - start));
    Object* object = Templates::Make("DialogGift", &Canvas::Make("Dialogs", CanvasOrder::kDialogs).Host());
    ASSERT_TRUE(object);
    static constexpr WindowRow kRow = Window<DialogGift>();
    auto& dialog = static_cast<DialogGift&>(kRow.Add(*object));
    dialog.Setup(kRow);
    dialog.Activate("Maggy <b>", {"wheat", 3});
    Pass(0.4);
    EXPECT_TRUE(dialog.IsOpen());
    EXPECT_TRUE(Tap(dialog.Need("ButtonTake")));
    EXPECT_TRUE(dialog.IsCloseProcessing());
}
