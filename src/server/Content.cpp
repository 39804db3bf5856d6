#include "server/Content.h"

#include <array>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "base/Json.h"
#include "base/Log.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* kWords = "locDatas";

// What the file holds, behind what stands in `text` already.
std::string ReadFile(const fs::path& path, std::string text = {}) {
    const std::size_t start = text.size();
    text.resize(start + fs::file_size(path));
    std::ifstream(path, std::ios::binary).read(text.data() + start, static_cast<std::streamsize>(text.size() - start));
    return text;
}

template <class T>
void Read(const fs::path& path, T& value) {
    std::string error;
    if (fs::exists(path) && !FromJson(ReadFile(path), value, &error)) LogLine(LogLevel::Warning, path.string() + ": " + error);
}

bool IsTable(std::string_view name) {
    for (const Field& field : kShape<Net::Static::Static>.Members())
        if (field.Key == name && field.Type->Is == Shape::Kind::List) return true;
    return false;
}

std::string Beginning(const std::string& table) { return ",\n\"" + table + "\":"; }

void AddTables(Content::Tables& tables, const fs::path& folder) {
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string name = file.path().stem().string();
        if (file.path().extension() != ".json" || !IsTable(name)) continue;
        std::string text = ReadFile(file.path(), Beginning(name)), error;
        if (Net::Static::Load("{" + text.substr(1) + "}", &error))
            tables[name] = std::make_shared<const std::string>(std::move(text));
        else
            LogLine(LogLevel::Warning, file.path().string() + ": " + error);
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
    rows.reserve(size * 5 / 4);  // for the names of the languages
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

}  // namespace

Content::Document::Document(const Tables& tables, std::string_view group) : _tables(tables) {
    // The game compares tags only for being equal, and shows them as a time in milliseconds; the same data always gets the same.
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
    std::size_t size = _head.size() + 1 + 64;  // whoever reads it wants room behind it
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
    std::call_once(_made, [this] {
        std::string error;
        _config = Net::Static::Load(Text(false), &error);
        if (!_config) throw std::runtime_error("the configuration cannot be read: " + error);
    });
    return *_config;
}

Content::Content(const std::string& folder) : _folder(folder) {
    const fs::path config = fs::path(folder) / "config";
    if (!fs::exists(config)) throw std::runtime_error("there is no configuration in " + folder);
    Tables tables;
    AddTables(tables, config);
    tables[kWords] = std::make_shared<const std::string>(ReadTexts(fs::path(folder) / "texts"));
    _documents.try_emplace(std::string(kEverybody), tables, kEverybody);
    if (fs::exists(config / "groups"))
        for (const auto& entry : fs::directory_iterator(config / "groups")) {
            if (!entry.is_directory()) continue;
            Tables changed = tables;
            AddTables(changed, entry.path());
            const std::string group = entry.path().filename().string();
            _documents.try_emplace(group, changed, group);
        }
    Read(config / "newPlayer.json", _beginner);
}

std::vector<NewPlayer> Content::ReadNeighbours() const {
    std::vector<NewPlayer> neighbours;
    Read(fs::path(_folder) / "config" / "neighbours.json", neighbours);
    return neighbours;
}

std::string Content::GroupOf(std::int64_t player) const {
    return std::next(_documents.begin(), player % static_cast<std::int64_t>(_documents.size()))->first;
}

const Content::Document& Content::Of(std::string_view group) const {
    const auto found = _documents.find(group);
    return found != _documents.end() ? found->second : _documents.find(kEverybody)->second;
}
