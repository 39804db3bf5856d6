#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

// The first scene: the maker's logo, while the loading scene gets ready. A touch ends it.
class LogoPreview final : public Component {
 public:
    static LogoPreview& Make();
    static inline bool WasTouched = false;  // the player has tapped to get on faster

    void Awake() override;
    void Start() override;
    void Update() override;

 private:
    Routine SwitchToLoading();
    bool _leaves = false;
};
