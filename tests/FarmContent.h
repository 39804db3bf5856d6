#pragma once

#include <string>
#include <string_view>

#include "TempFolder.h"
#include "server/Content.h"

using Server::NewPlayer;

// The game's content, but another farm for new players: tests begin where it gets interesting.
struct FarmContent : TempFolder {
    // Who is left without a name is called Ann, has the first land, and a barn and a silo for fifty each. With `news`, what shows
    // itself when a farm opens lies over it at first.
    explicit FarmContent(NewPlayer newPlayer, bool news = false);
    explicit FarmContent(std::string_view newPlayer, bool news = false);  // as config/newPlayer.json has it

    void SetFarm(NewPlayer newPlayer);
    // Another value in a table of this folder.
    void Change(const std::string& table, const std::string& from, const std::string& to);
    void SetConst(const std::string& key, const std::string& value);
    // What stands behind these words becomes that value.
    void SetAfter(const std::string& table, const std::string& words, const std::string& value);
    void Write(const std::string& table, std::string_view text);

 private:
    std::string Read(const std::string& table) const;
};
