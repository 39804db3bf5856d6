#include "game/core/LocalizeManager.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Json.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/AppEvents.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"

namespace {

constexpr std::array<std::string_view, 6> kCodes{"RU", "EN", "FR", "JP", "DE", "ES"};

std::string Upper(std::string_view text) {
    std::string upper(text);
    for (char& letter : upper) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return upper;
}

// A text from the configuration or from the built-in table. `row` tells whether the key exists there.
struct Found {
    bool row = false;
    const char* data = nullptr;  // null: the text is absent
    std::size_t size = 0;

    std::string_view Text() const { return {data, size}; }
};

Found Find(std::string_view key, ELanguage language) {
    const Global* global = Global::Existing();
    if (global && global->Static)
        if (const auto* row = global->Static->FindText(key)) {
            const std::string_view texts[] = {row->Ru, row->En, row->Fr, row->Jp, row->De, row->Es};
            return {true, texts[int(language)].data(), texts[int(language)].size()};
        }
    if (const auto* row = InternalLocalization::Find(key)) {
        const std::string& text = row->Texts[std::size_t(language)];
        return {true, text.data(), text.size()};
    }
    return {};
}

// Returns which plural form fits a number: 0, 1 or 2.
std::size_t PluralForm(const std::string& value, ELanguage language) {
    if (language == ELanguage::RU) {
        const char last = value.empty() ? '0' : value.back();
        const bool teen = value.size() > 1 && value[value.size() - 2] == '1';
        if (teen) return 2;
        return last == '1' ? 0 : last >= '2' && last <= '4' ? 1 : 2;
    }
    const auto first = value.find_first_not_of(" \t"), last = value.find_last_not_of(" \t");
    if (first == value.npos) return 2;
    const std::size_t sign = value[first] == '+' && first < last && value[first + 1] != '-';
    const auto number = Shapes::KeyNumber(std::string_view(value).substr(first + sign, last + 1 - first - sign));
    if (!number || *number < -32768 || *number > 32767) return 2;
    const bool isOne = *number == 1 || (*number == 0 && language == ELanguage::FR);  // "0 pieces", but "0 pièce"
    return isOne ? 0 : *number >= 2 && *number <= 4 ? 1 : 2;
}

void ReplaceAll(std::string& text, std::string_view old, std::string_view now) {
    for (std::size_t at = text.find(old); at != text.npos; at = text.find(old, at + now.size()))
        text.replace(at, old.size(), now);
}

}  // namespace

const std::vector<InternalLocalization::Row>& InternalLocalization::Data() {
    static const std::vector<Row> rows = [] {
        std::map<std::string, std::vector<std::string>> table;
        std::string error;
        if (!FromJson(Files::Read(Files::Content("texts/internal.json")).value_or("{}"), table, &error))
            LogLine(LogLevel::Warning, "texts/internal.json: " + error);
        std::vector<Row> rows;
        for (auto& [key, texts] : table) {
            texts.resize(6);
            // The file's order is English, Russian, French, Japanese, German, Spanish.
            std::swap(texts[0], texts[1]);
            rows.push_back({key, std::move(texts)});
        }
        return rows;
    }();
    return rows;
}

const InternalLocalization::Row* InternalLocalization::Find(std::string_view key) {
    const auto& rows = Data();
    const auto found =
        std::lower_bound(rows.begin(), rows.end(), key, [](const Row& row, std::string_view key) { return row.Key < key; });
    return found != rows.end() && found->Key == key ? &*found : nullptr;
}

void LocalizeManager::Init() {
    if (_inited) return;
    auto& store = DataStoreManager::Instance();
    auto& options = store.Options();
    _inited = true;
    const std::string code = Upper(Options::Current().Language);
    const auto asked = std::find(kCodes.begin(), kCodes.end(), code == "JA" ? "JP" : code);
    if (asked != kCodes.end()) {  // from the command line, for this run only
        _current = ELanguage(asked - kCodes.begin());
        return;
    }
    _current = options.Language;
    if (options.LanguageInitialized) return;
    const std::string system = Device::Language();
    _current = system == "be" || system == "ru" || system == "uk" ? ELanguage::RU
               : system == "fr"                                   ? ELanguage::FR
               : system == "de"                                   ? ELanguage::DE
               : system == "es"                                   ? ELanguage::ES
                                                                  : ELanguage::EN;
    options.LanguageInitialized = true;
    options.Language = _current;
    store.OptionsSave();
    Announce();
}

ELanguage LocalizeManager::CurrentLanguage() {
    Init();
    return _current;
}

void LocalizeManager::SetLanguage(ELanguage language) {
    Init();
    _current = language;
    auto& store = DataStoreManager::Instance();
    store.Options().Language = language;
    store.Options().LanguageInitialized = true;
    store.OptionsSave();
    Announce();
}

void LocalizeManager::SetLanguage(std::string_view code) {
    const auto found = std::find(kCodes.begin(), kCodes.end(), Upper(code));
    if (found != kCodes.end()) SetLanguage(ELanguage(found - kCodes.begin()));
}

void LocalizeManager::Announce() {
    OnLanguageChange(_current);
    EventManager::TriggerEvent(E_LocalizeChange{_current});
}

std::string LocalizeManager::Get(std::string_view key) {
    const ELanguage language = Instance().CurrentLanguage();
    const Found found = Find(key, language);
    if (found.data) return std::string(found.Text());
    if (language != ELanguage::EN) {
        if (const Found english = Find(key, ELanguage::EN); english.data) {
            LogLine(LogLevel::Warning, "LocalizeManager: Localization for language \"" +
                                           std::string(kCodes[std::size_t(language)]) +
                                           "\" not filled. Key: " + std::string(key));
            return std::string(english.Text());
        }
    }
    LogLine(LogLevel::Warning, "LocalizeManager: Localization for key \"" + std::string(key) + "\" not found.");
    return std::string(key);
}

std::string LocalizeManager::GetOrEmpty(std::string_view key) {
    std::string text = Has(key) ? Get(key) : "";
    return text == key ? "" : text;  // Get returns the key for a row without a text
}

std::string LocalizeManager::Number(double number, int digits) {
    const double power = std::pow(10., std::clamp(digits, 0, 6));
    std::string text = std::to_string(std::nearbyint(number * power) / power);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    if (const auto point = text.find('.'); point != text.npos) text.replace(point, 1, Get("number.point"));
    return text;
}

bool LocalizeManager::Has(std::string_view key) {
    Instance().Init();
    return Find(key, ELanguage::EN).row;
}

std::string LocalizeManager::InTurn(std::string_view key, std::int64_t turn) {
    const auto name = [&](std::int64_t place) { return std::string(key) + (place ? "." + std::to_string(place + 1) : ""); };
    std::int64_t count = 1;
    while (Has(name(count))) ++count;
    return name(turn % count);
}

std::string LocalizeManager::Get(std::string_view key, const Values& values) {
    const ELanguage language = Instance().CurrentLanguage();
    const std::string text = Get(key);

    std::string result = text;
    for (std::size_t open = text.find('['), close; open != text.npos; open = text.find('[', close)) {
        close = open + 1;
        if (open == 0 || std::string_view("rn,").find(text[open - 1]) == std::string_view::npos) continue;
        close = text.find(']', open);
        if (close == text.npos) break;
        const std::string place = text.substr(open - 1, close - open + 2);

        std::vector<std::string> parts(1);
        for (char letter : text.substr(open + 1, close - open - 1))
            if (letter == ',')
                parts.emplace_back();
            else
                parts.back() += letter;
        const auto value = values.find(parts[0]);
        if (value == values.end()) continue;
        if (parts.size() == 1) {
            ReplaceAll(result, place, value->second);
        } else if (const std::size_t form = 1 + PluralForm(value->second, language); form < parts.size()) {
            ReplaceAll(result, place, value->second + " " + parts[form]);
        }
    }
    return result;
}
