#pragma once

#include "base/Signal.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Graphic.h"

// A text with rich-text tags.
class Label final : public Graphic {
 public:
    Label() { RaycastTarget = false; }

    const std::string& Text() const { return _layout.Text(); }
    void SetText(std::string_view text);
    void SetText(std::int64_t number) { SetText(std::string_view(std::to_string(number))); }
    const TextStyle& Style() const { return _layout.Style(); }
    void SetStyle(const TextStyle& style);
    void SetColors(const TextColors& colors) { _layout.SetColors(colors); }
    void SetColors(std::string_view set);    // by the name of a colour set
    void SetVisibleLetters(int count) { _layout.SetVisibleLetters(count); }   // -1: all
    TextLayout& Layout();                    // set into the present rectangle

    void Draw(Painter& painter) override;
    Wish Wants(int axis) const override;

 private:
    TextLayout _layout;
};

// A named set of text colours.
struct FontColorSet {
    std::string id;
    Color face, underline, shadow;

    // The underline's colour serves for the line around the letters and for what lies below them.
    operator TextColors() const { return {face, underline, underline}; }
};

// Where texts by key come from. The localization sets Find and calls Changed when the language or its tables change.
struct Texts {
    static std::function<std::string(const std::string& key)> Find;
    static Signal<> Changed;
};

// The label of the same object shows the text of one key, in whatever language is spoken.
class LocalizedText final : public Component {
 public:
    std::string key;

    void Refresh();
    void Awake() override;
    void OnEnable() override { Refresh(); }
};
