#pragma once

#include "game/map/ProcessPanel.h"
#include "records/Buildings.h"
#include "records/Slots.h"

// Shows how far a job is: of a field, a tree, an animal, a hive, a building site or a chest.
class PanelSlotProcess final : public ProcessPanel {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;

    // Opens only if there is something to wait for. The panel stands below the building, or below `owner`, an animal of a yard.
    void Activate(const Slot& slot, Building& building, Object* owner = nullptr);

    void Awake() override;
    void OnEnable() override;

 private:
    Look GetLook() const override;
    void Skip() override;
    std::string Caption() const override;
    Vec2 Place() const override;
    float MoreOnTheRight() const override;
    void Redraw() override;
    void Ended() override;
    bool CanShowAdv() const;
    void ShowAdv();

    Slot _activeSlot;
    bool _isShowAds = false;  // the advert button is shown, or an advert was watched since the panel opened
};
