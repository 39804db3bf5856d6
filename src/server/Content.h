#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "records/Player.h"
#include "records/static/Static.h"

namespace Server {

// A building that a new farm starts with.
struct NewBuild {
    std::int64_t X = 0;
    std::int64_t Y = 0;
    std::string Type;
    // The product that is being made there, and how long it still takes.
    std::string Produce;
    std::int64_t SecondsLeft = 0;
    std::int64_t Slots = 0;                        // places to work; 0: as many as a new building has
    std::vector<Net::AuthResponse::Consum> Holds;  // contents, for a crate

    friend void Describe(auto& f, NewBuild& r) {
        f("x", r.X)("y", r.Y)("type", r.Type)("produce", r.Produce)("secondsLeft", r.SecondsLeft)("slots", r.Slots)("holds",
                                                                                                                    r.Holds);
    }
};

struct NewOffer {
    std::string Type;
    std::int64_t Amount = 0;
    std::int64_t Price = 0;  // in coins, for the whole amount

    friend void Describe(auto& f, NewOffer& r) { f("type", r.Type)("amount", r.Amount)("price", r.Price); }
};

// Describes a new farm: a player's (newPlayer.json) or a neighbour's (neighbours.json).
struct NewPlayer {
    std::string Name;
    std::int64_t Level = 1;
    Dictionary<std::int64_t> Consums;
    Dictionary<std::int64_t> Custom;
    std::vector<std::string> CustomNow;  // keys of custom values that start as the current time
    std::vector<std::string> Regions;
    std::vector<std::string> Oneoff;
    std::vector<NewBuild> Builds;
    std::vector<NewOffer> Market;  // offers on a neighbour's stall

    friend void Describe(auto& f, NewPlayer& r) {
        f("name", r.Name)("level", r.Level)("consums", r.Consums)("custom", r.Custom)("customNow", r.CustomNow);
        f("regions", r.Regions)("oneoff", r.Oneoff)("builds", r.Builds)("market", r.Market);
    }
};

// The game's data, read from a folder: config/ has one file for each table, config/groups/<group>/ the tables that differ for
// a group of players, texts/ the translations. The constructor throws std::runtime_error with the file's name when a file is
// missing or invalid.
class Content {
 public:
    // By name. Each text is the table's part of a document: `,"name":[...]`
    using Tables = std::map<std::string, std::shared_ptr<const std::string>>;

    // The configuration for a group of players: one JSON document with all tables.
    class Document {
     public:
        Document(const Tables& tables, std::string_view group);

        // The document in pieces, as the game downloads it. Groups share most tables, and a shared table is in memory only
        // once.
        std::vector<std::string_view> Pieces() const;
        std::string Text(bool withWords = true) const;
        // A hash of all tables, by which the game recognises a configuration that it has already.
        const std::string& Cache() const { return _cache; }
        // The document as a record, without the translations. Parsed when it is first needed.
        const Net::Static::Static& Config() const;
        void FreeConfig() { _config = nullptr; }

     private:
        Tables _tables;
        std::string _cache, _head;
        mutable std::shared_ptr<const Net::Static::Static> _config;
    };

    // `start` is the file that describes new farms; by default config/newPlayer.json in the folder.
    explicit Content(const std::string& folder, const std::string& start = {});

    // Seasons and sales that are dated in the year 2000 repeat every year. Moves each to its latest date that is at most 165
    // days after `now`. References to the texts of older documents stay valid, those
    // to their Config() don't.
    void UpdateDates(std::int64_t now);

    // The document of a group, or the one for everybody when there is no such group.
    const Document& Of(std::string_view group) const;
    // A hash of all tables except the translations. When it changes, sessions end, because game and server must use the same
    // tables.
    std::uint64_t Tag() const { return _tag; }
    std::vector<std::string> Groups() const;
    // Puts new players into the groups in turn. `player` counts them from 0.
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
    std::int64_t _nextUpdate = 0;  // when the next date has to be moved
    NewPlayer _beginner;
};

}  // namespace Server
