#include "game/core/TimeTexts.h"

#include <ctime>

#include "base/Fields.h"
#include "base/StringUtils.h"
#include "game/core/LocalizeManager.h"

namespace ProjectUtils {

std::string ParseTimeGood(std::int64_t seconds, bool showZeroValue) {
    struct Unit {
        const char* key;
        std::int64_t value;
    };
    const Unit units[] = {
        {"date.d", seconds / 86400}, {"date.h", seconds / 3600 % 24}, {"date.m", seconds / 60 % 60}, {"date.s", seconds % 60}};
    auto text = [](const Unit& unit) { return std::to_string(unit.value) + LocalizeManager::Get(unit.key); };
    for (int i = 0; i < 4; ++i) {
        if (units[i].value <= 0) continue;
        std::string result = text(units[i]);
        if (i == 3) return result;
        for (int k = i + 1; k < 4; ++k)
            if (units[k].value > 0) return result + " " + text(units[k]);
        return showZeroValue ? result + " " + text(units[i + 1]) : result;
    }
    return text({"date.s", 0});
}

std::string ParseTimeHM(std::int64_t seconds) {
    const std::int64_t hours = seconds / 3600, minutes = seconds / 60 % 60;
    const std::string end = minutes > 0 ? std::to_string(minutes) + LocalizeManager::Get("date.m") : "";
    if (hours == 0 && minutes > 0) return end;
    return std::to_string(hours) + LocalizeManager::Get("date.h") + (end.empty() ? "" : " " + end);
}

std::string ParseTimeGoodV2(std::int64_t milliseconds) {
    struct Unit {
        const char *name, *next;
        std::int64_t size, nextSize;
    };
    for (const Unit& unit :
         {Unit{"d", "h", 86400000, 3600000}, {"h", "m", 3600000, 60000}, {"m", "s", 60000, 1000}, {"s", "ms", 1000, 1}}) {
        if (milliseconds < unit.size) continue;
        std::string text = std::to_string(milliseconds / unit.size) + unit.name;
        if (const auto rest = milliseconds % unit.size / unit.nextSize) text += " " + std::to_string(rest) + unit.next;
        return text;
    }
    return std::to_string(milliseconds) + "ms";
}

std::string GetCacheInfo(const std::string& tag) {
    if (StringUtils::IsNullOrWhiteSpace(tag)) return "empty";
    const auto milliseconds = Shapes::KeyNumber(tag);
    if (!milliseconds) return "not a number";
    const std::time_t seconds = std::time_t(*milliseconds / 1000);
    char text[32] = "";
    if (std::tm parts; gmtime_r(&seconds, &parts)) std::strftime(text, sizeof text, "%d.%m.%Y - %H:%M", &parts);
    return tag + " : " + text;
}

}  // namespace ProjectUtils
