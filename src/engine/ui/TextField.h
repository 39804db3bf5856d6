#pragma once

#include "engine/ui/Button.h"

class Label;
enum class Key : int;

// A line that the player types in. Return submits it.
class TextField final : public Selectable, public IPointerDown, public IPointerClick {
 public:
    Signal<const std::string&> OnValueChanged, OnSubmit;
    Ref<Label> Shown, Placeholder;
    Ref<Object> Caret;
    int Limit = 0;                           // letters; 0: any number
    std::function<bool(char32_t)> Accepts;   // which letters may be typed; empty: all

    const std::string& Text() const { return _text; }
    void SetText(std::string text, bool tell = true);
    void Focus();
    void Unfocus();
    bool Focused() const { return Current() == this; }
    static TextField* Current();             // the one that is typed into, or null

    void Type(std::string_view text);
    void Strike(Key key);
    void Update() override;                  // reads the keyboard while it has the focus
    void OnPointerDown(PointerEvent&) override {}
    void OnPointerClick(PointerEvent& event) override;
    void Start() override { Show(); }
    void OnDisable() override { Unfocus(); }

 private:
    void Show();
    std::string _text;
    int _caret = 0;                          // in letters
};
