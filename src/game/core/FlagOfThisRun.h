#pragma once

#include "game/core/Singleton.h"

// A flag for static variables, such as "waits for a reply". It becomes false again when a new run of the program begins.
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
