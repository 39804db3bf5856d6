#pragma once

#include "engine/ui/Label.h"
#include "game/ui/Dialog.h"

struct GuidePart;

// What the guide, or a visitor, says: letter by letter, at the lower edge, so that the farm that he speaks of stays in sight.
class TutorialAlfred final : public Dialog {
 public:
    // After the last phrase the window closes; `goesOn`: but only for a moment.
    void Activate(const GuidePart& part, bool last, bool goesOn);
    static bool IsTelling(std::int32_t part);

    void Awake() override;
    void OnEnable() override;
    bool CanBackClose() override;

 private:
    void ButtonNext_Click();

    std::int32_t _tutorialId = -1;
    bool _isLastTextStep = false, _goesOn = false;
    double _openedAt = 0;
    Vec2 _bubblesPlace;
};

// A hint that moves. It can be left as soon as it has played once.
class TutorialAnimations final : public Dialog {
 public:
    void Activate(std::string_view hint);  // "harvest": the figure, and its words "tutor.harvest"

    void Awake() override;
    bool CanBackClose() override;
};

// For texts with a place for the player's name.
Texts::Values WithPlayersName();
