#pragma once

#include <functional>

#include "engine/Object.h"

// Keeps the signs of neighbouring buildings apart: a sign that would cover one that was there before moves up above it. This
// component sets the position of its object, unless it is fixed.
class SignPlace final : public Component {
 public:
    std::function<Vec2()> Size;  // in world units; 0 while nothing shows
    bool Fixed = false;          // it never moves; others make room for it
    static bool IsGathering();   // the player taps one sign after the other, so none may move away from under the finger

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

 private:
    bool Covers(const SignPlace& other, Vec2 at) const;
    Vec2 Place() const { return Host().WorldPosition().xy(); }

    static inline std::vector<SignPlace*> _shown;
    double _nextLook = 0;
};
