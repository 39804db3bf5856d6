#include "server/Content.h"

#include <array>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "base/Json.h"
#include "base/Log.h"

namespace {

namespace fs = std::filesystem;
using Tables = std::map<std::string, std::string>;

std::string ReadFile(const fs::path& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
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

void AddTables(Tables& tables, const fs::path& folder) {
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string name = file.path().stem().string();
        if (file.path().extension() != ".json" || !IsTable(name)) continue;
        std::string text = ReadFile(file.path()), error;
        if (Net::Static::Load("{\"" + name + "\":" + text + "}", &error))
            tables[name] = std::move(text);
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
    std::string rows = "[";
    for (const fs::path& file : files) {
        Dictionary<std::vector<std::optional<std::string>>> texts;
        Read(file, texts);
        for (const auto& [key, row] : texts) {
            rows += (rows.size() > 1 ? ",\n{\"key\":" : "\n{\"key\":") + Json::Quote(key);
            for (std::size_t i = 0; i < std::min(row.size(), kLanguages.size()); ++i)
                if (row[i]) rows += std::string(",\"") + kLanguages[i] + "\":" + Json::Quote(*row[i]);
            rows += "}";
        }
    }
    return rows + "]";
}

// The game compares tags only for being equal, and shows them as a time in milliseconds; the same data always gets the same one.
std::string TagOf(std::string_view text) {
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const char letter : text) hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
    return std::to_string(1'600'000'000'000 + hash % 150'000'000'000);
}

Content::Document Join(const Tables& tables, std::string_view group) {
    std::string text;
    for (const auto& [name, rows] : tables) text += ",\n\"" + name + "\":" + rows;
    Content::Document document;
    document.Cache = TagOf(text);
    document.Text = "{\"cache\":\"" + document.Cache + "\",\"group\":" + Json::Quote(group) + text + "}";
    std::string error;
    document.Config = Net::Static::Load(document.Text, &error);
    if (!document.Config) throw std::runtime_error("the configuration cannot be read: " + error);
    return document;
}

}  // namespace

Content::Content(const std::string& folder) {
    const fs::path config = fs::path(folder) / "config";
    if (!fs::exists(config)) throw std::runtime_error("there is no configuration in " + folder);
    Tables tables;
    AddTables(tables, config);
    tables["locDatas"] = ReadTexts(fs::path(folder) / "texts");
    _documents.emplace(kEverybody, Join(tables, kEverybody));
    if (fs::exists(config / "groups"))
        for (const auto& entry : fs::directory_iterator(config / "groups")) {
            if (!entry.is_directory()) continue;
            Tables changed = tables;
            AddTables(changed, entry.path());
            const std::string group = entry.path().filename().string();
            _documents.emplace(group, Join(changed, group));
        }
    Read(config / "newPlayer.json", _beginner);
    Read(config / "neighbours.json", _neighbours);
}

std::string Content::GroupOf(std::int64_t player) const {
    return std::next(_documents.begin(), player % static_cast<std::int64_t>(_documents.size()))->first;
}

const Content::Document& Content::Of(std::string_view group) const {
    const auto found = _documents.find(group);
    return found != _documents.end() ? found->second : _documents.find(kEverybody)->second;
}
