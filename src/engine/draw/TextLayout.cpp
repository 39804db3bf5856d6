#include "engine/draw/TextLayout.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/draw/Font.h"
#include "engine/draw/LineBreaks.h"
#include "engine/draw/SpriteData.h"
#include "engine/draw/TextLayoutData.h"

inline namespace Engine {

namespace {

struct NamedColor {
    std::string_view name;
    std::uint32_t rgb;
};
constexpr NamedColor kColors[] = {
    {"black", 0x000000},     {"white", 0xffffff},  {"red", 0xff0000},     {"green", 0x008000}, {"blue", 0x0000ff},
    {"yellow", 0xffff00},    {"orange", 0xff8000}, {"purple", 0xa020f0},  {"grey", 0x808080},  {"gray", 0x808080},
    {"lightblue", 0xadd8e6}, {"cyan", 0x00ffff},   {"magenta", 0xff00ff}, {"brown", 0xa52a2a}, {"lime", 0x00ff00},
    {"silver", 0xc0c0c0},    {"maroon", 0x800000}, {"navy", 0x000080},    {"olive", 0x808000}, {"teal", 0x008080},
    {"darkblue", 0x0000a0},
};

bool ReadColor(std::string_view text, Color& color) {
    auto set = [&](std::uint32_t rgba) {
        color = {float(rgba >> 24) / 255, float(rgba >> 16 & 255) / 255, float(rgba >> 8 & 255) / 255, float(rgba & 255) / 255};
        return true;
    };
    if (text.starts_with('#')) {
        std::uint32_t value = 0;
        text.remove_prefix(1);
        auto end = std::from_chars(text.data(), text.data() + text.size(), value, 16).ptr;
        if (end != text.data() + text.size()) return false;
        if (text.size() == 8) return set(value);
        if (text.size() == 6) return set(value << 8 | 255);
        return false;
    }
    for (const NamedColor& one : kColors)
        if (one.name == text) return set(one.rgb << 8 | 255);
    return false;
}

// Reads one letter and moves `at` behind it. Invalid UTF-8 gives the replacement character and moves on by one byte.
std::uint32_t NextLetter(std::string_view text, std::size_t& at) {
    auto byte = [&](std::size_t i) { return i < text.size() ? std::uint8_t(text[i]) : 0; };
    std::uint32_t first = byte(at++);
    int more = first < 0x80 ? 0 : first >= 0xf0 && first < 0xf8 ? 3 : first >= 0xe0 ? 2 : first >= 0xc2 ? 1 : -1;
    if (more < 0 || first >= 0xf8) return 0xfffd;
    std::uint32_t code = more == 0 ? first : first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        std::uint32_t next = byte(at + std::size_t(i));
        if ((next & 0xc0) != 0x80) return 0xfffd;
        code = code << 6 | (next & 0x3f);
    }
    at += std::size_t(more);
    return code;
}

struct Look {
    float factor = 1;
    Color color;
    bool colored = false, bold = false;
};

enum class TagKind { Bold, Color, Size, Sprite, Break };
struct Tag {
    TagKind kind;
    bool closes = false;
    std::string_view value;
    std::size_t end = 0;
};

// Returns whether a known tag begins here, and reads it.
bool ReadTag(std::string_view text, std::size_t at, Tag& tag) {
    std::size_t end = text.find('>', at);
    if (end == text.npos || end - at > 80) return false;
    std::string_view content = text.substr(at + 1, end - at - 1);
    tag.end = end + 1;
    tag.closes = content.starts_with('/');
    if (tag.closes) content.remove_prefix(1);
    std::size_t equals = content.find('=');
    std::string_view name = content.substr(0, equals);
    tag.value = equals == content.npos ? std::string_view() : content.substr(equals + 1);
    if (tag.value.size() >= 2 && tag.value.front() == '"' && tag.value.back() == '"')
        tag.value = tag.value.substr(1, tag.value.size() - 2);
    if (name == "br" && !tag.closes) return tag.kind = TagKind::Break, true;
    if (name == "b") return tag.kind = TagKind::Bold, true;
    if (!tag.closes && tag.value.empty()) return false;
    Color color;
    if (name == "color") return tag.kind = TagKind::Color, tag.closes || ReadColor(tag.value, color);
    if (name == "size") return tag.kind = TagKind::Size, tag.closes || std::isdigit(std::uint8_t(tag.value[0]));
    if (name == "sprite") return tag.kind = TagKind::Sprite, !tag.closes;
    return false;
}

constexpr float kLine = Font::kAscent + Font::kDescent;
constexpr std::uint32_t kNoTag = 0x2060;  // invisible; EscapeTags puts it after each '<'

}  // namespace

void TextLayout::Data::Parse() {
    letters.clear();
    splitsPhrases = false;
    std::vector<std::pair<TagKind, Look>> looks;  // the look before each open tag
    Look look;
    for (std::size_t at = 0; at < text.size();) {
        Tag tag;
        Letter letter;
        if (style.Tags && text[at] == '<' && ReadTag(text, at, tag)) {
            at = tag.end;
            if (tag.kind == TagKind::Break) {
                letter.code = '\n';
            } else if (tag.kind == TagKind::Sprite) {
                letter.sprite = Sprites::Get(tag.value).Data();
                if (!letter.sprite) continue;
                letter.code = 0xfffc;
            } else if (tag.closes) {
                for (std::size_t i = looks.size(); i-- > 0;)
                    if (looks[i].first == tag.kind) {
                        Look before = looks[i].second;
                        if (tag.kind == TagKind::Bold) look.bold = before.bold;
                        if (tag.kind == TagKind::Size) look.factor = before.factor;
                        if (tag.kind == TagKind::Color) look.color = before.color, look.colored = before.colored;
                        looks.erase(looks.begin() + std::ptrdiff_t(i));
                        break;
                    }
                continue;
            } else {
                looks.emplace_back(tag.kind, look);
                if (tag.kind == TagKind::Bold) look.bold = true;
                if (tag.kind == TagKind::Color) look.colored = ReadColor(tag.value, look.color);
                if (tag.kind == TagKind::Size) {
                    float value = 0;
                    std::from_chars(tag.value.data(), tag.value.data() + tag.value.size(), value);
                    value = tag.value.ends_with('%') ? value / 100 : value / std::max(style.Size, 1.0f);
                    look.factor = std::clamp(value, 0.1f, 10.0f);
                }
                continue;
            }
        } else {
            letter.code = NextLetter(text, at);
            if (letter.code == '\r' || letter.code == kNoTag) continue;
        }
        letter.factor = look.factor, letter.color = look.color, letter.colored = look.colored, letter.bold = look.bold;
        if (letter.sprite) {
            letter.advance = 1.2f * letter.factor * float(letter.sprite->width) / float(std::max(letter.sprite->height, 1));
        } else if (letter.code != '\n') {
            letter.face = std::uint8_t(Font::FaceFor(letter.code));
            letter.advance = Font::Advance(letter.face, letter.code, letter.bold) * letter.factor;
            if (!letters.empty() && letters.back().face == letter.face && !letters.back().sprite)
                letters.back().advance += Font::Kerning(letter.face, letters.back().code, letter.code) * letter.factor;
        }
        letters.push_back(letter);
    }
    int word = 0;
    for (std::size_t i = 0; i + 1 < letters.size(); ++i) {
        Letter& letter = letters[i];
        letter.breakAfter = BreakBetween(letter.code, letters[i + 1].code, word);
        splitsPhrases |= letter.breakAfter == LineBreak::WithinPhrase;
        word = letter.breakAfter != LineBreak::None || letter.code == '\n' ? 0 : word + 1;
    }
    parsed = true;
}

TextLayout::Data::Lines TextLayout::Data::Break(float maxWidth, bool keepPhrases, std::span<const float> paragraphs) const {
    Lines lines;
    std::size_t paragraph = 0;
    int count = int(letters.size()), start = 0, lastBreak = -1, lastPhrase = -1;
    float width = 0;
    auto end = [&](int to) {
        int last = to;  // spaces and the line break at the end don't count for the width
        while (last > start && (letters[std::size_t(last - 1)].code == ' ' || letters[std::size_t(last - 1)].code == '\n'))
            --last;
        float sum = 0, height = last > start ? 0 : 1;
        for (int i = start; i < last; ++i) {
            sum += letters[std::size_t(i)].advance;
            height = std::max(height, letters[std::size_t(i)].factor);
        }
        lines.ends.push_back(to);
        lines.widths.push_back(sum);
        lines.heights.push_back(height * kLine * style.LineSpacing);
        lines.width = std::max(lines.width, sum);
        lines.height += lines.heights.back();
        start = to, lastBreak = lastPhrase = -1, width = 0;
    };
    if (!paragraphs.empty()) maxWidth = paragraphs.front();
    for (int i = 0; i < count; ++i) {
        const Letter& letter = letters[std::size_t(i)];
        if (letter.code == '\n') {
            end(i + 1);
            if (++paragraph < paragraphs.size()) maxWidth = paragraphs[paragraph];
            continue;
        }
        if (width + letter.advance > maxWidth + 0.001f && letter.code != ' ' && i > start) {
            lines.brokeWord |= lastBreak < 0;
            end(lastBreak < 0 ? i : keepPhrases && lastPhrase > 0 ? lastPhrase : lastBreak);
            i = start - 1;
            continue;
        }
        width += letter.advance;
        if (letter.breakAfter != LineBreak::None) lastBreak = i + 1;
        if (letter.breakAfter == LineBreak::AfterPhrase) lastPhrase = i + 1;
    }
    if (start < count || count == 0 || letters.back().code == '\n') end(count);
    return lines;
}

void TextLayout::Data::LayOut() {
    if (!parsed) Parse();
    if (laidOut) return;
    laidOut = true;
    version = NewVersion();
    auto breakAt = [&](float at) { return Break(style.Wrap ? box.x / at : 1e9f); };
    size = std::max(style.Size, 1.0f);
    Lines best = breakAt(size);
    auto fits = [&](const Lines& lines, float at) {
        return !lines.brokeWord && lines.width * at <= box.x + 0.01f && lines.height * at <= box.y + 0.01f;
    };
    if (style.MinSize > 0 && style.MinSize < size && !fits(best, size)) {
        float low = style.MinSize, high = size;
        best = breakAt(low);
        for (int step = 0; step < 9 && high - low > 0.1f; ++step) {
            float middle = (low + high) / 2;
            Lines tried = breakAt(middle);
            if (fits(tried, middle)) {
                low = middle, best = std::move(tried);
            } else {
                high = middle;
            }
        }
        size = low;
    }
    // Don't split phrases if that needs no additional line.
    bool keepPhrases = false;
    if (style.Wrap && splitsPhrases && best.ends.size() > 1)
        if (Lines tried = Break(box.x / size, true); tried.ends.size() == best.ends.size())
            keepPhrases = true, best = std::move(tried);
    // Centred lines look best if they have about the same length, and not a single word in the last one. So find the smallest
    // width for which the text needs no additional line, for each paragraph by itself.
    if (style.Wrap && style.AlignX == 0.5f && best.ends.size() > 1) {
        const auto isEnd = [](const Letter& letter) { return letter.code == '\n'; };
        std::vector<float> widths(1 + std::size_t(std::ranges::count_if(letters, isEnd)), best.width);
        for (float& width : widths) {
            float low = width / 2, high = width;
            for (int step = 0; step < 6; ++step) {
                width = (low + high) / 2;
                Lines tried = Break(0, keepPhrases, widths);
                if (tried.ends.size() == best.ends.size() && !tried.brokeWord) {
                    high = width, best = std::move(tried);
                } else {
                    low = width;
                }
            }
            width = high;
        }
    }
    lines = int(best.ends.size());
    used = {best.width * size, best.height * size};
    lineBases.clear();
    float top = box.y * style.AlignY + used.y * (1 - style.AlignY);
    for (int line = 0, i = 0; line < lines; ++line) {
        float height = best.heights[std::size_t(line)] * size;
        float base = top - height * (Font::kAscent / kLine), x = (box.x - best.widths[std::size_t(line)] * size) * style.AlignX;
        for (; i < best.ends[std::size_t(line)]; ++i) {
            Letter& letter = letters[std::size_t(i)];
            letter.x = x, letter.y = base, letter.line = line;
            x += letter.advance * size;
        }
        lineBases.push_back(base);
        top -= height;
    }
}

TextLayout::TextLayout() : _data(new Data) {}
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

void TextLayout::SetText(std::string_view text) {
    if (_data->text == text) return;
    _data->text = text;
    _data->parsed = _data->laidOut = false;
}
void TextLayout::SetStyle(const TextStyle& style) {
    if (_data->style == style) return;
    _data->parsed &= _data->style.Size == style.Size && _data->style.Tags == style.Tags;
    _data->style = style;
    _data->laidOut = false;
}
void TextLayout::SetColors(const TextColors& colors) {
    if (_data->style.Colors == colors) return;
    _data->style.Colors = colors;
    _data->version = NewVersion();
}
void TextLayout::SetBox(Vec2 size) {
    if (_data->box == size) return;
    _data->box = size;
    _data->laidOut = false;
}
void TextLayout::SetVisibleLetters(int count) {
    if (_data->visible == count) return;
    _data->visible = count;
    _data->version = NewVersion();
}

const std::string& TextLayout::Text() const { return _data->text; }
const TextStyle& TextLayout::Style() const { return _data->style; }
Vec2 TextLayout::Box() const { return _data->box; }
const TextLayout::Data& TextLayout::LaidOut() const { return _data->LayOut(), *_data; }
int TextLayout::LetterCount() const {
    if (!_data->parsed) _data->Parse();
    return int(_data->letters.size());
}
int TextLayout::LineCount() const { return LaidOut().lines; }
float TextLayout::FontSize() const { return LaidOut().size; }
Vec2 TextLayout::UsedSize() const { return LaidOut().used; }

Vec2 TextLayout::PreferredSize(float maxWidth) const {
    if (!_data->parsed) _data->Parse();
    float size = std::max(_data->style.Size, 1.0f);
    Data::Lines lines = _data->Break(_data->style.Wrap ? maxWidth / size : 1e9f);
    return {std::ceil(lines.width * size), std::ceil(lines.height * size)};
}

Vec2 TextLayout::CaretAt(int letter) const {
    const Data& text = LaidOut();
    if (text.letters.empty()) return {text.box.x * text.style.AlignX, text.lineBases[0]};
    if (letter < int(text.letters.size())) {
        const auto& at = text.letters[std::size_t(std::max(letter, 0))];
        return {at.x, at.y};
    }
    const auto& last = text.letters.back();
    if (last.code == '\n') return {text.box.x * text.style.AlignX, text.lineBases.back()};
    return {last.x + last.advance * text.size, last.y};
}

int TextLayout::LetterAt(Vec2 place) const {
    const Data& text = LaidOut();
    int line = 0;
    while (line + 1 < text.lines && place.y < text.lineBases[std::size_t(line)] - Font::kDescent * text.size) ++line;
    int at = int(text.letters.size());
    for (int i = 0; i < int(text.letters.size()); ++i) {
        const auto& letter = text.letters[std::size_t(i)];
        if (letter.line < line) continue;
        if (letter.line > line) return i - 1;
        if (letter.code == '\n' || place.x < letter.x + letter.advance * text.size / 2) return i;
    }
    return at;
}

std::string EscapeTags(std::string_view text) {
    std::string safe;
    for (char letter : text) {
        safe += letter;
        if (letter == '<') safe += "\xe2\x81\xa0";  // kNoTag
    }
    return safe;
}

std::string WithoutTags(std::string_view text) {
    std::string plain;
    for (std::size_t at = 0; at < text.size();) {
        Tag tag;
        if (text[at] == '<' && ReadTag(text, at, tag)) {
            at = tag.end;
            if (tag.kind == TagKind::Break) plain += '\n';
        } else {
            plain += text[at++];
        }
    }
    return plain;
}

Color ColorOf(std::string_view text) {
    Color color;
    return ReadColor(text, color) ? color : Color{};
}

}  // namespace Engine
