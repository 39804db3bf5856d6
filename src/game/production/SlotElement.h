#pragma once

#include "base/Vector.h"
#include "engine/Component.h"
#include "engine/Names.h"
#include "records/Buildings.h"
#include "records/Slots.h"

class Building;

// A card for a slot of a workshop: empty, waiting, working or done; or for a slot that can be bought. Everything that costs
// something needs a second tap.
class SlotElement final : public Component {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;

    // Without a slot the card sells the next one. If `isNextSlot`, it only shows the one after that.
    void Init(Building& building, Slot slot, bool isNextSlot = false);
    void Clear();  // hides the card
    void Redraw();
    void RedrawWaitResponse();  // shows a turning arrow when the server takes long to answer
    void BtnCancel_Hide();

    const Slot& PlayerSlot() const { return _slot; }

    void Awake() override;
    void OnDisable() override;

 private:
    enum class Face { Empty, Success, Working, Waiting };

    void BtnBuy_Click();
    void BtnSkip_Click();
    void BtnCollect_Click();
    void BtnCancel_Click();
    void RedrawBuy();
    void ShowFace(Face face);
    void ShowConfirm();
    void Show(std::string_view name, bool shown);
    Label& Text(std::string_view name);
    void Price(std::string_view label, const Net::AuthResponse::Consum& price);

    Ref<Building> _building;
    Slot _slot;
    bool _isNextSlot = false;
    bool _skipedNowOK = false, _cancelNowOK = false;  // the player has tapped once and has to confirm
    bool _isBuyNow = false;                           // the server hasn't answered yet to the purchase of this slot
    double _waitsSince = -1;
};
