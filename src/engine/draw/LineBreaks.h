#pragma once

#include <cstdint>

inline namespace Engine {

// Whether a line may end between two letters: not at all, within a phrase, or where one ends. Words with spaces know the first
// and the last only.
enum class LineBreak : std::uint8_t { None, Inside, Phrase };

LineBreak BreakBetween(std::uint32_t here, std::uint32_t next);

}  // namespace Engine
