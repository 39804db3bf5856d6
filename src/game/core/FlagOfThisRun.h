#pragma once

#include "game/core/Singleton.h"

// What a file remembers for one run of the program, such as that it waits for an answer; the next run begins with false.
class FlagOfThisRun {
 public:
    FlagOfThisRun& operator=(bool set) {
        _run = set ? ProgramRun::Number : 0;
        return *this;
    }
    operator bool() const { return _run == ProgramRun::Number; }

 private:
    int _run = 0;
};
