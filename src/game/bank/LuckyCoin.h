#pragma once

// The lucky coin during a visit to the farm.
namespace LuckyCoinUtils {

void SetBlock(bool block);  // while it lasts the coin does not run out: prices on the screen hold

}  // namespace LuckyCoinUtils
