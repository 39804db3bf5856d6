#pragma once

// The lucky coin during a visit to the farm (rules/LuckyCoin.h): some time after the beginning it falls out of what the player
// clears away, and he spins it.
namespace LuckyCoinUtils {

void SetBlock(bool block);  // while it lasts the coin does not run out: prices on the screen hold

}  // namespace LuckyCoinUtils
