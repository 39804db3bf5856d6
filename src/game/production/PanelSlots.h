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

// The queue of the selected workshop, right below it: a card a place, in the order in which they will be done, and two ways to
// make the present work quicker: an advert or a ticket.
class PanelSlots final : public Panel {
 public:
    void Activate(Building& building);
    void HideCancelButton(const SlotElement& but);          // a question "really?" stands at one card only
    void ShowInfo(std::string_view key, Vec2 screenPoint);  // rises from there and fades
    void TellAllBusy();                                     // to who wants more than there are places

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
    bool _isShowAdsProcess = false;  // an advert has begun and not yet helped
};
