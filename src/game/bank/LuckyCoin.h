#pragma once

#include <string>

// The lucky coin during a visit to the farm (rules/LuckyCoin.h): some time after the beginning it falls out of what the player
// clears away, and he spins it.
namespace LuckyCoinUtils {

void SetBlock(bool block);                       // while the bank is open
std::string GetCoinBonusWithRule(double value);  // "x1.5"

}  // namespace LuckyCoinUtils
