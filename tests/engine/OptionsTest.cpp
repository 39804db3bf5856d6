#include <gtest/gtest.h>

#include "engine/Options.h"

TEST(Options, AreReadAsTheyAreWritten) {
    const char* words[] = {"--offscreen", "--until", "farm",      "--timeout=2.5", "--size",      "1440x810",
                           "LOCAL",       "port:",   "PORT:8080", "port:9",        "name:Ann Lee"};
    std::string error;
    Options options = Options::Parse(std::size(words), words, error);
    EXPECT_EQ(error, "");
    EXPECT_TRUE(options.Offscreen && options.Local);
    EXPECT_EQ(options.Until, "farm");
    EXPECT_EQ(options.Timeout, 2.5);
    EXPECT_EQ(options.Width * 10000 + options.Height, 14400810);
    EXPECT_EQ(options.Port, "8080");
    EXPECT_EQ(options.Name, "Ann Lee");
}

TEST(Options, NameTheWordThatIsWrong) {
    struct Case {
        std::vector<const char*> words;
        const char* names;
    } cases[] = {
        {{"--until"}, "--until needs a value"},
        {{"--ofscreen"}, "--ofscreen"},
        {{"--speed", "fast"}, "'fast'"},
        {{"--speed", "0"}, "--speed"},
        {{"--size", "1440*810"}, "'1440*810'"},
        {{"--language", "xx"}, "'xx'"},
        {{"--date", "2027-03-01 08:00"}, "'2027-03-01 08:00'"},
        {{"--date", "2027-02-29"}, "'2027-02-29'"},
        {{"farm"}, "'farm'"},
    };
    for (auto& one : cases) {
        std::string error;
        Options::Parse(int(one.words.size()), one.words.data(), error);
        EXPECT_NE(error.find(one.names), error.npos) << error;
        EXPECT_EQ(error.find('\n'), error.npos);
    }
}
