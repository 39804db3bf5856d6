#pragma once

#include <utility>

#include "engine/Component.h"

// Shows the text of its object's label letter by letter.
class Typewriter final : public Component {
 public:
    void Begin(float secondsALetter);  // call it after setting the label's text
    void Finish();                     // shows the whole text now
    bool IsTyping() const { return _typing; }

    void Update() override;
    void OnDisable() override { Finish(); }

 private:
    bool _typing = false;
    float _pause = 0, _time = 0;
};
