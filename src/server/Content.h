#pragma once

#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "records/Player.h"
#include "records/static/Static.h"

namespace Server {

// A building of a new farm, with what already grows there.
struct NewBuild {
    std::int64_t X = 0;
    std::int64_t Y = 0;
    std::string Type;
    std::string Produce;
    std::int64_t SecondsLeft = 0;
    std::int64_t Slots = 0;                        // when there are more than at the start
    std::vector<Net::AuthResponse::Consum> Holds;  // of a crate

    friend void Describe(auto& f, NewBuild& r) {
        f("x", r.X)("y", r.Y)("type", r.Type)("produce", r.Produce)("secondsLeft", r.SecondsLeft)("slots", r.Slots)("holds",
                                                                                                                    r.Holds);
    }
};

struct NewOffer {
    std::string Type;
    std::int64_t Amount = 0;
    std::int64_t Price = 0;  // of all of it, in coins

    friend void Describe(auto& f, NewOffer& r) { f("type", r.Type)("amount", r.Amount)("price", r.Price); }
};

// What a player begins with, or a neighbour has.
struct NewPlayer {
    std::string Name;
    std::int64_t Level = 1;
    Dictionary<std::int64_t> Consums;
    Dictionary<std::int64_t> Custom;
    std::vector<std::string> CustomNow;  // custom values that begin as the current time
    std::vector<std::string> Regions;
    std::vector<std::string> Oneoff;
    std::vector<NewBuild> Builds;
    std::vector<NewOffer> Market;  // on the neighbour's stall

    friend void Describe(auto& f, NewPlayer& r) {
        f("name", r.Name)("level", r.Level)("consums", r.Consums)("custom", r.Custom)("customNow", r.CustomNow);
        f("regions", r.Regions)("oneoff", r.Oneoff)("builds", r.Builds)("market", r.Market);
    }
};

// The game's data, read from a folder: config/ holds a file a table, config/groups/<group>/ the tables in which a group of
// players differs, texts/ the words. Throws std::runtime_error, with the file's name, when one is missing or has a fault.
class Content {
 public:
    using Tables = std::map<std::string, std::shared_ptr<const std::string>>;  // by name, as they stand in a document

    // The configuration of a group of players.
    class Document {
     public:
        Document(const Tables& tables, std::string_view group);

        // As the game downloads it: in pieces, for the groups share most tables, and those are kept once.
        std::vector<std::string_view> Pieces() const;
        std::string Text(bool withWords = true) const;
        const std::string& Cache() const { return _cache; }
        // As the rules read it, without the words. Made for the first who asks.
        const Net::Static::Static& Config() const;

     private:
        Tables _tables;
        std::string _cache, _head;
        mutable std::once_flag _made;
        mutable std::shared_ptr<const Net::Static::Static> _config;
    };

    // New farms begin as `start` says, by default the folder's config/newPlayer.json.
    explicit Content(const std::string& folder, const std::string& start = {});

    // Seasons and offers with a date come again every year: the one before, the present one and those of the next months stand in
    // the configuration. A reference to an older document stays good.
    void Follow(std::int64_t now);

    // Of a group that does not exist, the one for everybody.
    const Document& Of(std::string_view group) const;
    // Tells all tables but the words from others: games and server have to count by the same.
    std::uint64_t Tag() const { return _tag; }
    std::vector<std::string> Groups() const;
    // New players are dealt out over the groups in turn.
    std::string GroupOf(std::int64_t player) const;
    const NewPlayer& Beginner() const { return _beginner; }
    std::vector<NewPlayer> ReadNeighbours() const;

    static constexpr std::string_view kEverybody = "Baseline";

 private:
    std::string _folder;
    std::map<std::string, Tables, std::less<>> _groups;
    std::map<std::string, const Document*, std::less<>> _documents;
    std::deque<Document> _all;
    std::uint64_t _tag = 0;
    std::int64_t _followed = 0;  // until then no date moves
    NewPlayer _beginner;
};

}  // namespace Server
