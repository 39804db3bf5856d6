#pragma once

#include <cstdint>
#include <string_view>

#include "records/Greenhouse.h"
#include "rules/Farm.h"

// The weather of the valley. It is the same for everybody and follows from the day alone, so game and server always agree, also
// about days gone by.
namespace WeatherUtils {

using Weather = Net::AuthResponse::VegetablesWeatherParams;

Weather OfDay(std::int64_t seconds);
// Of this day and the next, as the player's record has it.
Net::AuthResponse::VegetablesWeather Forecast(std::int64_t now);

// Seasons are counted through the years; winter begins with December.
std::int64_t SeasonNumber(std::int64_t seconds);
std::int64_t SeasonBegin(std::int64_t number);     // in seconds
std::string_view SeasonName(std::int64_t number);  // "Winter", "Spring", "Summer", "Autumn"

// By which share of its time a gram grows faster, or slower when below 0.
struct Correction {
    float Temperature = 0, Cloudiness = 0, Humidity = 0;
    float Sum() const { return Humidity + (Temperature + Cloudiness); }
};

// What weather does to plants: the configuration's numbers, read once.
class Climate {
 public:
    explicit Climate(const Farm& farm);
    Correction Of(const Weather& weather, bool online) const;  // `online`: while the player watches

 private:
    struct Curve {
        float Temperature[3], Cloudiness[3], Humidity[2];
    };
    static Curve Read(const Farm& farm, std::string_view when);
    Curve _online, _offline;
};

}  // namespace WeatherUtils
