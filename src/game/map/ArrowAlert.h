#pragma once

#include "engine/Object.h"

// A bouncing arrow over something that waits for the player.
class ArrowAlert final : public Component {
 public:
    static ArrowAlert& Make(Object* parent);

    void OnEnable() override;
    void OnDisable() override;

 private:
    Ref<Object> _content;
};
