#pragma once

#include <functional>

#include "engine/Object.h"

// Keeps signs of neighbours apart: whoever would cover another one that was there before steps up above it. The object's own
// place belongs to this component, unless it is fixed.
class SignPlace final : public Component {
 public:
    std::function<Vec2()> Size;  // in world units; 0 while nothing shows
    bool Fixed = false;          // others make room for it
    static bool IsGathering();   // somebody taps one sign after the other: none may slip away from under his finger

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

 private:
    bool Covers(const SignPlace& other, Vec2 at) const;
    Vec2 Place() const { return Host().WorldPosition().xy(); }

    static inline std::vector<SignPlace*> _shown;
    double _nextLook = 0;
};
