#include "FarmContent.h"

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "base/Json.h"
#include "base/Paths.h"

namespace fs = std::filesystem;

namespace {

std::string Described(NewPlayer player) {
    if (player.Name.empty()) player.Name = "Ann";
    if (player.Regions.empty()) player.Regions = {"_0"};
    for (const char* room : {"barnCapacity", "siloCapacity"}) player.Custom.try_emplace(room, 50);
    // Starts these timers now, as on every new farm. Without autoGrassTimer the grass of many years would grow at once, on
    // random cells.
    for (const char* timer : {"autoGrassTimer", "giftTimer"})
        if (!player.Custom.contains(timer)) player.CustomNow.push_back(timer);
    return ToJson(player);
}

}  // namespace

FarmContent::FarmContent(NewPlayer newPlayer, bool news) : FarmContent(Described(std::move(newPlayer)), news) {}

FarmContent::FarmContent(std::string_view newPlayer, bool news) {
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
    if (news) return;
    Write("saleDatas", "[]");
    SetConst("dailyBonusEnable", "false");
    SetConst("seasonMinLevel", "1000");
}

void FarmContent::SetFarm(NewPlayer newPlayer) { Write("newPlayer", Described(std::move(newPlayer))); }

void FarmContent::Change(const std::string& table, const std::string& from, const std::string& to) {
    std::string text = Read(table);
    const std::size_t at = text.find(from);
    if (at == text.npos) throw std::runtime_error(table + " has no " + from);
    Write(table, text.replace(at, from.size(), to));
}

void FarmContent::SetConst(const std::string& key, const std::string& value) {
    SetAfter("constDatas", "\"" + key + "\", \"value\": ", value);
}

void FarmContent::SetAfter(const std::string& table, const std::string& words, const std::string& value) {
    std::string text = Read(table);
    const std::size_t at = text.find(words), begin = at + words.size();
    if (at == text.npos) throw std::runtime_error(table + " has no " + words);
    Write(table, text.replace(begin, text.find_first_of(",}", begin) - begin, value));
}

void FarmContent::Write(const std::string& table, std::string_view text) {
    const fs::path file = Path + "/config/" + table + ".json";
    fs::create_directories(file.parent_path());
    fs::remove(file);  // a link to the game's own file, which must stay as it is
    std::ofstream(file) << text;
}

std::string FarmContent::Read(const std::string& table) const {
    std::ostringstream read;
    read << std::ifstream(Path + "/config/" + table + ".json").rdbuf();
    return read.str();
}
