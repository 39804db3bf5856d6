#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "content/Pack.h"

// Something that a game can get from its server: "sprites/map/barn", "templates/DialogShop.xml", "sounds/tap.ogg".
struct Thing {
    std::string Name;
    std::string Sum;        // SHA-256 of what it holds, however that is packed
    std::int64_t Size = 0;  // of the file in which it travels

    // That file. It never changes: what is packed anew is another one.
    std::string File() const { return Sum + "-" + std::to_string(Size); }

    friend void Describe(auto& f, Thing& t) { f("name", t.Name)("sum", t.Sum)("size", t.Size); }
};

// What of a content folder may travel: all but tables and words, which come with the configuration. The sprites lie packed
// beside it, in sprites/.
struct Catalogue {
    std::string Game;  // SHA-256 of the game to whose code the windows belong
    std::vector<Thing> Things;

    friend void Describe(auto& f, Catalogue& c) { f("game", c.Game)("things", c.Things); }

    static Catalogue Of(const std::string& content);  // reads all of it
    std::string Packed() const;
    // False when the bytes are damaged, or are no catalogue of this name.
    bool Unpack(std::string_view bytes, std::string_view name);
    std::string Name() const;  // the sum by which it travels, as if it were a thing itself
};

// What a server tells of its content to each game that looks whether it is there.
struct Offer {
    std::string List;          // the name of its catalogue; empty: nothing that this game could read
    std::int64_t Changed = 0;  // when its youngest file was, in seconds since 1970

    static Offer Read(const std::string& text);
    std::string Text() const;
};

// The files of a catalogue, for a server.
class Stock {
 public:
    explicit Stock(const std::string& content);

    Catalogue List;
    Offer Offered;

    // The file of that name, in pieces that last as long as this; empty when there is none.
    std::vector<std::string_view> Find(std::string_view name) const;
    // All as plain files, for any web server. What lies there already is kept. Throws std::runtime_error when it can't.
    void WriteTo(const std::string& folder) const;

    static bool MayTravel(std::string_view name);  // whether such a thing has a place in the content
    // Without reading them.
    static std::int64_t ChangedIn(const std::string& content);

 private:
    struct File {
        std::string own;
        std::string_view strips;  // of a sprite, in the pack
    };

    std::map<std::string, File, std::less<>> _files;  // by name
    std::shared_ptr<const Pack> _sprites;
};
