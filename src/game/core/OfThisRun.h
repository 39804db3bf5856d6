#pragma once

#include <utility>

#include "game/core/Singleton.h"

// What a file remembers for one run of the program; the next one begins with nothing.
template <class T>
class OfThisRun {
 public:
    OfThisRun& operator=(T value) {
        _value = std::move(value);
        _run = ProgramRun::Number;
        return *this;
    }
    operator T() const { return _run == ProgramRun::Number ? _value : T(); }

 private:
    T _value{};
    int _run = 0;
};
