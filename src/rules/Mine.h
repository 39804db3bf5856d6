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

// The mine. A tool starts a dig with so many strikes, each opens a cell of the field, and a bomb ends it, but for the first cell.
// What was found is paid when the dig is completed; then the next field is there.
namespace MineUtils {

using Net::AuthResponse::Mine;

inline constexpr std::int64_t kWidth = 6, kCells = kWidth * kWidth;
inline constexpr std::string_view kBomb = "bomb", kEmpty = "empty";  // under a cell, instead of goods

struct Tool {
    std::string_view product, attempts;  // the constant that says how many strikes it gives
};
inline constexpr std::array<Tool, 3> kTools{
    {{"pickaxe", "axeMineCount"}, {"jackhammer", "hammerMineCount"}, {"dynamite_barrel", "dynamiteMineCount"}}};
const Tool* FindTool(std::string_view product);  // null for other goods

bool HaveOpenedBomb(const Mine& mine);
bool IsOver(const Mine& mine);                     // a dig has ended, and waits to be completed
std::vector<Consum> GetRewards(const Mine& mine);  // under the open cells
// The cells around one.
std::vector<std::int64_t> GetNearest(std::int64_t cell);
bool IsBesideBomb(const Mine& mine, std::int64_t cell);  // there is gunpowder in it

// The three best things that are still hidden, of different types as far as there are any. Money and experience don't count.
std::vector<Consum> GetBestHidden(const Farm& farm);

Mine DrawField(const Farm& farm, Dice& dice);
// Who has a mine without a field gets one.
void Prepare(OwnFarm& farm, Dice& dice);

}  // namespace MineUtils
