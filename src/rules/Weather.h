#pragma once

#include <cstdint>
#include <string_view>

#include "records/Greenhouse.h"
#include "rules/Farm.h"

// The weather. It is computed from the date alone, so it is the same for all players, on the server, and for past days.
namespace WeatherUtils {

using Weather = Net::AuthResponse::VegetablesWeatherParams;

Weather OfDay(std::int64_t seconds);
// The weather of this day and the next, in the format of the player's record.
Net::AuthResponse::VegetablesWeather Forecast(std::int64_t now);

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
// computations.
class Climate {
 public:
    explicit Climate(const Farm& farm);
    Correction Of(const Weather& weather, bool online) const;  // `online`: while the player is in the game

 private:
    struct Curve {
        float Temperature[3], Cloudiness[3], Humidity[2];
    };
    static Curve Read(const Farm& farm, std::string_view when);
    Curve _online, _offline;
};

}  // namespace WeatherUtils
