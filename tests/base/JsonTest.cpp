#include "base/Json.h"

#include <map>

#include <gtest/gtest.h>

namespace {

enum class Weather { Sunny, Rainy };
constexpr std::string_view kWeathers[] = {"sunny", "rainy"};
constexpr std::span<const std::string_view> Names(Weather) { return kWeathers; }

enum class Season : std::uint8_t { Spring, Summer };

struct Leaf {
    std::string Name;
    std::int64_t Amount = 0;
    friend void Describe(Fields& f, Leaf& l) { f("name", l.Name)("amount", l.Amount); }
};

struct Tree {
    bool Fruit = false;
    std::int8_t Small = 0;
    std::uint32_t Wide = 7;
    float Height = 0;
    double Width = 0;
    std::string Kind = "oak";
    Weather Sky = Weather::Sunny;
    Season When = Season::Spring;
    RawJson Note;
    std::optional<std::string> Owner;
    std::shared_ptr<Leaf> Best;
    std::vector<Leaf> Leaves;
    std::vector<std::shared_ptr<Leaf>> Kept;
    std::map<std::string, Leaf> ByName;
    std::map<std::int64_t, double> ByNumber;
    friend void Describe(Fields& f, Tree& t) {
        f("fruit", t.Fruit)("small", t.Small)("wide", t.Wide)("height", t.Height)("width", t.Width)("kind", t.Kind);
        f("sky", t.Sky)("when", t.When)("note", t.Note)("owner", t.Owner)("best", t.Best)("leaves", t.Leaves)("kept", t.Kept);
        f("byName", t.ByName)("byNumber", t.ByNumber);
    }
};

constexpr std::string_view kFull =
    R"({"fruit":true,"small":-5,"wide":4000000000,"height":1.5,"width":0.1,"kind":"ash \"1\"\n\u001f","sky":"rainy","when":1,)"
    R"("note":{"a":[1,null,"x"]},"owner":"","best":{"name":"b","amount":1},"leaves":[{"name":"l","amount":-2}],)"
    R"("kept":[{"name":"k","amount":3}],"byName":{"n":{"amount":4}},"byNumber":{"-7":2.5}})";

TEST(Json, WritesWhatItReads) {
    Tree tree;
    std::string error;
    ASSERT_TRUE(FromJson(kFull, tree, &error)) << error;
    EXPECT_EQ(ToJson(tree), kFull);
    EXPECT_EQ(ToJson(Leaf{}), R"({"amount":0})");
    EXPECT_EQ(ToWholeJson(Leaf{}), R"({"name":"","amount":0})");
}

TEST(Json, KeepsMembersThatAreMissingNullOrUnknown) {
    Tree tree;
    std::string error;
    ASSERT_TRUE(FromJson(
        R"( {"x":{"y":[1,{"z":"}"}]},"kind":null,"wide":null,"w\u0069dth":2,"fruit":true,"leaves":[{"amount":1}],"kept":[null,{"amount":2},null]} )",
        tree, &error))
        << error;
    EXPECT_EQ(tree.Kind, "oak");
    EXPECT_EQ(tree.Wide, 7u);
    EXPECT_EQ(tree.Width, 2);
    EXPECT_TRUE(tree.Fruit);
    EXPECT_EQ(tree.Leaves.at(0).Amount, 1);
    ASSERT_EQ(tree.Kept.size(), 1u);
    EXPECT_EQ(tree.Kept[0]->Amount, 2);
}

TEST(Json, ReadsSingleValues) {
    std::int64_t number = 0;
    std::string text;
    bool flag = false;
    EXPECT_TRUE(FromJson(" 12 ", number));
    EXPECT_TRUE(FromJson(R"("\ud83c\udf3e \u00e9")", text));
    EXPECT_TRUE(FromJson("true", flag));
    EXPECT_EQ(number, 12);
    EXPECT_EQ(text, "\U0001F33E \u00e9");
    EXPECT_TRUE(flag);
}

TEST(Json, RefusesBrokenTexts) {
    const std::string deep(100000, '[');
    const std::string deepUnknown = R"({"x":)" + std::string(5000, '[') + std::string(5000, ']') + "}";
    const std::string cases[] = {
        "",
        " ",
        "{",
        "}",
        "[]",
        "12",
        "{} x",
        "{}{}",
        "{\"fruit\"}",
        "{\"fruit\":}",
        "{\"fruit\":tru}",
        "{\"fruit\":1}",
        "{\"fruit\":true",
        "{\"fruit\":true,}",
        "{\"fruit\" true}",
        "{fruit:true}",
        "{\"small\":200}",
        "{\"small\":1.5}",
        "{\"small\":\"1\"}",
        "{\"wide\":-1}",
        "{\"wide\":1e99}",
        "{\"wide\":123456789012345678901234567890}",
        "{\"width\":1e999}",
        "{\"width\":1.}",
        "{\"kind\":\"x}",
        "{\"kind\":\"\\ud83c\"}",
        "{\"kind\":\"\\q\"}",
        "{\"kind\":\"\xff\"}",
        "{\"kind\":{}}",
        "{\"sky\":\"foggy\"}",
        "{\"note\":{\"a\":nul}}",
        "{\"x\":[1 2]}",
        "{\"x\":{\"a\":1]}",
        "{\"leaves\":{}}",
        "{\"leaves\":[{]}",
        "{\"leaves\":[{}",
        "{\"byNumber\":{\"a\":1}}",
        "{\"best\":[]}",
        "{\"best\":{\"name\":\"x\"}",
        deep,
        deepUnknown,
    };
    for (const std::string& text : cases) {
        Tree tree;
        std::string error;
        EXPECT_FALSE(FromJson(text, tree, &error)) << text.substr(0, 60);
        EXPECT_FALSE(error.empty()) << text.substr(0, 60);
    }
    Tree tree;
    std::string error;
    FromJson(R"({"byName":{"n":{}},"leaves":[{},{"amount":"x"}]})", tree, &error);
    EXPECT_EQ(error, "leaves[1].amount: not a whole number");
    EXPECT_FALSE(FromJson("{\"leaves\": [\n{\"amount\": 1},\n{\"amount\": 2}\n{\"amount\": 3}\n]}", tree, &error));
    EXPECT_TRUE(error.ends_with(", near line 4")) << "a forgotten comma: " << error;
}

TEST(Json, NamesTheFirstDifference) {
    Tree left, right;
    ASSERT_TRUE(FromJson(kFull, left) && FromJson(kFull, right));
    EXPECT_TRUE(Equal(left, right));
    EXPECT_EQ(Difference(left, right), "");
    right.Kept[0]->Name = "other";
    EXPECT_EQ(Difference(left, right), R"(kept[0].name: "k", not "other")");
    right.ByName.clear();
    right.Best = nullptr;
    right.Leaves.emplace_back();
    std::vector<std::string> paths;
    ForEachDifference(left, right, [&](const std::string& path, auto&, auto&) { paths.push_back(path); });
    EXPECT_EQ(paths, (std::vector<std::string>{"best", "leaves[1]", "kept[0].name", "byName.n"}));
}

TEST(Json, ClonesShareNothing) {
    Tree tree;
    ASSERT_TRUE(FromJson(kFull, tree));
    const Tree copy = Clone(tree);
    EXPECT_TRUE(Equal(tree, copy));
    tree.Kept[0]->Amount = 99;
    tree.Best->Amount = 99;
    EXPECT_EQ(copy.Kept[0]->Amount, 3);
    EXPECT_EQ(copy.Best->Amount, 1);
}

}  // namespace
