#pragma once

#include <functional>
#include <string>

#include "base/Vector.h"
#include "game/core/EventManager.h"
#include "game/greenhouse/GreenhouseBehaviour.h"
#include "game/map/Act.h"

// What the windows of the greenhouse do and open.

// Asks for something that changes a greenhouse, and tells everybody who shows one. `ended` gets null when it was not done.
template <class Request>
void Tend(const Request& request, How how = {}, Callback<const Outcome*> ended = {}) {
    Act(request, std::move(how), [ended](const Outcome* outcome) {
        if (outcome) EventManager::TriggerEvent(E_VegetablesGreenhouseUpdate{});
        ended(outcome);
    });
}

// What contests have brought and the player has not taken yet.
inline constexpr std::string_view kLocalRating = "vegLocal", kSeasonRating = "vegSeason";
void CheckForRatingRewards(std::function<void()> ended = {});
void CheckGreenhousesOnStart();  // and shows it, one window each

void OpenGreenhouse(GreenhouseBehaviour& greenhouse);
void OpenEnergy(GreenhouseBehaviour& greenhouse);
void OpenEvent(GreenhouseBehaviour& greenhouse);  // when one waits
void OpenReward(GreenhouseBehaviour& greenhouse);
void OpenDecorRating(const std::string& vegetable);
