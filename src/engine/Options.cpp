#include "engine/Options.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "base/Clock.h"
#include "base/Lookup.h"
#include "engine/Play.h"

inline namespace Engine {

namespace {

struct Option {
    std::string_view Name, Value, Help;               // Value is empty for a flag
    bool (*Set)(Options&, const std::string& value);  // false when the value is invalid
    std::string_view Needs = {};                      // what is valid, for the error message
};

template <bool Options::* Flag>
bool On(Options& options, const std::string&) {
    return options.*Flag = true;
}

template <std::string Options::* Text>
bool Keep(Options& options, const std::string& value) {
    options.*Text = value;
    return true;
}

template <double Options::* Number>
bool Read(Options& options, const std::string& value) {
    char* end = nullptr;
    const double number = options.*Number = std::strtod(value.c_str(), &end);
    return *end == 0 && number >= 0 && number < 1e9;
}

bool ReadSpeed(Options& options, const std::string& value) { return Read<&Options::Speed>(options, value) && options.Speed > 0; }

bool ReadDate(Options& options, const std::string& value) { return SecondOf(options.Date = value).has_value(); }

bool ReadLanguage(Options& options, const std::string& value) {
    constexpr std::string_view kLanguages[] = {"en", "ru", "fr", "ja", "de", "es"};
    return Contains(kLanguages, options.Language = value);
}

bool ReadSize(Options& options, const std::string& value) {
    char rest;
    const auto fits = [](int length) { return length >= 64 && length <= 16384; };
    return std::sscanf(value.c_str(), "%dx%d%c", &options.Width, &options.Height, &rest) == 2 && fits(options.Width) &&
           fits(options.Height);
}

constexpr Option kOptions[] = {
    {"--offscreen", "", "draw into memory; needs no display and makes no sound", On<&Options::Offscreen>},
    {"--until", "NAME", "end the game once this is reached: logo, loading, farm ...", Keep<&Options::Until>},
    {"--timeout", "SECONDS", "end the game with status 1 after this time", Read<&Options::Timeout>, "a number"},
    {"--shot", "FILE.png", "save a screenshot at the end", Keep<&Options::Shot>},
    {"--data", "DIR", "where the game keeps its files (the user's data folder)", Keep<&Options::Data>},
    {"--speed", "N", "let the game and its server run N times as fast", ReadSpeed, "a number above 0"},
    {"--date", "YYYY-MM-DD", "start on this day (with THH:MM: at this time); farms can't go back in time", ReadDate,
     "a day like 2027-03-01 or a time like 2027-03-01T23:55"},
    {"--language", "xx", "en, ru, fr, ja, de or es", ReadLanguage, "en, ru, fr, ja, de or es"},
    {"--size", "WxH", "the size of the window or picture", ReadSize, "a size like 1440x810"},
    {"--server", "ADDRESS", "play on this server instead of the built-in one", Keep<&Options::Server>},
    {"--start", "NAME", "a new farm begins as in content/starts/NAME.json; \"late\" has level 20", Keep<&Options::Start>},
    {"--play", "FILE", "run the script FILE (- for standard input); its actions are listed below", Keep<&Options::Play>},
    {"--step", "", "let time pass only while an action of the script runs, as fast as possible", On<&Options::Step>},
    {"--skip-intro", "", "go straight to the farm: no logo, story, tutorial or conversations", On<&Options::SkipIntro>},
    {"--guide", "", "with --skip-intro: keep the tutorial and the conversations", On<&Options::Guide>},
    {"--help", "", "print this", On<&Options::Help>},
};

// Words without dashes, in any case: "local", "port:8080". If one is given twice, the first counts.
bool ReadDeveloperWord(Options& options, std::string_view word) {
    std::string lower(word);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    if (lower == "local") return options.Local = true;
    for (const auto& [prefix, text] : {std::pair{"port:", &Options::Port}, {"uid:", &Options::Uid}, {"name:", &Options::Name}}) {
        if (!lower.starts_with(prefix)) continue;
        if ((options.*text).empty()) options.*text = word.substr(std::string_view(prefix).size());
        return true;
    }
    return false;
}

}  // namespace

Options& Options::Current() {
    static Options current;
    return current;
}

std::string Options::Usage() {
    std::string text = "Usage: play [options]\n";
    for (const Option& option : kOptions) {
        std::string line = "  " + std::string(option.Name) + " " + std::string(option.Value);
        line.resize(23, ' ');
        text += line.append(option.Help) + "\n";
    }
    return text + "Actions of a script, one per line. X Y are pixels from the upper left corner:\n" + ::Play::Usage("  ") +
           "For development: local port:N uid:ID name:NAME\n";
}

Options Options::Parse(int count, const char* const* words, std::string& error) {
    Options options;
    error.clear();
    for (int i = 0; i < count && error.empty(); ++i) {
        const std::string word = words[i] == std::string_view("-h") ? "--help" : words[i];
        if (!word.starts_with("--")) {
            if (!ReadDeveloperWord(options, word)) error = "unknown word '" + word + "' (--help lists the valid ones)";
            continue;
        }
        const std::size_t equals = word.find('=');
        const std::string name = word.substr(0, equals);
        const auto option = std::ranges::find(kOptions, name, &Option::Name);
        if (option == std::end(kOptions)) {
            error = "unknown option " + name + " (--help lists the valid ones)";
            continue;
        }
        const bool isFlag = option->Value.empty();
        std::string value;
        if (equals != word.npos)
            value = word.substr(equals + 1);
        else if (!isFlag && i + 1 < count)
            value = words[++i];
        if (isFlag ? equals != word.npos : value.empty())
            error = name + (isFlag ? " takes no value" : " needs a value");
        else if (!option->Set(options, value))
            error = name + " needs " + std::string(option->Needs) + ", not '" + value + "'";
    }
    return options;
}

}  // namespace Engine
