#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

// The first scene: the maker's logo, while the loading scene gets ready.
class LogoPreview final : public Component {
 public:
    static LogoPreview& Make();

    void Awake() override;
    void Start() override;

 private:
    Routine SwitchToLoading();
};
