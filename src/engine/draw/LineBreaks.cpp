#include "engine/draw/LineBreaks.h"

#include <string_view>

inline namespace Engine {

namespace {

bool IsOneOf(std::u32string_view letters, std::uint32_t c) { return letters.find(char32_t(c)) != letters.npos; }

bool IsEastAsian(std::uint32_t c) {
    return (c >= 0x2e80 && c < 0xa000) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xff00 && c < 0xffef);
}
bool IsHiragana(std::uint32_t c) { return c > 0x3040 && c < 0x30a0; }
bool IsKatakana(std::uint32_t c) { return (c > 0x30a0 && c < 0x30fb) || c == U'ー'; }
bool IsKanji(std::uint32_t c) { return (c >= 0x3400 && c < 0xa000) || c == U'々'; }

bool MayStartLine(std::uint32_t c) {
    return !IsOneOf(U"、。，．・：；？！）」』】〕〉》’”ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ々!?,.:;)%", c);
}
bool MayEndLine(std::uint32_t c) { return !IsOneOf(U"（「『【〔〈《‘“(", c); }

// Whether both letters belong to one Japanese word: a foreign word in katakana, or a noun with its polite prefix.
bool IsOneWord(std::uint32_t here, std::uint32_t next) {
    return (IsKatakana(here) && IsKatakana(next)) || (IsOneOf(U"おご", here) && (IsKanji(next) || IsKatakana(next)));
}

// Japanese has no spaces, but most phrases end in hiragana, and the next one begins with another script.
bool EndsPhrase(std::uint32_t here, std::uint32_t next) {
    if (IsOneOf(U"、。！？）」』】", here) || IsOneOf(U"（「『【", next)) return true;
    if (IsHiragana(here)) return !IsHiragana(next);
    return (IsKatakana(here) && IsKanji(next)) || (IsKanji(here) && IsKatakana(next));
}

}  // namespace

LineBreak BreakBetween(std::uint32_t here, std::uint32_t next, int word) {
    constexpr std::uint32_t kHiddenSpace = 0x200b, kDash = 0x2014;
    if (here == '-' || (here == ' ' && word == 1)) return LineBreak::WithinPhrase;
    if (here == ' ' || here == '\t' || here == kHiddenSpace || here == kDash) return LineBreak::AfterPhrase;
    if (!(IsEastAsian(here) || IsEastAsian(next)) || !MayStartLine(next) || !MayEndLine(here)) return LineBreak::None;
    if (IsOneWord(here, next)) return LineBreak::None;
    return EndsPhrase(here, next) ? LineBreak::AfterPhrase : LineBreak::WithinPhrase;
}

}  // namespace Engine
