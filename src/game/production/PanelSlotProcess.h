#pragma once

#include "game/core/TickTimer.h"
#include "game/ui/Panel.h"
#include "records/Buildings.h"

class Building;

// How far one piece of work is: a field, a tree, an animal, honey, a building site, a chest. It follows what it is about, and
// goes when there is nothing left to wait for.
class PanelSlotProcess final : public Panel {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;

    // Opens only when there is something to wait for. It stands below the building, and follows the owner, an animal of a yard.
    void Activate(const Slot& slot, Building& building, Object* owner = nullptr);

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

 private:
    // What kinds of work differ in.
    struct Look {
        bool waits;  // there is something to wait for
        float done;
        std::string time;
    };
    Look GetLook() const;
    std::string Caption() const;
    void Redraw();
    void RedrawButtons();
    void ShowPrice();
    void Follow();
    void Axelerate();
    bool CanShowAdv() const;
    void ShowAdv();

    Slot m_activeSlot;
    Ref<Building> m_building;
    Ref<Object> m_owner;
    TickTimer m_timerRedraw{500};
    Net::AuthResponse::Consum m_priceAxelerate;
    bool m_skipedNowOK = false;  // the first tap was made
    bool _isShowAds = false;     // the advert's button has come since the panel opened
};
