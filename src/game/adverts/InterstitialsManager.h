#pragma once

#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"
#include "records/Consum.h"

struct E_ChangeMainConsum;
struct E_DialogClose;
struct E_TutorMapStep_Complete;

// Shows adverts that interrupt the game to players who have never paid. After a pause, the next window that closes or the next
// change of goods starts a countdown on the main screen, and then the advert is shown.
class InterstitialsManager final : public Singleton<InterstitialsManager> {
 public:
    enum class TriggerType { DialogClose, ConsumeRemove, ConsumeAdd };

    void Init();   // on every start of the farm
    void Reset();  // starts the pause again; a running countdown ends without an advert
    void Trigger(TriggerType type);
    std::string Describe() const;  // for developers: how long the pause and the countdown still last

    void Update() override { _tick.Tick(); }

 private:
    void OnDialogClose(const E_DialogClose& event);
    void OnConsum(const E_ChangeMainConsum& event);
    void OnGuideStep(const E_TutorMapStep_Complete& event);
    void Pause(std::string_view constant, std::int64_t otherwise);
    void Tick();
    void Show();
    void Redraw() const;

    bool _on = false, _added = false;
    TickTimer _tick{500};
    TriggerType _trigger{};
    Net::AuthResponse::Timer _pause, _countdown;  // by the clock of the player's own farm; not started: inactive
};
