#pragma once

#include <map>

#include "base/Signal.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Graphic.h"

inline namespace Engine {

// Where texts by key come from. The localization sets Find and calls Changed when the language or its tables change.
struct Texts {
    using Values = std::map<std::string, std::string, std::less<>>;
    static std::function<std::string(const std::string& key, const Values& values)> Find;
    static Signal<> Changed;
};

// A text with rich-text tags.
class Label final : public Graphic {
 public:
    Label() { RaycastTarget = false; }

    const std::string& Text() const { return _layout.Text(); }
    void SetText(std::string_view text);                           // also ends a text by key
    void SetKey(std::string_view key, Texts::Values values = {});  // the text of the key, also after a change of the language
    void SetText(std::function<std::string()> tell);               // put together from others; asked anew after such a change
    void SetText(std::int64_t number);                             // "201 280"
    const TextStyle& Style() const { return _layout.Style(); }
    void SetStyle(const TextStyle& style);
    void SetColors(const TextColors& colors) { _layout.SetColors(colors); }
    void SetColors(std::string_view set);                                    // by the name of a colour set
    void SetVisibleLetters(int count) { _layout.SetVisibleLetters(count); }  // -1: all
    TextLayout& Layout();                                                    // set into the present rectangle

    void Draw(Painter& painter) override;
    Wish Wants(int axis) const override;

 private:
    friend class LocalizedText;
    void Show(std::string_view text);

    TextLayout _layout;
    Ref<class LocalizedText> _localized;
};

// A named set of text colours.
struct TextColorSet {
    std::string id;
    Color face, underline, shadow;

    // The underline's colour serves for the line around the letters and for what lies below them.
    operator TextColors() const { return {face, underline, underline}; }
};

// The label of the same object shows the text of one key, in whatever language is spoken.
class LocalizedText final : public Component {
 public:
    std::string key;
    Texts::Values values;               // what the text's places are filled with
    std::function<std::string()> tell;  // goes before the key

    void Refresh();
    void Awake() override;
    void OnEnable() override { Refresh(); }
};

}  // namespace Engine
