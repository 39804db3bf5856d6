/*
 * Collects the figures that static Figure objects register before main, then runs the chosen ones
 * by name, each in a forked child. Every figure gives one line with tabs between name, result and
 * goal. Ratio compares two pieces of work by wall clock, while ShareOfACore counts processor time.
 */
#include <sys/resource.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <vector>

#include "Figure.h"

namespace {
struct Entry {
    std::string name;
    double goal;
    std::function<double()> ratio;
};
std::vector<Entry>& Figures() {
    // A local static exists from its first use, so figures in other source files can register
    // whatever the order of static initialisation.
    static std::vector<Entry> figures;
    return figures;
}

double Seconds() {
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

double Time(const Figure::Work& work, int times) {
    double start = Seconds();
    for (int i = 0; i < times; ++i) work();
    return (Seconds() - start) / times;
}

// As many runs as fill a few milliseconds.
int TimesFor(const Figure::Work& work) {
    // The first run is not timed, as it may do work that later runs are spared. A run of 1
    // microsecond then gives 5000 runs, one of 10 ms gives 1; the lower bound of 1e-9 prevents a
    // division by zero.
    work();
    return int(std::clamp(0.005 / std::max(1e-9, Time(work, 1)), 1.0, 1e6));
}

void Print(const Entry& figure) {
    try {
        std::printf("%s\t%.2f\t%.2f\n", figure.name.c_str(), figure.ratio(), figure.goal);
    } catch (const std::exception& error) {
        std::printf("%s\tfailed: %s\t%.2f\n", figure.name.c_str(), error.what(), figure.goal);
    }
    // The child leaves through _exit, which does not flush, so the line would be lost without
    // this.
    std::fflush(stdout);
}
}  // namespace

Figure::Figure(std::string name, double goal, std::function<double()> ratio) {
    Figures().push_back({std::move(name), goal, std::move(ratio)});
}
Figure::Figure(std::string name, double goal, Work work, Work yardstick)
    : Figure(std::move(name), goal,
             [work = std::move(work), yardstick = std::move(yardstick)] { return Ratio(work, yardstick); }) {}

double Ratio(const Figure::Work& work, const Figure::Work& yardstick) {
    int workTimes = TimesFor(work), yardstickTimes = TimesFor(yardstick);
    double least = 1e9, leastYardstick = 1e9;
    for (int round = 0; round < 40; ++round) {
        least = std::min(least, Time(work, workTimes));
        leastYardstick = std::min(leastYardstick, Time(yardstick, yardstickTimes));
    }
    return least / leastYardstick;
}

double ProcessorSeconds() {
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    return double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) + double(used.ru_utime.tv_usec + used.ru_stime.tv_usec) * 1e-6;
}

double ShareOfACore(const Figure::Work& frame) {
    constexpr int kSecond = 50;
    // Two simulated seconds are left out as a warm-up. Then 1000 frames run back to back, worth 20
    // seconds at fifty a second: 0.8 seconds of processor time gives 0.04.
    for (int i = 0; i < 2 * kSecond; ++i) frame();
    const double start = ProcessorSeconds();
    for (int i = 0; i < 20 * kSecond; ++i) frame();
    return (ProcessorSeconds() - start) / 20;
}

void PlayUntil(const std::string& moment);

int main(int count, char** words) {
    if (count == 3 && std::string_view(words[1]) == "--until") PlayUntil(words[2]);
    std::sort(Figures().begin(), Figures().end(), [](auto& a, auto& b) { return a.name < b.name; });
    for (auto& figure : Figures()) {
        bool chosen = count == 1;
        // One matching word is enough, and any part of the name matches.
        for (int i = 1; i < count; ++i) chosen |= figure.name.find(words[i]) != std::string::npos;
        if (!chosen) continue;
        // Each in a process of its own, so that none finds what another left.
        pid_t child = fork();
        if (child == 0) {
            Print(figure);
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        // Exceptions are already reported by Print and end with status 0, so this line is for
        // signals and other exits.
        if (status != 0) std::printf("%s\tfailed: crashed\t%.2f\n", figure.name.c_str(), figure.goal);
        // Flushed before the next fork, or the child would inherit the buffered text and print it
        // again.
        std::fflush(stdout);
    }
}
