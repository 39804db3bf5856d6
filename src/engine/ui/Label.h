#pragma once

#include <map>

#include "base/Signal.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Graphic.h"

inline namespace Engine {

// Looks up texts by their keys. The game's localization sets Find, and raises Changed when the language or its texts change.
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
    void SetText(std::string_view text);                           // also forgets the key
    void SetKey(std::string_view key, Texts::Values values = {});  // the text for that key, updated when the language changes
    void SetText(std::function<std::string()> compose);  // a composed text: `compose` is called again when the language changes
    void SetText(std::int64_t number);                   // "201 280"
    const TextStyle& Style() const { return _layout.Style(); }
    void SetStyle(const TextStyle& style);
    void SetColors(const TextColors& colors) { _layout.SetColors(colors); }
    void SetColors(std::string_view set);                                    // by the name of a colour set
    void SetVisibleLetters(int count) { _layout.SetVisibleLetters(count); }  // -1: all
    TextLayout& Layout();                                                    // laid out for the current size of the rectangle

    void Draw(Painter& painter) override;
    SizeHint GetSizeHint(int axis) const override;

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

    // Uses the underline's colour for both the outline and the underlay of the letters.
    operator TextColors() const { return {face, underline, underline}; }
};

// Sets the text of the label on the same object, and updates it when the language changes.
class LocalizedText final : public Component {
 public:
    std::string key;
    Texts::Values values;                  // for the placeholders in the text
    std::function<std::string()> compose;  // if set, gives the text instead of the key

    void Refresh();
    void Awake() override;
    void OnEnable() override { Refresh(); }
};

}  // namespace Engine
