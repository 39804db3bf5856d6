#pragma once

#include <functional>
#include <string>

#include "base/Vector.h"
#include "game/core/EventManager.h"
#include "game/greenhouse/GreenhouseBehaviour.h"
#include "game/map/Act.h"

// Shared by the windows of the greenhouse.

// Sends a request that changes a greenhouse. On success E_VegetablesGreenhouseUpdate updates everything that shows one; after a
// failure `ended` gets null, also when the game itself refuses. Does nothing while the same request waits for its reply.
template <class Request>
void Tend(const Request& request, How how = {}, Callback<const Outcome*> ended = {}) {
    if (IsAsked(Request::kMethod.Alone)) return;
    const auto acting = Act(request, std::move(how), [ended](const Outcome* outcome) {
        if (outcome) EventManager::TriggerEvent(E_VegetablesGreenhouseUpdate{});
        ended(outcome);
    });
    if (!acting) ended(nullptr);
}

inline constexpr std::string_view kLocalRating = "vegLocal", kSeasonRating = "vegSeason";  // RatingType of a rating's reward
// Asks the server which rewards of ratings the player hasn't collected yet.
void CheckForRatingRewards(std::function<void()> ended = {});
void CheckGreenhousesOnStart();  // asks for them, and shows each in a window

void OpenGreenhouse(GreenhouseBehaviour& greenhouse);
void OpenEnergy(GreenhouseBehaviour& greenhouse);
void OpenEvent(GreenhouseBehaviour& greenhouse);  // does nothing if no event is due
void OpenReward(GreenhouseBehaviour& greenhouse);
void OpenDecorRating(const std::string& vegetable);
