#pragma once

#include "engine/ui/Label.h"
#include "game/ui/Dialog.h"

struct GuidePart;

// Shows a phrase of the guide or of a visitor, letter by letter. It stands at the lower edge of the screen, so that the farm
// stays visible.
class TutorialAlfred final : public Dialog {
 public:
    // `last`: the window closes after this phrase. `goesOn`: another phrase follows within seconds, and taps on the farm are
    // ignored until then.
    void Activate(const GuidePart& part, bool last, bool goesOn);
    static bool IsShowing(std::int32_t part);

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

// An animated hint. The button that closes it appears when the animation has played once.
class TutorialAnimations final : public Dialog {
 public:
    void Activate(std::string_view hint);  // "harvest" plays the figure of that name with the text "tutor.harvest"

    void Awake() override;
    bool CanBackClose() override;
};

// Values for texts that contain the player's name.
Texts::Values WithPlayersName();
