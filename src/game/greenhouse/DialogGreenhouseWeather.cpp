#include <cmath>

#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"

// The weather of today and tomorrow, and how much each part of it speeds up or slows down the growth.
class DialogGreenhouseWeather final : public GreenhouseWindow {
 public:
    void Activate() {
        const auto& weather = MyFarm().player.Vegetables->Weather;
        if (weather.Current.SeasonType.empty()) return;
        ShowDay("Now", weather.Current);
        ShowDay("Next", weather.Next);
        Open();
    }

 private:
    void ShowDay(const char* day, const WeatherUtils::Weather& weather) {
        const auto& climate = GreenhouseUtils::ClimateHere();
        const auto online = climate.Of(weather, true), offline = climate.Of(weather, false);
        ShowItem(Need(day).Need("Humidity"), GreenhouseUtils::WithUnit(weather.Humidity, "humidity"), online.Humidity,
                 offline.Humidity);
        ShowItem(Need(day).Need("Temperature"), GreenhouseUtils::WithUnit(weather.Temperature, "temperature"), online.Temperature,
                 offline.Temperature);
        ShowItem(Need(day).Need("Cloudiness"), GreenhouseUtils::WithUnit(weather.Cloudiness, "cloudiness"), online.Cloudiness,
                 offline.Cloudiness);
    }
    void ShowItem(Object& item, const std::string& value, float online, float offline) {
        item.Need<Label>("Value").SetText(value);
        ShowSymbol(item.Need<Label>("Online"), online, "Online");
        ShowSymbol(item.Need<Label>("Offline"), offline, "Offline");
    }
    static void ShowSymbol(Label& label, float correction, const std::string& when) {
        const auto point = [&](const char* number) {
            return ProjectUtils::GetConstFloat("vegetablesWeather" + when + "IntervalPoint" + number);
        };
        const float strength = std::fabs(correction);
        const int signs = strength < point("1") ? 1 : strength < point("2") ? 2 : 3;
        label.SetText(GreenhouseUtils::Signs(signs, correction > 0));
        label.SetColors(GreenhouseUtils::LookHere(correction > 0 ? "GreenMat" : "RedMat"));
    }
};

void OpenWeather() {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseWeather>()) dialog->Activate();
}

template Component& AddNamed<DialogGreenhouseWeather>(Object&);
