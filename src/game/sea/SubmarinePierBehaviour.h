#pragma once

#include <optional>

#include "engine/Routine.h"
#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/UiIndicator.h"
#include "rules/Expeditions.h"

enum class ExpeditionState : int { None = 0, Home, Searching, Waiting, Comeback };

// The submarine's pier: the boat dives away and comes back, its boxes stand on a board, and a tap opens what fits: the boxes, the
// voyage, or the hatch.
class SubmarinePierBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    using Phase = ExpeditionUtils::Phase;

    static SubmarinePierBehaviour* Here();  // none while the pier is broken

    Phase CurrentPhase() const;  // of the farm on the screen
    ExpeditionState CurrentExpeditionState() const { return _state; }
    bool CanFill() const;
    bool IsIndicated() const override { return CurrentPhase() == Phase::InHome; }
    bool IsDialogShowOnActivate() const;  // Activate would open a window

    // The end is told only when it has happened.
    void FillBox(std::int64_t order, Callback<> done = {});
    bool StartExpedition();  // false when it does not come to a request
    void ComebackExpedition(Callback<> done = {});
    void CompleteExpedition();
    // Halves what is left of the way home, for rubies or after an advert. False when it does not come to a request.
    bool Axelerate(bool adv, Callback<bool> ended);

    void Start() override;
    void OneSecondUpdate() override;
    void Activate() override;
    void Click(const Net::Static::ProductData* product) override;

 private:
    void SetupState(bool first);
    void ShowRafts();
    void ShowArrow();
    Routine Leave();
    Routine TellOfFinds();

    ExpeditionState _state = ExpeditionState::None;
    std::optional<AttentionSign> _sign;
    Ref<Object> _arrow;
    double _surfaced = 0;      // when all of it is up again
    Ref<RoutineTask> _leaves;  // sent, and still to be seen at its pier
};
