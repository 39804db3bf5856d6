#pragma once

#include <random>

#include "PlayedTest.h"

// A child who touches everything at random.
class CuriousChild : public PlayedTest {
 protected:
    void Touch();                    // waits a moment, then touches something
    std::vector<std::string> Loves;  // names of things that it touches more often than others
    // Returns to the own farm, closes all windows and waits for the last answer. Fails if the game still waits for anything.
    void Rest();

 private:
    std::vector<Vec2> Places();
    void UseFingers(const std::vector<Vec2>& places);
    std::size_t Below(std::size_t n) { return std::size_t(_dice() % n); }

    std::mt19937 _dice{unsigned(Setting("SEED", 1))};
};
