#pragma once

#include <optional>

#include "engine/Routine.h"
#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/UiIndicator.h"
#include "rules/Expeditions.h"

enum class ExpeditionState : int { None = 0, Home, Searching, Waiting, Comeback };

// The submarine's pier. The submarine dives away and comes back, and its boxes stand on the pier. A tap opens the window for
// loading or that of the voyage, or unloads the submarine.
class SubmarinePierBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    using Phase = ExpeditionUtils::Phase;

    static SubmarinePierBehaviour* Here();  // null while the pier is broken

    Phase CurrentPhase() const;  // of the farm on the screen
    ExpeditionState CurrentExpeditionState() const { return _state; }
    bool CanFill() const;
    bool IsIndicated() const override { return CurrentPhase() == Phase::InHome; }
    bool IsDialogShowOnActivate() const;  // Activate would open a window

    // `done` is called only on success.
    void FillBox(std::int64_t order, Callback<> done = {});
    bool StartExpedition();  // false when no request was sent
    void ComebackExpedition(Callback<> done = {});
    void CompleteExpedition();
    // Halves the rest of the way home, for rubies or after an advert. False when no request was sent.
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
    double _surfaced = 0;      // the time when the submarine has surfaced completely
    Ref<RoutineTask> _leaves;  // runs while the submarine has been sent off but hasn't dived yet
};
