#pragma once

#include <cstdint>

inline namespace Engine {

// Whether a line may end between two letters: not at all, within a phrase, or where one ends.
enum class LineBreak : std::uint8_t { None, Inside, Phrase };

// `word`: how many letters it has so far, without `here`. One letter alone, "a" or "в", goes with the next word.
LineBreak BreakBetween(std::uint32_t here, std::uint32_t next, int word);

}  // namespace Engine
