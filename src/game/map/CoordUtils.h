#pragma once

#include <optional>

#include "game/map/Cell.h"

// The isometric plane: a cell is a diamond 2.2 wide and 1.1 high.
namespace IsometricUtils {

constexpr float kTileHeight = 1.1f;

constexpr Vec2 CartesianToIsometric(float x, float y) { return {x - y, (x + y) / 2}; }
constexpr Vec2 IsometricToCartesian(float x, float y) { return {(x + 2 * y) / 2, (2 * y - x) / 2}; }

}  // namespace IsometricUtils

// Conversions between the map's frames of reference, and intersections of lines, which are empty when the lines don't cross.
namespace CoordUtils {

inline Cell DataToGrid(std::int64_t x, std::int64_t y) { return {int(y), -int(x)}; }
inline Cell DataToGrid(DataCell cell) { return DataToGrid(cell.x, cell.y); }
inline DataCell GridToData(Cell cell) { return {-cell.y, cell.x}; }

std::optional<Vec2> LineIntersectionPoint(Vec2 start1, Vec2 end1, Vec2 start2, Vec2 end2);  // as infinite lines
// As segments, 0.1 longer at each end.
std::optional<Vec2> SectionIntersectionPoint(Vec2 start1, Vec2 end1, Vec2 start2, Vec2 end2);
float CalculateAngle360(Vec2 direction);  // degrees from +x, counter-clockwise

// Converts a length in the world to pixels of the main camera; 0 without a camera.
float WorldSizeToScreen(float length);

}  // namespace CoordUtils
