#include "engine/Options.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "base/Clock.h"
#include "base/Lookup.h"
#include "engine/Play.h"

inline namespace Engine {

namespace {
bool Number(const std::string& text, double& value) {
    char* end = nullptr;
    value = std::strtod(text.c_str(), &end);
    return !text.empty() && *end == 0 && value >= 0 && value < 1e9;
}

bool Size(const std::string& text, int& width, int& height) {
    char rest;
    return std::sscanf(text.c_str(), "%dx%d%c", &width, &height, &rest) == 2 && width >= 64 && height >= 64 && width <= 16384 &&
           height <= 16384;
}

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return lower;
}
}  // namespace

Options& Options::Current() {
    static Options current;
    return current;
}

std::string Options::Usage() {
    return "Usage: play [options]\n"
           "  --offscreen          draw into memory: needs no display, makes no sound\n"
           "  --until NAME         end once that moment is reached: logo, loading, farm ...\n"
           "  --timeout SECONDS    end with status 1 when that takes longer\n"
           "  --shot FILE.png      save the picture at the end\n"
           "  --data DIR           where the game keeps its files (the user's data folder)\n"
           "  --speed N            let the game and its server run N times as fast\n"
           "  --date YYYY-MM-DD    begin on a day to come (with THH:MM behind it: then); no farm goes back in time\n"
           "  --language xx        en, ru, fr, ja, de or es\n"
           "  --size WxH           the size of the window or picture\n"
           "  --server ADDRESS     play on that server instead of the one inside the game\n"
           "  --start NAME         begin a new farm as in content/starts/NAME.json; \"late\" is one of level 20\n"
           "  --play FILE          play the actions in FILE (- for standard input), one a line:\n" +
           ::Play::Usage("                       ") +
           "  --step               let time pass only while such an action is played, as fast as the machine can; a server\n"
           "                       elsewhere neither waits nor hurries for it\n"
           "  --skip-intro         straight to the farm, without logo, story, tutorial and talk\n"
           "  --guide              with tutorial and talk all the same\n"
           "For development: local port:N uid:ID name:NAME\n";
}

Options Options::Parse(int count, const char* const* words, std::string& error) {
    Options o;
    error.clear();
    for (int i = 0; i < count && error.empty(); ++i) {
        std::string word = words[i], value;
        if (word == "--offscreen") {
            o.Offscreen = true;
        } else if (word == "--skip-intro") {
            o.SkipIntro = true;
        } else if (word == "--guide") {
            o.Guide = true;
        } else if (word == "--step") {
            o.Step = true;
        } else if (word == "--help" || word == "-h") {
            o.Help = true;
        } else if (word.starts_with("--")) {
            bool has = false;
            if (auto equals = word.find('='); equals != std::string::npos) {
                value = word.substr(equals + 1);
                word.resize(equals);
                has = true;
            }
            std::string* text = word == "--until"      ? &o.Until
                                : word == "--shot"     ? &o.Shot
                                : word == "--data"     ? &o.Data
                                : word == "--date"     ? &o.Date
                                : word == "--language" ? &o.Language
                                : word == "--server"   ? &o.Server
                                : word == "--start"    ? &o.Start
                                : word == "--play"     ? &o.Play
                                                       : nullptr;
            double* number = word == "--timeout" ? &o.Timeout : word == "--speed" ? &o.Speed : nullptr;
            if (!text && !number && word != "--size") {
                error = "unknown option " + word + " (--help lists them)";
            } else if (!has && i + 1 >= count) {
                error = word + " needs a value";
            } else {
                if (!has) value = words[++i];
                if (value.empty())
                    error = word + " needs a value";
                else if (text)
                    *text = value;
                else if (number && !Number(value, *number))
                    error = word + " needs a number, not '" + value + "'";
                else if (!number && !Size(value, o.Width, o.Height))
                    error = "--size needs a size like 1440x810, not '" + value + "'";
            }
        } else {
            // The first of a kind counts.
            auto rest = [&](std::string_view prefix, std::string& into) {
                if (!Lower(word).starts_with(prefix)) return false;
                if (into.empty()) into = word.substr(prefix.size());
                return true;
            };
            if (Lower(word) == "local")
                o.Local = true;
            else if (!rest("port:", o.Port) && !rest("uid:", o.Uid) && !rest("name:", o.Name))
                error = "unknown word '" + word + "' (--help lists what there is)";
        }
    }
    if (error.empty() && o.Speed <= 0) error = "--speed must be above 0";
    if (error.empty() && !o.Date.empty() && !SecondOf(o.Date))
        error = "--date needs a day like 2027-03-01 or a time like 2027-03-01T23:55, not '" + o.Date + "'";
    constexpr std::string_view kLanguages[] = {"", "en", "ru", "fr", "ja", "de", "es"};
    if (error.empty() && !Contains(kLanguages, o.Language))
        error = "--language knows en, ru, fr, ja, de and es, not '" + o.Language + "'";
    return o;
}

}  // namespace Engine
