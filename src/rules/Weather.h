#pragma once

#include <cstdint>
#include <string_view>

#include "records/Greenhouse.h"
#include "rules/Farm.h"

// The weather. Our server computes it from the date alone, so it is the same for all players and also known for past days. Other
// servers may have other weather: the game uses what its server has announced, and computes only the days after that.
namespace WeatherUtils {

using Weather = Net::AuthResponse::VegetablesWeatherParams;
using Net::AuthResponse::VegetablesWeather;

Weather OfDay(std::int64_t seconds);
// The weather of this day and the next, in the format of the player's record.
VegetablesWeather Forecast(std::int64_t now);

// Remembers the weather that the server has sent, for the day of `now` and the next.
void Announce(VegetablesWeather& weather, std::int64_t now);
// At the beginning of a day: sets the current and the next weather.
void StartDay(VegetablesWeather& weather, std::int64_t now);

// Consecutive numbers of the seasons of all years. Winter begins in December.
std::int64_t SeasonNumber(std::int64_t seconds);
std::int64_t SeasonBegin(std::int64_t number);     // server seconds
std::string_view SeasonName(std::int64_t number);  // "Winter", "Spring", "Summer", "Autumn"

// The share by which a vegetable needs less time for each gram; below 0 it needs more.
struct Correction {
    float Temperature = 0, Cloudiness = 0, Humidity = 0;
    float Sum() const { return Humidity + (Temperature + Cloudiness); }
};

// The effect of the weather on vegetables. Reads the constants of the configuration once, because it is used for many
// computations. The player's record must outlive it.
class Climate {
 public:
    explicit Climate(const Farm& farm);
    Correction Of(const Weather& weather, bool online) const;  // `online`: while the player is in the game
    Correction On(std::int64_t when, bool online) const;       // of the weather on that day

 private:
    struct Curve {
        float Temperature[3], Cloudiness[3], Humidity[2];
    };
    static Curve Read(const Farm& farm, std::string_view when);
    Curve _online, _offline;
    const VegetablesWeather& _weather;
};

}  // namespace WeatherUtils
