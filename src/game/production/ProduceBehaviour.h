#pragma once

#include <map>

#include "game/map/BuildingBehaviour.h"

class ProduceAlert;
// A workshop: it makes one thing after the other and keeps what is done until somebody takes it. Everything that its panels do
// goes through here.
class ProduceBehaviour final : public BuildingBehaviour {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
    using ProductData = Net::Static::ProductData;
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Click(const ProductData* product = nullptr) override;  // opens it from elsewhere, with the product pointed out

    void RunProduce(const ProductData& product);          // in the next free slot; may first ask, or offer what is missing
    bool CollectSlot(const Slot& slot);                   // false when nothing is sent for
    void ProduceCancel(const Slot& slot, Vec3 position);  // of the card, on the screen
    void AxelerateSlot(const Slot& slot, bool useTicket);
    void AdvAxelerate(const Slot& slot, Callback<> ended);  // after an advert
    void BuySlot(Callback<> notBought);

    void Start() override;
    void OneSecondUpdate() override;

 private:
    void Offer(const ProductData* product);  // its products and its slots
    void UpdateProduceAlerts();
    bool IsMine(const Slot& slot) const;

    Ref<ProduceAlert> _alert;
    std::map<std::int64_t, bool> _told;  // by slot: whether it was at work when that was told last
    bool _buying = false;                // a slot waits for the server
    bool _countsBubbles = false;         // one bubble a product with its number, not one a slot
};
