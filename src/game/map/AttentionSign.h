#pragma once

#include <functional>
#include <string_view>

#include "base/Owner.h"
#include "engine/Names.h"

class Building;
class ProduceAlert;

// A bubble above a building in which something waits for the player, and an arrow at the screen's edge while it is out of view.
class AttentionSign {
 public:
    AttentionSign(Building& building, std::string_view icon, std::function<void()> onTap);
    void SetIcon(std::string_view icon, bool ticked = false);  // ticked: the player has what is asked for
    void Show(bool waits, bool arrow = true);

 private:
    Ref<Building> _building;
    Ref<ProduceAlert> _bubble;
    Ref<Object> _arrow;  // made when it is needed
};
