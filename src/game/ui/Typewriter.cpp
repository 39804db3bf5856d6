#include "game/ui/Typewriter.h"

#include "engine/Time.h"
#include "engine/ui/Label.h"

void Typewriter::Begin(float secondsALetter) {
    _typing = true;
    _pause = secondsALetter;
    _time = 0;
    Get<Label>()->SetVisibleLetters(0);
}

void Typewriter::Finish() {
    if (!std::exchange(_typing, false)) return;
    Get<Label>()->SetVisibleLetters(-1);
}

void Typewriter::Update() {
    if (!_typing) return;
    _time += Time::Delta();
    Label& label = *Get<Label>();
    const int letters = _pause > 0 ? int(_time / _pause) : label.Layout().LetterCount();
    if (letters >= label.Layout().LetterCount()) return Finish();
    label.SetVisibleLetters(letters);
}
