#pragma once

#include <span>
#include <vector>

#include "engine/draw/LineBreaks.h"
#include "engine/draw/TextLayout.h"

inline namespace Engine {

struct SpriteData;

// A text read and laid out. Only the drawing files include this.
struct TextLayout::Inside {
    struct Letter {
        std::uint32_t code = 0;
        std::uint8_t face = 0;
        bool bold = false, colored = false;
        LineBreak breakAfter = LineBreak::None;
        float factor = 1;   // of the text's size
        float advance = 0;  // shares of the text's size
        Color color;
        const SpriteData* sprite = nullptr;
        float x = 0, y = 0;  // pen on the base line, from the lower left of the box
        int line = 0;
    };
    struct Lines {              // a way to break the letters, in shares of the size
        std::vector<int> ends;  // one past the last letter of each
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
    bool read = false, set = false, phrases = false;  // phrases: it has some that a line could tear apart

    void Read();
    // In shares of the size. Each paragraph may have a width of its own.
    Lines Break(float maxWidth, bool keepPhrases = false, std::span<const float> paragraphs = {}) const;
    void Lay();
};

}  // namespace Engine
