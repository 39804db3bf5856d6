#include "game/core/Stage.h"

#include <algorithm>

#include "engine/Input.h"
#include "engine/Time.h"

namespace {
constexpr double kLongest = 12;  // whoever harvests without a pause still gets his new level
double since = 0, until = 0;

// The clock of the last game may have been far ahead.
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
    return IsFree() && Input::Rested() >= kRest;
}
