#include <gtest/gtest.h>

#include "engine/draw/TextLayout.h"

namespace {

TextLayout Text(std::string_view text, Vec2 box, TextStyle style = {}) {
    TextLayout layout;
    layout.SetStyle(style);
    layout.SetBox(box);
    layout.SetText(text);
    return layout;
}

TEST(TextLayout, ReadsTagsAndKeepsOtherText) {
    struct {
        const char *text, *plain;
        int letters;
    } cases[] = {
        {"plain", "plain", 5},
        {"<b>bold</b>", "bold", 4},
        {"<color=red>a</color><color=#00ff0080>b</color>", "ab", 2},
        {"<size=150%>a</size><size=40>b", "ab", 2},
        {"a<br>b", "a\nb", 3},
        {"1 < 2 <3", "1 < 2 <3", 8},
        {"<color=nonsense>a", "<color=nonsense>a", 17},
        {"<unknown>", "<unknown>", 9},
        {"Дом 農場", "Дом 農場", 6},
    };
    for (auto& one : cases) {
        EXPECT_EQ(WithoutTags(one.text), one.plain);
        EXPECT_EQ(Text(one.text, {900, 100}).LetterCount(), one.letters) << one.text;
    }
    std::string name = "<size=900><b>Bo</b>";
    EXPECT_EQ(Text(EscapeTags(name), {900, 100}).LetterCount(), int(name.size())) << "a player's name never is a tag";
    EXPECT_EQ(Text("\xff\xe2x", {900, 100}).LetterCount(), 3) << "broken text is shown, not read past its end";
}

TEST(TextLayout, BreaksLinesWhereALanguageMay) {
    EXPECT_EQ(Text("one two three", {900, 100}).LineCount(), 1);
    EXPECT_EQ(Text("one\ntwo\n", {900, 100}).LineCount(), 3);
    TextLayout words = Text("one two three", {Text("one two", {900, 100}).UsedSize().x + 1, 200});
    EXPECT_EQ(words.LineCount(), 2);
    EXPECT_LT(words.CaretAt(8).y, words.CaretAt(0).y) << "'three' is in the second line";
    // No line begins with the full stop.
    TextLayout japanese = Text("ああああ。", {Text("ああああ", {900, 100}).UsedSize().x + 1, 200});
    EXPECT_LT(japanese.CaretAt(3).y, japanese.CaretAt(2).y);
    EXPECT_EQ(Text("one two three", {30, 20}, {.Wrap = false}).LineCount(), 1);
    // In centred text no word stands alone in the last line, even if the paragraph above is wider.
    const float width = Text("one two three four", {900, 100}).UsedSize().x + 1;
    TextLayout middle = Text("one two three four\none two three four five", {width, 200}, {.AlignX = 0.5f});
    EXPECT_EQ(middle.LineCount(), 3);
    EXPECT_EQ(middle.CaretAt(34).y, middle.CaretAt(39).y) << "'four' goes with 'five'";
}

// Each box is two thirds as wide as its text, so the text takes two lines.
TEST(TextLayout, KeepsPhrasesWhole) {
    struct {
        const char* text;
        int second;  // the first letter of the second line
    } cases[] = {
        {"今日はマギーが長ぐつで踊ります。", 7},
        {"最初の友だちを見つけよう！", 7},
        {"シーズン課題チケット", 6},
        {"これはお得です", 3},
        {"Каждое утро в большом городе", 12},
        {"Une caisse du sous-marin", 14},
    };
    for (const auto& [text, second] : cases) {
        const float line = Text(text, {900, 100}).UsedSize().x / 1.5f;
        const TextLayout set = Text(text, {line, 200});
        EXPECT_EQ(set.LineCount(), 2) << text;
        EXPECT_GT(set.CaretAt(second - 1).y, set.CaretAt(second).y) << text;
    }
}

TEST(TextLayout, ShrinksUntilItFits) {
    const char* text = "A rather long line for a small button";
    TextLayout small = Text(text, {120, 40}, {.Size = 40, .MinSize = 4});
    EXPECT_LT(small.FontSize(), 20);
    EXPECT_GT(small.FontSize(), 4);
    EXPECT_LE(small.UsedSize().x, 120.1f);
    EXPECT_LE(small.UsedSize().y, 40.1f);
    EXPECT_EQ(Text(text, {120, 40}, {.Size = 40, .MinSize = 30}).FontSize(), 30) << "never below its smallest size";
    EXPECT_EQ(Text("ok", {120, 60}, {.Size = 40, .MinSize = 4}).FontSize(), 40) << "never above its own size";
}

TEST(TextLayout, FindsLettersForACaret) {
    TextLayout text = Text("abc\ndef", {200, 100}, {.AlignX = 0, .AlignY = 1});
    for (int letter = 0; letter <= 7; ++letter) EXPECT_EQ(text.LetterAt(text.CaretAt(letter)), letter);
    EXPECT_EQ(text.LetterAt({199, text.CaretAt(0).y}), 3) << "right of the first line";
    EXPECT_EQ(text.LetterAt({199, -50}), 7) << "below everything";
    Vec2 preferred = text.PreferredSize();
    EXPECT_EQ(Text("abc\ndef", preferred).LineCount(), 2) << "the preferred size is enough";
}

}  // namespace
