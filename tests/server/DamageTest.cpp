// All players can still log in after a disk has damaged the farms' file.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <set>
#include <sstream>

#include "FarmContent.h"
#include "server/Playmate.h"

namespace {

namespace fs = std::filesystem;

constexpr int kPlayers = 25;
constexpr std::int64_t kPage = 4096;

std::string LoginOf(int player) { return "gen_player_" + std::to_string(10 + player); }

void Write(const std::string& file, std::int64_t at, const std::string& bytes) {
    std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(at) << bytes;
}

std::string TextOf(const std::string& file) {
    std::ostringstream read;
    read << std::ifstream(file, std::ios::binary).rdbuf();
    return read.str();
}

struct Damage {
    const char* what;
    void (*happens)(const std::string& file, std::mt19937& dice);
    bool losesNothing = false;  // because the server can restore this without copies
};
constexpr Damage kDamages[] = {
    {"a letter of many logins, in the table or in its index",
     [](auto& file, auto& dice) {
         const std::string text = TextOf(file);
         std::set<std::string> hit;
         for (std::size_t at = 0; (at = text.find("gen_player_", at)) != text.npos; at += 10)
             if (dice() % 3 == 0 && hit.insert(text.substr(at, 13)).second) Write(file, std::int64_t(at) + 5, "x");
     },
     true},
    {"the counter of players",
     [](auto& file, auto&) {
         const std::string text = TextOf(file);
         for (std::size_t at = 2; (at = text.find("player", at)) != text.npos; ++at)
             if (text[at - 2] == 2 * 6 + 13) Write(file, std::int64_t(at), "x");  // SQLite's code for a text of six letters
     },
     true},
    {"a letter of a column's name",
     [](auto& file, auto& dice) {
         constexpr const char* kColumns[] = {"level BIGINT", "day BIGINT", "told BIGINT", "value TEXT"};
         Write(file, std::int64_t(TextOf(file).find(kColumns[dice() % std::size(kColumns)])), "x");
     },
     true},
    {"pages full of zeros",
     [](auto& file, auto& dice) {
         for (int i = 0; i < 6; ++i)
             Write(file, kPage * std::int64_t(1 + dice() % (fs::file_size(file) / kPage - 1)), std::string(kPage, 0));
     }},
    {"pages of something else",
     [](auto& file, auto& dice) {
         for (int i = 0; i < 6; ++i) {
             std::string page(kPage, 0);
             for (char& byte : page) byte = char(dice());
             Write(file, kPage * std::int64_t(1 + dice() % (fs::file_size(file) / kPage - 1)), page);
         }
     }},
    {"single bytes",
     [](auto& file, auto& dice) {
         for (int i = 0; i < 50; ++i)
             Write(file, 100 + std::int64_t(dice() % (fs::file_size(file) - 100)), std::string(1, char(dice())));
     }},
    {"the end is gone", [](auto& file, auto& dice) { fs::resize_file(file, fs::file_size(file) / 10 * (5 + dice() % 5)); }},
    {"the first page", [](auto& file, auto&) { Write(file, 0, std::string(kPage, 'x')); }},
};

}  // namespace

// DAMAGES=100 tries each kind of damage a hundred times.
TEST(Damage, KeepsNoPlayerFromLoggingIn) {
    const FarmContent content(
        {.Level = 3, .Consums = {{"coins", 7}}, .Builds = {{50, -16, "barn"}, {45, -16, "field"}, {46, -16, "field"}}});
    const TempFolder before;
    const auto options = [&](const TempFolder& data) {
        return ServerOptions{.Content = content.Path, .Data = data.Path, .Key = "key"};
    };
    {
        GameServer server(options(before));
        for (int i = 0; i < kPlayers; ++i) {
            Playmate mate(server, std::to_string(1'000'000'000 + i));
            mate.LogIn(LoginOf(i), "key");
            mate.Send(Requests::PlayerChangeName{"Player " + std::to_string(i)});
        }
    }
    fs::remove_all(before.Path + "/copies");
    GameServer{options(before)};  // the server makes a copy when it ends
    const char* told = std::getenv("DAMAGES");
    enum { WithCopies, WithoutCopies, WhileItRuns };
    for (int round = 0; round < (told ? std::atoi(told) : 1); ++round)
        for (const Damage& damage : kDamages)
            for (const int when : {WithCopies, WithoutCopies, WhileItRuns}) {
                SCOPED_TRACE(damage.what + std::string(" ") + std::to_string(when) + " " + std::to_string(round));
                const TempFolder data;
                fs::copy(before.Path, data.Path, fs::copy_options::recursive);
                if (when == WithoutCopies) fs::remove_all(data.Path + "/copies");
                std::mt19937 dice{unsigned(round)};
                if (when != WhileItRuns) damage.happens(data.Path + "/farms.db", dice);
                GameServer server(options(data));
                if (when == WhileItRuns) damage.happens(data.Path + "/farms.db", dice);
                int old = 0;
                for (int i = 0; i < kPlayers; ++i) {
                    Playmate mate(server, std::to_string(2'000'000'000 + i));
                    const auto answer = mate.LogIn(LoginOf(i), "key");
                    EXPECT_EQ(answer.status, 200) << i;
                    EXPECT_EQ(answer.error.Code, -1) << i;
                    const auto player = server.PlayerOf(LoginOf(i));
                    ASSERT_TRUE(player) << i;
                    old += player->Name == "Player " + std::to_string(i) && player->Builds.size() == 3;
                }
                EXPECT_EQ(Playmate(server, "3000000000").LogIn("gen_newcomer", "key").status, 200) << "a new player";
                if (when == WithCopies || (when == WithoutCopies && damage.losesNothing))
                    EXPECT_EQ(old, kPlayers) << "farms are as they were";
                if (told) std::printf("%s, %d: %d of %d\n", damage.what, when, old, kPlayers);
            }
}
