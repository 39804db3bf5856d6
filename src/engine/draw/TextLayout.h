#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/Vector.h"

inline namespace Engine {

// The colours of a text: its letters, a line around them, a shadow below them. What is transparent is not drawn.
struct TextColors {
    Color Face{1, 1, 1, 1};
    Color Outline{0, 0, 0, 0};
    Color Underlay{0, 0, 0, 0};
    friend bool operator==(const TextColors&, const TextColors&) = default;
};

struct TextStyle {
    float Size = 32;             // of the letters, in the coordinates of the caller
    float MinSize = 0;           // above 0: the text shrinks from Size down to it until it fits the box
    float AlignX = 0.5f;         // 0 left, 0.5 middle, 1 right
    float AlignY = 0.5f;         // 0 bottom, 0.5 middle, 1 top
    bool Wrap = true;            // breaks lines at the width of the box
    bool Tags = true;            // reads <b>, <color=…>, <size=…>, <sprite=…>
    float LineSpacing = 1;       // as a share of the font's own
    float OutlineWidth = 0.06f;  // as a share of the size
    TextColors Colors;
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text set in lines within a box. It is laid out when it is first asked about after a change.
//
// Tags: <b>, <i>, <color=red>, <color=#RRGGBB[AA]>, <size=40>, <size=80%>, <sprite=icons/wheat>, <br>, each with its end tag
// where it has one. What is no known tag shows as it is written.
class TextLayout {
 public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    // Each does nothing when the value is the same.
    void SetText(std::string_view text);
    void SetStyle(const TextStyle& style);
    void SetColors(const TextColors& colors);  // keeps the layout
    void SetBox(Vec2 size);
    void SetVisibleLetters(int count);  // shows the first letters only, -1 all; keeps the layout

    const std::string& Text() const;
    const TextStyle& Style() const;
    Vec2 Box() const;

    int LetterCount() const;  // without tags
    int LineCount() const;
    float FontSize() const;  // the size that auto-size chose
    Vec2 UsedSize() const;   // of the lines as they are set
    // The size the text would take at full Size, in lines of at most this width.
    Vec2 PreferredSize(float maxWidth = 1e9f) const;
    // For text fields: the place before a letter, from the lower left corner of the box, and the letter gap nearest to a place.
    Vec2 CaretAt(int letter) const;
    int LetterAt(Vec2 place) const;

    struct Inside;
    const Inside& Set() const;  // for the painter: laid out

 private:
    std::unique_ptr<Inside> _inside;
};

// A player's name or other foreign text, so that no tag in it works.
std::string EscapeTags(std::string_view text);
// The text without its tags.
std::string WithoutTags(std::string_view text);
// A colour by its name or as #RRGGBB[AA]; white when it is neither.
Color ColorOf(std::string_view text);

}  // namespace Engine
