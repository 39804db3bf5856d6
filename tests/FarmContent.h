#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>

#include "TempFolder.h"
#include "base/Paths.h"

// The game's content, but another farm for new players: tests begin where it gets interesting.
struct FarmContent : TempFolder {
    explicit FarmContent(std::string_view newPlayer) {
        namespace fs = std::filesystem;
        const auto link = [](const fs::path& from, const fs::path& below) {
            for (const auto& entry : fs::directory_iterator(from))
                if (const auto name = entry.path().filename(); name != "config" && name != "newPlayer.json" && name != "groups")
                    fs::create_symlink(entry.path(), below / name);
        };
        const fs::path game(ContentFolder()), mine(Path);
        fs::create_directories(mine / "config");
        link(game, mine);
        link(game / "config", mine / "config");
        std::ofstream(mine / "config" / "newPlayer.json") << newPlayer;
        HangUpCalendar(false);
    }
    // It opens by itself, so only those have one who ask for it.
    void HangUpCalendar(bool hangs) {
        const auto row = [](bool on) { return std::string(R"("dailyBonusEnable", "value": )") + (on ? "true" : "false"); };
        Change("constDatas", row(!hangs), row(hangs));
    }

    // Another value in a table of this folder.
    void Change(const std::string& table, const std::string& from, const std::string& to) {
        const std::string file = Path + "/config/" + table + ".json";
        std::ostringstream read;
        read << std::ifstream(file).rdbuf();
        std::string text = read.str();
        const std::size_t at = text.find(from);
        if (at == text.npos) throw std::runtime_error(table + " has no " + from);
        text.replace(at, from.size(), to);
        std::filesystem::remove(file);
        std::ofstream(file) << text;
    }
};
