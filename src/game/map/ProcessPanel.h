#pragma once

#include "game/core/TickTimer.h"
#include "game/ui/Panel.h"
#include "records/Consum.h"

class Building;

// Shows how long something on the farm still takes, and the price to finish it now; only a second tap pays. The panel follows
// the building, or a part of it, and closes when there is nothing left to wait for. Its template is <ProcessPanel/>.
class ProcessPanel : public Panel {
 public:
    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

    const Building* Of() const { return _building.Get(); }

 protected:
    struct Look {
        bool waits = false;  // there is something to wait for
        float done = 0;
        std::string time;
        Net::AuthResponse::Consum price;  // without a type it can't be finished early
        std::string_view timeColors = "whiteDefault";
    };
    virtual Look GetLook() const = 0;  // only called while there is a building
    virtual void Skip() = 0;           // the player has confirmed and can pay
    virtual std::string Caption() const;
    virtual Vec2 Place() const;                         // on the map
    virtual float MoreOnTheRight() const { return 0; }  // width of what stands to the right of the panel, in screen pixels
    virtual void Redraw();
    virtual void Ended() { Close(); }

    // Opens only when there is something to wait for. `owner` is the part of the building that it follows.
    void OpenFor(Building& building, Object* owner = nullptr);

    Ref<Building> _building;
    Ref<Object> _owner;

 private:
    void ShowLook(const Look& look);
    void RedrawButtons();
    void Follow();
    void Tap();

    TickTimer _timerRedraw{500};
    Net::AuthResponse::Consum _price;
    bool _confirmed = false;  // the first tap was made
};
