#include "server/Content.h"

#include <array>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <limits>
#include <stdexcept>

#include "base/Json.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Orders.h"
#include "records/static/Progress.h"
#include "records/static/Shop.h"
#include "records/static/Texts.h"

namespace Server {

namespace {

namespace fs = std::filesystem;

constexpr const char* kWords = "locDatas";

// Appends the content of a file to `text`.
std::string ReadFile(const fs::path& path, std::string text = {}) {
    const std::size_t start = text.size();
    text.resize(start + fs::file_size(path));
    std::ifstream(path, std::ios::binary).read(text.data() + start, static_cast<std::streamsize>(text.size() - start));
    return text;
}

template <class T>
void Read(const fs::path& path, T& value) {
    std::string error;
    if (!FromJson(ReadFile(path), value, &error)) throw std::runtime_error(path.string() + ": " + error);
}

std::string Beginning(const std::string& table) { return ",\n\"" + table + "\":"; }

// Reads the tables of a folder into `tables`. A table that is there already needs no file.
void AddTables(Content::Tables& tables, const fs::path& folder) {
    for (const Field& field : kShape<Net::Static::Static>.Members()) {
        const std::string name(field.Key);
        const fs::path file = folder / (name + ".json");
        if (field.Type->Is != Shape::Kind::List || name == kWords || (tables.contains(name) && !fs::exists(file))) continue;
        // The text starts with a line break. Without it (substr below) errors have the line numbers of the file.
        std::string text = ReadFile(file, Beginning(name)), error;
        if (!Net::Static::Load("{" + text.substr(2) + "}", &error)) throw std::runtime_error(file.string() + ": " + error);
        tables[name] = std::make_shared<const std::string>(std::move(text));
    }
}

// Texts stand as key: [English, Russian, French, Japanese, German, Spanish].
std::string ReadTexts(const fs::path& folder) {
    static constexpr std::array<const char*, 6> kLanguages = {"en", "ru", "fr", "jp", "de", "sp"};
    std::vector<fs::path> files;
    if (fs::exists(folder))
        for (const auto& file : fs::directory_iterator(folder))
            if (file.path().extension() == ".json") files.push_back(file.path());
    std::sort(files.begin(), files.end());
    std::string rows = Beginning(kWords) + "[";
    const std::size_t start = rows.size();
    std::size_t size = 0;
    for (const fs::path& file : files) size += fs::file_size(file);
    rows.reserve(size * 5 / 4);  // some more for the names of the languages
    for (const fs::path& file : files) {
        Dictionary<std::vector<std::optional<std::string>>> texts;
        Read(file, texts);
        for (const auto& [key, row] : texts) {
            rows += (rows.size() > start ? ",\n{\"key\":" : "\n{\"key\":") + Json::Quote(key);
            for (std::size_t i = 0; i < std::min(row.size(), kLanguages.size()); ++i)
                if (row[i]) rows += std::string(",\"") + kLanguages[i] + "\":" + Json::Quote(*row[i]);
            rows += "}";
        }
    }
    return std::move(rows += "]");
}

std::int64_t YearsLater(std::int64_t time, int years) {
    using namespace std::chrono;
    const sys_seconds at{seconds{time}};
    const auto day = floor<days>(at);
    const sys_days moved = year_month_day{day} + std::chrono::years{years};
    return (moved + (at - day)).time_since_epoch().count();
}

bool ComesEveryYear(std::int64_t start) {
    using namespace std::chrono;
    return year_month_day{floor<days>(sys_seconds{seconds{start}})}.year() == year{2000};
}

// Moves rows that repeat every year to the latest year in which they start at most kAhead from now. Other rows stay, even if
// they are over: a player may still have to collect a reward or a purchase. Returns when the next row has to be moved.
template <class Row>
std::int64_t MoveDates(Content::Tables& tables, const char* name, std::vector<Row> Net::Static::Static::* rows,
                       std::int64_t now) {
    constexpr std::int64_t kAhead = 165 * 24 * 3600;
    std::int64_t until = std::numeric_limits<std::int64_t>::max();
    const auto table = tables.find(name);
    if (table == tables.end()) return until;
    const auto config = Net::Static::Load("{" + table->second->substr(1) + "}");
    std::vector<Row> moved = (*config).*rows;
    for (Row& row : moved) {
        if (!ComesEveryYear(row.StartTime)) continue;
        int years = 0;
        while (YearsLater(row.StartTime, years + 1) <= now + kAhead) ++years;
        until = std::min(until, YearsLater(row.StartTime, years + 1) - kAhead);
        row.StartTime = YearsLater(row.StartTime, years);
        row.EndTime = YearsLater(row.EndTime, years);
    }
    table->second = std::make_shared<const std::string>(Beginning(name) + ToJson(moved));
    return until;
}

}  // namespace

Content::Document::Document(const Tables& tables, std::string_view group) : _tables(tables) {
    // `_cache` is a hash of the tables. It is a number in the range of today's times in milliseconds, because the game shows it
    // as a time.
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const auto& [name, rows] : _tables)
        for (const char letter : *rows) hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
    _cache = std::to_string(1'600'000'000'000 + hash % 150'000'000'000);
    _head = "{\"cache\":\"" + _cache + "\",\"group\":" + Json::Quote(group);
}

std::vector<std::string_view> Content::Document::Pieces() const {
    std::vector<std::string_view> pieces{_head};
    for (const auto& [name, rows] : _tables) pieces.push_back(*rows);
    pieces.push_back("}");
    return pieces;
}

std::string Content::Document::Text(bool withWords) const {
    const auto wanted = [withWords](const std::string& name) { return withWords || name != kWords; };
    std::size_t size = _head.size() + 1 + 64;  // some more, which the JSON parser needs behind the text
    for (const auto& [name, rows] : _tables)
        if (wanted(name)) size += rows->size();
    std::string text;
    text.reserve(size);
    text = _head;
    for (const auto& [name, rows] : _tables)
        if (wanted(name)) text += *rows;
    return std::move(text += "}");
}

const Net::Static::Static& Content::Document::Config() const {
    if (!_config) {
        std::string error;
        _config = Net::Static::Load(Text(false), &error);
        if (!_config) throw std::runtime_error("the configuration cannot be read: " + error);
    }
    return *_config;
}

Content::Content(const std::string& folder, const std::string& start) : _folder(folder) {
    const fs::path config = fs::path(folder) / "config";
    if (!fs::exists(config)) throw std::runtime_error("there is no configuration in " + folder);
    Tables tables;
    AddTables(tables, config);
    tables[kWords] = std::make_shared<const std::string>(ReadTexts(fs::path(folder) / "texts"));
    _groups[std::string(kEverybody)] = tables;
    if (fs::exists(config / "groups"))
        for (const auto& entry : fs::directory_iterator(config / "groups")) {
            if (!entry.is_directory()) continue;
            Tables changed = tables;
            AddTables(changed, entry.path());
            _groups[entry.path().filename().string()] = std::move(changed);
        }
    for (const auto& [group, own] : _groups)
        for (const auto& [name, rows] : own)
            if (name != kWords) _tag = _tag * 31 + std::hash<std::string>()(*rows);
    Read(start.empty() ? config / "newPlayer.json" : fs::path(start), _beginner);
    UpdateDates(std::time(nullptr));
}

void Content::UpdateDates(std::int64_t now) {
    if (now < _nextUpdate) return;
    _nextUpdate = std::numeric_limits<std::int64_t>::max();
    // Of older documents only the texts are still needed, because games may be downloading them.
    for (Document& older : _all) older.FreeConfig();
    for (const auto& [group, tables] : _groups) {
        Tables moved = tables;
        _nextUpdate = std::min({_nextUpdate, MoveDates(moved, "seasonDatas", &Net::Static::Static::SeasonDatas, now),
                                MoveDates(moved, "saleDatas", &Net::Static::Static::SaleDatas, now)});
        _documents[group] = &_all.emplace_back(moved, group);
    }
}

std::vector<NewPlayer> Content::ReadNeighbours() const {
    std::vector<NewPlayer> neighbours;
    Read(fs::path(_folder) / "config" / "neighbours.json", neighbours);
    return neighbours;
}

std::vector<std::string> Content::Groups() const {
    std::vector<std::string> groups;
    for (const auto& [group, document] : _documents) groups.push_back(group);
    return groups;
}

std::string Content::GroupOf(std::int64_t player) const {
    return std::next(_documents.begin(), player % static_cast<std::int64_t>(_documents.size()))->first;
}

const Content::Document& Content::Of(std::string_view group) const {
    const auto found = _documents.find(group);
    return *(found != _documents.end() ? found : _documents.find(kEverybody))->second;
}

}  // namespace Server
