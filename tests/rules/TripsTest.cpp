#include "rules/Trips.h"

#include <gtest/gtest.h>

#include "records/Consum.h"

namespace {

TEST(Trips, ThePhaseFollowsFromTheClock) {
    struct Case {
        const char* why;
        std::int64_t duration;
        double seconds, move;
        Trip::Phase phase;
        float done;
    };
    constexpr Case kCases[] = {
        {"just left", 60, 0, 5, Trip::Leaving, 0},
        {"a boat three seconds after it left", 60, 3, 5, Trip::Leaving, 0.6f},
        {"out of sight", 60, 5, 5, Trip::Away, 0},
        {"two seconds before it is back", 60, 58, 5, Trip::Returning, 0.6f},
        {"between two seconds", 60, 57.5, 5, Trip::Returning, 0.5f},
        {"the last second itself", 60, 60, 5, Trip::Home, 0},
        {"too short to be away: it turns round", 14, 10, 10, Trip::Returning, 0},
        {"and comes all the way back", 14, 13, 10, Trip::Returning, 0.75f},
        {"shorter than the way out", 8, 7, 10, Trip::Leaving, 0.7f},
        {"a clock that is behind", 60, -2, 5, Trip::Leaving, 0},
    };
    for (const Case& one : kCases) {
        const Net::AuthResponse::Timer timer{1000, one.duration};
        const Trip trip = TripAt(timer, one.move, one.move, 1000 + one.seconds);
        EXPECT_EQ(one.phase, trip.phase) << one.why;
        EXPECT_NEAR(one.done, trip.done, 0.001) << one.why;
    }
    EXPECT_EQ(Trip::Home, TripAt(Net::AuthResponse::Timer{}, 5, 5, 1000).phase);
}

}  // namespace
