#pragma once

#include "engine/Object.h"

class Building;

// A bouncing arrow over a building that waits for the player, and one at the edge of the screen while that is out of sight.
class ArrowAlert final : public Component {
 public:
    static ArrowAlert& Make(Object* parent);
    void Init(Building& building);

    void OnEnable() override;
    void OnDisable() override;

 private:
    Ref<Object> _content, _indicator;
};
