#include "game/core/Stage.h"

#include <algorithm>

#include "engine/Input.h"
#include "engine/Time.h"

namespace {
constexpr double kLongest = 12;  // seconds: a player who harvests without a pause still sees the window for a new level
double since = 0, until = 0;

// Time::Now() begins anew with each run of the game, so the times of the last run may lie far ahead.
double Now() {
    const double now = Time::Now();
    if (now < since) since = until = 0;
    return now;
}
}  // namespace

void Stage::Hold(float seconds) {
    const double now = Now();
    if (now >= until) since = now;
    until = std::max(until, now + double(seconds));
}

bool Stage::IsFree() {
    const double now = Now();
    return now >= until || now - since > kLongest;
}

bool Stage::IsQuiet() {
    constexpr double kRest = 1;
    return IsFree() && Input::IdleSeconds() >= kRest;
}
