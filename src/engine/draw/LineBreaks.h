#pragma once

#include <cstdint>

inline namespace Engine {

// Whether a line may end between two letters: not at all; yes, but it splits a phrase; or at the end of a phrase.
enum class LineBreak : std::uint8_t { None, WithinPhrase, AfterPhrase };

// `word` is the number of letters in the current word before `here`. A word of one letter, such as "a" or "в", should stay in
// one line with the next word.
LineBreak BreakBetween(std::uint32_t here, std::uint32_t next, int word);

}  // namespace Engine
