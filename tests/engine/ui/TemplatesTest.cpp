#include "UiTest.h"
#include "base/Fault.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"

namespace {
class TemplatesTest : public UiTest {};

TEST_F(TemplatesTest, PartsTakeParametersAttributesAndContent) {
    Templates::AddText("parts.xml", R"(
        <Part name="Frame" title="none" close="true">
          <Image width="300"><Label name="Title" text="{title}!"/><Object name="Inside"><Slot/></Object><Object name="Close" if="{close}"/></Image>
        </Part>
        <Part name="Note" says=""><Frame title="{says}" close="false"><Label name="Said" text="{says}"/><Slot/></Frame></Part>)");
    Object& made = Build("<Note says='Hello' width='500' height='100'><Object name='Mine'/></Note>");
    EXPECT_EQ(made.Need<Label>("Title").Text(), "Hello!");
    EXPECT_EQ(made.Need("Inside").Need<Label>("Said").Text(), "Hello");
    EXPECT_EQ(made.Need("Mine").Parent(), &made.Need("Inside"));
    EXPECT_FALSE(made.Find("Close"));
    EXPECT_EQ(made.Rect->Width(), 500);
    EXPECT_EQ(log, "");
}

TEST_F(TemplatesTest, StylesGiveWhatTheElementDoesNotSay) {
    Templates::AddText(
        "styles.xml",
        "<Style name='Label' font='20'/><Style name='loud' font='50' text='?'/><Colors name='red' face='#ff0000'/>");
    Object& made = Build("<Object><Label name='A'/><Label name='B' style='loud' text='mine' colors='red'/></Object>");
    EXPECT_EQ(made.Need<Label>("A").Style().Size, 20);
    EXPECT_EQ(made.Need<Label>("B").Style().Size, 50);
    EXPECT_EQ(made.Need<Label>("B").Text(), "mine");
    EXPECT_EQ(made.Need<Label>("B").Style().Colors.Face, (Color{1, 0, 0, 1}));
}

struct MistakeCase {
    const char* xml;
    const char* message;
};

TEST_F(TemplatesTest, MistakesNameFileLineAndElement) {
    constexpr MistakeCase kCases[] = {
        {"<Object>\n<Wibble/></Object>", "Test.xml:2 <Wibble>: there is neither such an element nor such a template"},
        {"<Object class='Wobble'/>", "Test.xml:1 <Object>: there is no class \"Wobble\""},
        {"<Object>\n\n<Label widht='4'/></Object>", "Test.xml:3 <Label>: unknown attribute \"widht\""},
        {"<Object>\n<Label></Object>", "Test.xml:2:"},
        {"<Object style='nice'/>", "there is no style \"nice\""},
    };
    for (auto& one : kCases) {
        log.clear();
        Templates::AddText("Test.xml", one.xml);
        Templates::Make("Test", canvas);
        EXPECT_NE(log.find(one.message), log.npos) << one.xml << "\n" << log;
    }
    try {
        Build("<Object name='Window'/>").Need<Button>("ButtonBuy");
        FAIL();
    } catch (const Fault& fault) {
        EXPECT_NE(std::string(fault.what()).find("'Test' lacks 'ButtonBuy'"), std::string::npos) << fault.what();
    }
}

// Each part contains ten of the one before, so the last would make 10^14 objects. Templates may come from a server.
TEST_F(TemplatesTest, PartsThatMultiplyAreLimited) {
    std::string parts = "<Part name='P0'><Object/></Part>";
    for (int i = 1; i < 15; ++i) {
        const std::string inner = "<P" + std::to_string(i - 1) + " x='{x}{x}{x}{x}'/>";
        parts += "<Part name='P" + std::to_string(i) + "' x='long'><Object>";
        for (int k = 0; k < 10; ++k) parts += inner;
        parts += "</Object></Part>";
    }
    Templates::AddText("parts.xml", parts);
    Build("<P14/>");
    EXPECT_NE(log.find("is too large"), log.npos);
}

TEST_F(TemplatesTest, TextsByKeyFollowTheLanguage) {
    std::string language = "en";
    Texts::Find = [&](const std::string& key, const Texts::Values& values) {
        return language + ":" + key + (values.empty() ? "" : values.begin()->second);
    };
    Object& made = Build("<Object><Label name='A' key='hello'/><Label name='B' key='gone'/><Label name='C'/></Object>");
    made.Need<Label>("B").SetText("by hand");
    made.Need<Label>("C").SetKey("level", {{"n", "5"}});
    language = "de";
    Texts::Changed();
    EXPECT_EQ(made.Need<Label>("A").Text(), "de:hello");
    EXPECT_EQ(made.Need<Label>("B").Text(), "by hand");
    EXPECT_EQ(made.Need<Label>("C").Text(), "de:level5");
    Texts::Find = {};
}

TEST_F(TemplatesTest, WidgetsFindTheirPieces) {
    Object& made = Build(R"(<Object class="Tabs">
        <Image name="Slider" class="Slider" left="0" bottom="0" width="200" height="20"><Object><Image name="Fill"/><Image name="Handle" size="20 20"/></Object></Image>
        <Image name="One" class="Toggle" left="0" bottom="100" width="50" height="50"><Object name="On"/><Object name="Off"/></Image>
        <Image name="Two" class="Toggle" left="60" bottom="100" width="50" height="50"/>
        <Image name="Field" class="TextField" left="0" bottom="200" width="200" height="50"><Label name="Text"/><Label name="Placeholder"/><Object name="Caret"/></Image></Object>)");
    auto tap = [](Vec2 at) { EventSystem::Press(0, at), EventSystem::Release(0, at); };
    tap({50, 10});
    EXPECT_FLOAT_EQ(made.Need<Slider>("Slider").Value(), 0.25f);
    EXPECT_FLOAT_EQ(made.Need("Slider").Need("Fill").Rect->Width(), 50);

    tap({10, 110});
    EXPECT_TRUE(made.Need("One").Need("On").ActiveSelf());
    tap({70, 110});
    tap({70, 110});  // the chosen one stays on
    EXPECT_FALSE(made.Need<Toggle>("One").IsOn());
    EXPECT_TRUE(made.Need<Toggle>("Two").IsOn());

    TextField& field = made.Need<TextField>("Field");
    field.Limit = 5;
    std::string submitted;
    field.OnSubmit.Listen(made, [&](const std::string& text) { submitted = text; });
    tap({100, 225});
    ASSERT_TRUE(field.Focused());
    field.Type("Fürst<b>");
    EXPECT_EQ(field.Text(), "Fürst");
    field.PressKey(Key::Left);
    field.PressKey(Key::Backspace);
    field.Type("n");
    field.PressKey(Key::Enter);
    EXPECT_EQ(submitted, "Fürnt");
    EXPECT_FALSE(field.Focused());
}
}  // namespace
