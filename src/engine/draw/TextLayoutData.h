#pragma once

#include <span>
#include <vector>

#include "engine/draw/LineBreaks.h"
#include "engine/draw/TextLayout.h"

inline namespace Engine {

struct SpriteData;

// The data behind a TextLayout. Only for the files that lay out and draw texts.
struct TextLayout::Data {
    struct Letter {
        std::uint32_t code = 0;
        std::uint8_t face = 0;
        bool bold = false, colored = false;
        LineBreak breakAfter = LineBreak::None;
        float factor = 1;   // its font size relative to that of the text
        float advance = 0;  // its width as a multiple of the text's font size
        Color color;
        const SpriteData* sprite = nullptr;
        float x = 0, y = 0;  // the pen on the baseline, from the lower left of the box
        int line = 0;
    };
    struct Lines {              // one way to break the text into lines; lengths are multiples of the font size
        std::vector<int> ends;  // one past the last letter of each line
        std::vector<float> widths, heights;
        float width = 0, height = 0;
        bool brokeWord = false;
    };

    std::string text;
    TextStyle style;
    Vec2 box;
    int visible = -1;
    std::vector<Letter> letters;
    std::vector<float> lineBases;
    int lines = 0;
    float size = 0;
    Vec2 used;
    unsigned version = 0;
    bool parsed = false;         // `letters` is up to date
    bool laidOut = false;        // the letters also have their places
    bool splitsPhrases = false;  // some of the possible line breaks are within a phrase

    void Parse();
    // Widths are multiples of the font size. `paragraphs` may give each paragraph its own, in place of maxWidth.
    Lines Break(float maxWidth, bool keepPhrases = false, std::span<const float> paragraphs = {}) const;
    void LayOut();
};

}  // namespace Engine
