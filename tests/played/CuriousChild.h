#pragma once

#include <random>

#include "PlayedTest.h"

// A child that plays with everything it sees.
class CuriousChild : public PlayedTest {
 protected:
    void Touch();                    // something, after a moment
    std::vector<std::string> Loves;  // what it touches more often than anything else
    // Leaves everything as it is, goes home and waits for the last answer. Nothing may be waited for in vain.
    void Rest();

 private:
    std::vector<Vec2> Places();
    std::size_t Below(std::size_t n) { return std::size_t(_dice() % n); }

    std::mt19937 _dice{unsigned(Setting("SEED", 1))};
};
