#include "rules/Weather.h"

#include <chrono>

#include "base/Dice.h"
#include "records/Player.h"
#include "rules/Constants.h"
#include "rules/Days.h"

namespace WeatherUtils {

namespace {

struct Range {
    std::int32_t from, to;
};
struct Season {
    std::string_view name;
    Range temperature, humidity, cloudiness;
};
// Indexed by SeasonNumber % 4.
constexpr Season kSeasons[] = {
    {"Winter", {-4, 10}, {40, 85}, {20, 90}},
    {"Spring", {8, 22}, {35, 90}, {10, 80}},
    {"Summer", {18, 35}, {25, 80}, {0, 60}},
    {"Autumn", {5, 18}, {45, 95}, {25, 95}},
};

std::int32_t Draw(Dice& dice, Range range) { return std::int32_t(dice.Between(range.from, range.to)); }

}  // namespace

std::int64_t SeasonNumber(std::int64_t seconds) {
    using namespace std::chrono;
    const year_month_day date{sys_days{days{seconds / kDay}}};
    return (std::int64_t(int(date.year())) * 12 + unsigned(date.month())) / 3;
}
std::int64_t SeasonBegin(std::int64_t number) {
    using namespace std::chrono;
    const std::int64_t months = number * 3 - 1;
    const sys_days first{year{int(months / 12)} / month{unsigned(months % 12 + 1)} / 1};
    return first.time_since_epoch().count() * kDay;
}
std::string_view SeasonName(std::int64_t number) { return kSeasons[number % 4].name; }

Weather OfDay(std::int64_t seconds) {
    Dice dice(std::uint64_t(seconds / kDay));
    const Season& season = kSeasons[SeasonNumber(seconds) % 4];
    Weather weather{.SeasonType = std::string(season.name)};
    weather.Temperature = Draw(dice, season.temperature);
    weather.Humidity = Draw(dice, season.humidity);
    weather.Cloudiness = Draw(dice, season.cloudiness);
    return weather;
}

VegetablesWeather Forecast(std::int64_t now) { return {OfDay(now), OfDay(now + kDay)}; }

void Announce(VegetablesWeather& weather, std::int64_t now) {
    const std::int64_t today = ProjectUtils::GetDayBegin(now);
    if (!weather.Current.SeasonType.empty()) weather.Announced[today] = weather.Current;
    if (!weather.Next.SeasonType.empty()) weather.Announced[today + kDay] = weather.Next;
}

namespace {
Weather On(const VegetablesWeather& weather, std::int64_t when) {
    const auto announced = weather.Announced.find(ProjectUtils::GetDayBegin(when));
    return announced == weather.Announced.end() ? OfDay(when) : announced->second;
}
}  // namespace

void StartDay(VegetablesWeather& weather, std::int64_t now) {
    weather.Current = On(weather, now);
    weather.Next = On(weather, now + kDay);
}

Climate::Climate(const Farm& farm)
    : _online(Read(farm, "Online")), _offline(Read(farm, "Offline")), _weather(farm.player.Vegetables->Weather) {}

Climate::Curve Climate::Read(const Farm& farm, std::string_view when) {
    const auto number = [&](std::string_view what, char place) {
        return float(ProjectUtils::GetConstDouble(
            farm, "vegetables" + std::string(what) + std::string(when) + "C" + std::string(1, place)));
    };
    return {{number("Temp", '1'), number("Temp", '2'), number("Temp", '3')},
            {number("Cloudiness", '1'), number("Cloudiness", '2'), number("Cloudiness", '3')},
            {number("Humidity", '1'), number("Humidity", '2')}};
}

Correction Climate::Of(const Weather& weather, bool online) const {
    const auto& [temperature, cloudiness, humidity] = online ? _online : _offline;
    const auto square = [](const float(&curve)[3], double x) { return float(curve[0] * x * x + curve[1] * x + curve[2]); };
    return {square(temperature, weather.Temperature), square(cloudiness, weather.Cloudiness),
            humidity[0] * float(weather.Humidity) + humidity[1]};
}

Correction Climate::On(std::int64_t when, bool online) const { return Of(WeatherUtils::On(_weather, when), online); }

}  // namespace WeatherUtils
