#pragma once

#include <string>
#include <string_view>

#include "TempFolder.h"
#include "server/Content.h"

using Server::NewPlayer;

// A content folder for a test: the game's own content with another farm for new players.
struct FarmContent : TempFolder {
    // By default the player is called Ann and has the first region, and barn and silo hold 50 each. Unless `news` is set, there
    // are no windows that open by themselves with a new farm: sales, calendar, season.
    explicit FarmContent(NewPlayer newPlayer, bool news = false);
    explicit FarmContent(std::string_view newPlayer, bool news = false);  // the text of config/newPlayer.json

    void SetFarm(NewPlayer newPlayer);
    // Replaces the first `from` in a table of this folder.
    void Change(const std::string& table, const std::string& from, const std::string& to);
    void SetConst(const std::string& key, const std::string& value);
    // Replaces the value that follows `words` in the table.
    void SetAfter(const std::string& table, const std::string& words, const std::string& value);
    void Write(const std::string& table, std::string_view text);

 private:
    std::string Read(const std::string& table) const;
};
