#pragma once

#include <map>

#include "game/map/BuildingBehaviour.h"

class ProduceAlert;

// A workshop: it makes one thing after the other and keeps what is finished until the player takes it. Its panels call these
// functions.
class ProduceBehaviour final : public BuildingBehaviour {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
    using ProductData = Net::Static::ProductData;
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Click(const ProductData* product = nullptr) override;

    // Produces it in the next free slot. May first ask for confirmation, or offer missing goods.
    void RunProduce(const ProductData& product);
    bool CollectSlot(const Slot& slot);                   // false if no request was sent
    void ProduceCancel(const Slot& slot, Vec3 position);  // `position`: of the card, on the screen
    void AxelerateSlot(const Slot& slot, bool useTicket);
    void AdvAxelerate(const Slot& slot, Callback<> ended);  // after the player has watched an advert
    void BuySlot(Callback<> notBought);

    void Start() override;
    void OneSecondUpdate() override;

 private:
    void Offer(const ProductData* product);  // opens the panels with its products and slots
    void UpdateProduceAlerts();
    bool IsMine(const Slot& slot) const;

    Ref<ProduceAlert> _alert;
    std::map<std::int64_t, bool> _told;  // by slot: whether the last E_StartStopProduce said that it is working
    bool _buying = false;                // the server hasn't answered yet to the purchase of a slot
    bool _countsBubbles = false;         // one bubble for each product, with a number, instead of one for each slot
};
