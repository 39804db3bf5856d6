#pragma once

#include "engine/Component.h"

// The story, told at the first start on a device while the game loads: four pages with pictures, a last one with text only, and
// a button to play.
class DialogStory final : public Component {
 public:
    void Start() override;
    void Update() override;
    // Pauses the story while a window covers it.
    void SetPaused(bool on) { _isPaused = on; }

 private:
    void ButtonPlay_Click();
    void ShowPage(int page);

    int _page = 0;
    float _timer = 0;
    bool _animFadeComplete = false, _isPaused = false;
};
