#include <memory>
#include <vector>

#include "Figure.h"
#include "engine/Routine.h"

namespace {
int steps = 0;

Routine Walk() {
    for (;;) {
        ++steps;
        co_await NextFrame();
    }
}

struct Walker {
    virtual ~Walker() = default;
    virtual void Step() { ++steps; }
};
struct OtherWalker : Walker {
    void Step() override { steps += 2; }
};

Figure routines{"10000 routines resumed / as many virtual calls", 1.5, [] {
                    constexpr int kCount = 10000;
                    Owner owner;
                    std::vector<std::unique_ptr<Walker>> walkers;
                    for (int i = 0; i < kCount; ++i) {
                        StartRoutine(owner, Walk());
                        walkers.push_back(i % 7 ? std::make_unique<Walker>() : std::make_unique<OtherWalker>());
                    }
                    return Ratio([] { Routines::Step(false); },
                                 [&] {
                                     for (auto& walker : walkers) walker->Step();
                                 });
                }};
}  // namespace
