#include "game/orders/BoatTrip.h"

#include "game/map/BuildingView.h"

void ShowTrip(BuildingView& boat, const Trip& trip, std::optional<Trip::Phase> before) {
    switch (trip.phase) {
        case Trip::Home: return boat.SetSkeletonPlayAnimation("stand", true);
        case Trip::Leaving: return boat.SetSkeletonPlayAnimation("start", false, {}, before ? 0 : trip.done);
        case Trip::Away:
            if (before != Trip::Leaving) boat.EndSkeletonPlayAnimation("start", false);  // otherwise it is still leaving
            return;
        case Trip::Returning: return boat.SetSkeletonPlayAnimation("arrival", false, {}, trip.done);
    }
}
