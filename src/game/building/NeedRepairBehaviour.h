#pragma once

#include "game/map/DefaultBehaviour.h"

class ArrowAlert;

// A broken building. A tap shows what it needs before it can be repaired. An arrow points at some kinds as soon as they can be
// repaired, until the player has looked at the price.
class NeedRepairBehaviour final : public DefaultBehaviour, public ICanRepaired {
 public:
    using DefaultBehaviour::DefaultBehaviour;

    bool IsCanRepaired() const override { return true; }
    void Repair() override;  // opens the window with the price
    void Remove() override;  // the repair itself

    void Activate() override;
    void ActivateOnLandForSale() override { Activate(); }
    void Click(const Net::Static::ProductData* product = nullptr) override;  // opens its panel without checking what it needs
    void Start() override;

 private:
    std::string Closed() const;  // key of the text that says why it can't be repaired at present; "" when it can
    std::string Region() const;
    bool MayBePointedAt() const;
    void UpdateArrows();
    void Point(bool shown, bool fromEdge);

    Ref<ArrowAlert> _arrow;
};
