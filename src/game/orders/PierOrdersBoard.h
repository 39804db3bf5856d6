#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Names.h"
#include "game/map/ViewAddons.h"

namespace Net::AuthResponse {
struct Order;
}

// The board on the pier: a crate for each order in its customer's colour, with a tick if the player has the goods. It is a
// component of the pier's view.
class PierOrdersBoard final : public Component {
 public:
    void Start() override;
    void OnEnable() override { _dirty = true; }
    void LateUpdate() override;

 private:
    void Redraw() { _dirty = true; }  // at most once per frame: many goods may change at once
    static void Draw(Object& place, const Net::AuthResponse::Order& order);

    std::vector<Ref<Object>> _places;
    bool _dirty = true;
};

// The parts of the pier's template.
class PierView final : public ViewAddon {
 public:
    Ref<Object> LoadingPoint;
    std::vector<Ref<Object>> Orders;  // the places on its board
    void Read(const AddonParts& parts) override;
};
