#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "content/Pack.h"

// A part of the content that a game can download from its server: "sprites/map/barn", "templates/DialogShop.xml",
// "sounds/tap.ogg".
struct Thing {
    std::string Name;
    std::string Sum;        // SHA-256 of its content before compression
    std::int64_t Size = 0;  // of the file to download, in bytes

    // The name of the file to download. The content of that name never changes: a new version has another name.
    std::string File() const { return Sum + "-" + std::to_string(Size); }

    friend void Describe(auto& f, Thing& t) { f("name", t.Name)("sum", t.Sum)("size", t.Size); }
};

// Lists everything in a content folder that can be downloaded: all but the tables and texts, which come with the
// configuration. The sprites are not in that folder but in a pack beside it, in sprites/.
struct Catalogue {
    std::string Game;  // SHA-256 of the game program, whose code has to fit the templates
    std::vector<Thing> Things;

    friend void Describe(auto& f, Catalogue& c) { f("game", c.Game)("things", c.Things); }

    static Catalogue Of(const std::string& content);  // slow: reads all files
    std::string Packed() const;
    // False if the bytes are damaged, or are not the catalogue with this name.
    bool Unpack(std::string_view bytes, std::string_view name);
    std::string Name() const;  // its SHA-256, under which it can be downloaded
};

// A server's information for games about its content, sent in the header X-Content.
struct Offer {
    std::string List;          // the name of its catalogue; empty: nothing that this game can read
    std::int64_t Changed = 0;  // when the newest file was changed, in seconds since 1970

    static Offer Read(const std::string& text);
    std::string Text() const;
};

// All files that a server offers for download.
class Stock {
 public:
    explicit Stock(const std::string& content);

    Catalogue List;
    Offer Offered;

    // The content of a file, in pieces that are valid as long as this object. Empty if there is no such file.
    std::vector<std::string_view> Find(std::string_view name) const;
    // Writes all files into a folder, for any web server. Files that are there already are kept. Throws std::runtime_error if
    // it cannot write.
    void WriteTo(const std::string& folder) const;

    static bool CanBeDownloaded(std::string_view name);  // whether a Thing of this name can be downloaded
    // Offer::Changed for a content folder. Fast, because it reads no files.
    static std::int64_t ChangedIn(const std::string& content);

 private:
    struct File {
        std::string own;
        std::string_view strips;  // for a sprite: its strips in the pack
    };

    std::map<std::string, File, std::less<>> _files;  // by name
    std::shared_ptr<const Pack> _sprites;
};
