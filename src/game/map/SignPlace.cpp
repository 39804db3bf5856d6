#include "game/map/SignPlace.h"

#include <algorithm>
#include <cmath>

#include "engine/Input.h"
#include "engine/Time.h"

void SignPlace::OnEnable() {
    _shown.insert(Fixed ? _shown.begin() : _shown.end(), this);
    _nextLook = 0;
}
void SignPlace::OnDisable() { std::erase(_shown, this); }

bool SignPlace::Covers(const SignPlace& other, Vec2 at) const {
    const Vec2 theirs = other.Size(), room = (Size() + theirs) / 2, apart = other.Place() - at;
    return theirs.x > 0 && std::abs(apart.x) < room.x && std::abs(apart.y) < room.y;
}

bool SignPlace::IsGathering() { return Input::IdleSeconds() < 1.5; }

void SignPlace::Update() {
    constexpr double kBetweenLooks = 0.4;
    constexpr int kMostSteps = 4;
    if (Fixed || Time::Now() < _nextLook) return;
    _nextLook = Time::Now() + kBetweenLooks;
    const auto coversIt = [this](const SignPlace* other) { return other != this && Covers(*other, Place()); };
    if (IsGathering() && std::ranges::none_of(_shown, coversIt)) return;
    const Vec2 now = Host().Position().xy(), home = Place() - now;
    Vec2 aside;
    for (int step = 0; step < kMostSteps; ++step) {
        const auto other =
            std::find_if(_shown.begin(), _shown.end(), [&](SignPlace* one) { return one == this || Covers(*one, home + aside); });
        if (other == _shown.end() || *other == this) break;
        aside.y = (*other)->Place().y + ((*other)->Size().y + Size().y) / 2 + 0.01f - home.y;
    }
    if (aside != now) Host().SetPosition(aside);
}
