#pragma once

#include "engine/Component.h"

// The story before the farm, told once on a device while the game loads: four pictures, a last page of text, a button to play.
class DialogStory final : public Component {
 public:
    void Start() override;
    void Update() override;
    // Its clock stands still, while the store's own window lies over the game.
    void SetLoginProcess(bool on) { _isLoginProcess = on; }

 private:
    void ButtonPlay_Click();
    void ShowPage(int page);

    int _page = 0;
    float _timer = 0;
    bool _animFadeComplete = false, _isLoginProcess = false;
};
