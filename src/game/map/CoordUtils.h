#pragma once

#include <optional>

#include "game/map/Cell.h"

// The isometric plane: a cell is a diamond 2.2 wide and 1.1 high.
namespace IsometricUtils {

constexpr float kTileHeight = 1.1f;

constexpr Vec2 CartesianToIsometric(float x, float y) { return {x - y, (x + y) / 2}; }
constexpr Vec2 IsometricToCartesian(float x, float y) { return {(x + 2 * y) / 2, (2 * y - x) / 2}; }

}  // namespace IsometricUtils

// Between the frames of the map, and lines in the plane. Where lines don't cross the result is empty.
namespace CoordUtils {

inline Cell DataToGrid(std::int64_t x, std::int64_t y) { return {int(y), -int(x)}; }
inline Cell DataToGrid(DataCell cell) { return DataToGrid(cell.x, cell.y); }
inline DataCell GridToData(Cell cell) { return {-cell.y, cell.x}; }

std::optional<Vec2> LineIntersectionPoint(Vec2 start1, Vec2 end1, Vec2 start2, Vec2 end2);     // of the endless lines
std::optional<Vec2> SectionIntersectionPoint(Vec2 start1, Vec2 end1, Vec2 start2, Vec2 end2);  // up to 0.1 beyond their ends
float CalculateAngle360(Vec2 direction);                                                       // from +x, counter-clockwise

// A length of the world in pixels of the main camera; 0 without one.
float WorldSizeToScreen(float length);

}  // namespace CoordUtils
