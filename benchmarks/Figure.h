#pragma once

#include <functional>
#include <string>

// One line of ./benchmark: how much something costs as a multiple of a yardstick that is measured beside it.
//
//     static Figure events{"an event to 50 listeners", 1.25, [] { Trigger(); }, [] { CallDirectly(); }};
struct Figure {
    using Work = std::function<void()>;

    Figure(std::string name, double goal, std::function<double()> ratio);
    Figure(std::string name, double goal, Work work, Work yardstick);
};

// Least seconds of one run out of many; both take turns, so that a busy machine slows both.
double Ratio(const Figure::Work& work, const Figure::Work& yardstick);

// What this process has used so far, all its threads together.
double ProcessorSeconds();
// How much of one core it takes to do this fifty times a second, once it runs smoothly.
double ShareOfACore(const Figure::Work& frame);
