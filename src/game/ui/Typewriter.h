#pragma once

#include <utility>

#include "engine/Component.h"

// Lets the words of its object's label appear letter by letter.
class Typewriter final : public Component {
 public:
    void Begin(float secondsALetter);  // after the label has got its text
    void Finish();                     // all of it, now
    bool IsTyping() const { return _typing; }

    void Update() override;
    void OnDisable() override { Finish(); }

 private:
    bool _typing = false;
    float _pause = 0, _time = 0;
};
