#pragma once

#include "base/Vector.h"
#include "engine/Component.h"
#include "engine/Names.h"
#include "records/Buildings.h"
#include "records/Slots.h"

class Building;

// One place of a workshop as a card: empty, waiting, at work, done; or a place that can be bought. What costs something wants a
// second tap.
class SlotElement final : public Component {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;

    // Without a slot it sells the next place, or, when `isNextSlot`, only shows the one after that.
    void Init(Building& building, Slot slot, bool isNextSlot = false);
    void Clear();  // shows nothing
    void Redraw();
    void RedrawWaitResponse();  // turns an arrow when the server takes its time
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
    bool _skipedNowOK = false, _cancelNowOK = false;  // the first tap was made
    bool _isBuyNow = false;                           // a place is being bought
    double _waitsSince = -1;
};
