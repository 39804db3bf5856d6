#include "game/bank/LuckyCoin.h"

namespace LuckyCoinUtils {

namespace {
bool blocked = false;
}

void SetBlock(bool block) { blocked = block; }

}  // namespace LuckyCoinUtils
