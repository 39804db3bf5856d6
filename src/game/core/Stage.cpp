#include "game/core/Stage.h"

#include <algorithm>

#include "engine/Time.h"

namespace {
constexpr double kLongest = 12;  // whoever harvests without a pause still gets his new level
double since = 0, until = 0;
}  // namespace

void Stage::Hold(float seconds) {
    const double now = Time::Now();
    if (now >= until) since = now;
    until = std::max(until, now + double(seconds));
}

bool Stage::IsFree() { return Time::Now() >= until || Time::Now() - since > kLongest; }
