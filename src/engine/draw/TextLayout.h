#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/Vector.h"

inline namespace Engine {

// The colours of a text: its letters, an outline around them, a shadow below them. A transparent one is not drawn.
struct TextColors {
    Color Face{1, 1, 1, 1};
    Color Outline{0, 0, 0, 0};
    Color Underlay{0, 0, 0, 0};
    friend bool operator==(const TextColors&, const TextColors&) = default;
};

struct TextStyle {
    float Size = 32;             // the font size, in the coordinates of the caller
    float MinSize = 0;           // above 0: the text shrinks from Size down to it until it fits the box
    float AlignX = 0.5f;         // 0 left, 0.5 middle, 1 right
    float AlignY = 0.5f;         // 0 bottom, 0.5 middle, 1 top
    bool Wrap = true;            // breaks lines at the width of the box
    bool Tags = true;            // reads <b>, <color=…>, <size=…>, <sprite=…>
    float LineSpacing = 1;       // as a multiple of the font's own
    float OutlineWidth = 0.06f;  // as a share of the font size
    TextColors Colors;
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text that is broken into lines within a box. After a change, the layout is computed when it is next needed.
//
// Tags: <b>, <color=red>, <color=#RRGGBB[AA]>, <size=40> and <size=80%>, which end with </b>, </color> and </size>;
// <sprite=icons/wheat>, <br>. Anything else is shown as it is written.
class TextLayout {
 public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    // Each does nothing when the value is the same.
    void SetText(std::string_view text);
    void SetStyle(const TextStyle& style);
    void SetColors(const TextColors& colors);  // needs no new layout
    void SetBox(Vec2 size);
    void SetVisibleLetters(int count);  // shows only the first letters; -1: all; needs no new layout

    const std::string& Text() const;
    const TextStyle& Style() const;
    Vec2 Box() const;

    int LetterCount() const;  // without tags
    int LineCount() const;
    float FontSize() const;  // between MinSize and Size, as the text fits
    Vec2 UsedSize() const;   // of all lines together
    // The size that the text would take at its full font size, in lines of at most this width.
    Vec2 PreferredSize(float maxWidth = 1e9f) const;
    // For text fields; places count from the lower left corner of the box. CaretAt returns the place of a caret in front of this
    // letter. LetterAt returns the index of the letter in front of which a tap at this place puts the caret.
    Vec2 CaretAt(int letter) const;
    int LetterAt(Vec2 place) const;

    struct Data;
    const Data& LaidOut() const;  // for the painter: the finished layout

 private:
    std::unique_ptr<Data> _data;
};

// Returns a player's name or other foreign text such that tags in it have no effect.
std::string EscapeTags(std::string_view text);
// Returns the text without its tags.
std::string WithoutTags(std::string_view text);
// A colour by its name or as #RRGGBB[AA]; white when it is neither.
Color ColorOf(std::string_view text);

}  // namespace Engine
