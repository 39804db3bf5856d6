#pragma once

#include <string>

// The lucky coin in the running game (rules/LuckyCoin.h). Some time after the start it drops among goods that the player gets,
// for example from a chest. The player then spins it for a bonus.
namespace LuckyCoinUtils {

void SetBlock(bool block);                       // true while packs are on the screen: an active coin then lasts a little longer
std::string GetCoinBonusWithRule(double value);  // "x1.5"

}  // namespace LuckyCoinUtils
