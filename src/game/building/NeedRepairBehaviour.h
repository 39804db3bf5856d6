#pragma once

#include "game/map/DefaultBehaviour.h"

class ArrowAlert;

// What stands on the farm broken. It says what it wants before it can be repaired. At some of them an arrow points as soon as
// they can be, until the player has asked for the price.
class NeedRepairBehaviour final : public DefaultBehaviour, public ICanRepaired {
 public:
    using DefaultBehaviour::DefaultBehaviour;

    bool IsCanRepaired() const override { return true; }
    void Repair() override;  // asks for the price
    void Remove() override;  // the repair itself

    void Activate() override;
    void Click(const Net::Static::ProductData* product = nullptr) override;  // its tool, without any question
    void Start() override;

 private:
    std::string Closed() const;  // the text that says why nobody can repair it now; "" when one can
    std::string Region() const;
    bool MayBePointedAt() const;
    void PointAtNext();
    void Point(bool shown, bool fromEdge);

    Ref<ArrowAlert> _arrow;
};
