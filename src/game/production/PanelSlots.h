#pragma once

#include <vector>

#include "game/core/TickTimer.h"
#include "game/ui/Panel.h"
#include "records/Buildings.h"
#include "records/Slots.h"

class Building;
class SlotElement;
struct E_BuffUpdate;
struct E_ChangeTotalConsum;
struct E_ResetSlot;
struct E_StartStopProduce;

// The slots of the selected workshop, below it: a card for each, in the order in which they will be done. Two buttons shorten
// the current job: one for an advert, one for a ticket.
class PanelSlots final : public Panel {
 public:
    void Activate(Building& building);
    void HideCancelButton(const SlotElement& but);          // only one card at a time may ask for confirmation
    void ShowInfo(std::string_view key, Vec2 screenPoint);  // a text that rises from that point and fades
    void TellAllBusy();                                     // tells the player that no slot is free

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

 private:
    void ResetSlots();
    void Redraw();
    void RedrawWaitResponses();
    void UpdateBoosts(bool slide = true);
    void ShowBoost(std::string_view button, bool shown, bool slide);
    bool CanShowAdv() const;
    bool CanShowTicket() const;
    void ShowAdv();
    void OnAccelerateButtonTicket_Click();

    void OnStartStopProduce(const E_StartStopProduce& event);
    void OnResetSlot(const E_ResetSlot& event);
    void OnChangeTotalConsum(const E_ChangeTotalConsum& event);
    void OnBuffUpdate(const E_BuffUpdate& event);
    void UpdateAdsBg();

    std::vector<Ref<SlotElement>> _slots;
    Ref<Building> _building;
    TickTimer _timerRedraw{500}, _timerRedrawWaitResponses{50};
    std::shared_ptr<Net::AuthResponse::PlayerSlot> _firstProduceSlot;
    bool _isShowAdsProcess = false;  // an advert is running, or the job is being shortened after it
};
