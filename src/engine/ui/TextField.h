#pragma once

#include <functional>

#include "engine/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

inline namespace Engine {

// A text of one line that the player can edit. Enter submits it. Uses the children "Text", "Placeholder" and "Caret".
class TextField final : public Selectable, public IPointerClick {
 public:
    Signal<const std::string&> OnValueChanged, OnSubmit;
    int Limit = 0;                          // letters; 0: any number
    std::function<bool(char32_t)> Accepts;  // which letters may be typed; empty: all

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text, bool notify = true);
    void Focus();
    void Unfocus();
    bool Focused() const { return Current() == this; }
    static TextField* Current();  // the focused one, or null

    void Type(std::string_view text);
    void PressKey(Key key);

    void Awake() override;
    void Start() override { Show(); }
    void Update() override;
    void OnDisable() override { Unfocus(); }
    void OnPointerClick(PointerEvent& event) override;
    bool MayRepeat() const override { return true; }

 private:
    void Put(std::u32string letters, int caret);
    void Show();

    std::string _text;
    std::u32string _letters;
    int _caret = 0;
    float _blink = 0;
    Ref<Label> _label;
    Ref<Object> _placeholder, _caretLine;
};

}  // namespace Engine
