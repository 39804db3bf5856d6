#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "records/Consum.h"
#include "rules/Farm.h"

class Dice;
namespace Net::AuthResponse {
struct Mine;
}

// The mine. A tool starts a dig and gives a number of strikes. Each strike opens one cell of the field, and a bomb ends the
// dig; the first cell is never a bomb. The player then takes the finds, and a new field begins.
namespace MineUtils {

using Net::AuthResponse::Mine;

inline constexpr std::int64_t kWidth = 6, kCells = kWidth * kWidth;
inline constexpr std::string_view kBomb = "bomb", kEmpty = "empty";  // contents of cells without goods

struct Tool {
    std::string_view product, attempts;  // `attempts` is the constant with the number of strikes
};
inline constexpr std::array<Tool, 3> kTools{
    {{"pickaxe", "axeMineCount"}, {"jackhammer", "hammerMineCount"}, {"dynamite_barrel", "dynamiteMineCount"}}};
const Tool* FindTool(std::string_view product);  // null for other goods

bool HaveOpenedBomb(const Mine& mine);
bool IsOver(const Mine& mine);                     // the dig has ended, but the player hasn't taken the finds yet
std::vector<Consum> GetRewards(const Mine& mine);  // the finds in open cells
// The ids of the up to eight neighbouring cells.
std::vector<std::int64_t> GetNearest(std::int64_t cell);
bool IsBesideBomb(const Mine& mine, std::int64_t cell);  // such cells show gunpowder

// The three most valuable hidden goods, of different types if possible. Coins and experience are left out.
std::vector<Consum> GetBestHidden(const Farm& farm);

Mine DrawField(const Farm& farm, Dice& dice);
// Draws a field if the player has a mine without one.
void UpdateAtLogin(OwnFarm& farm, Dice& dice);

}  // namespace MineUtils
