#pragma once

#include "Farmer.h"

// The output of the balance tool, explained in docs/testing.md.
namespace Report {

void PrintHead();
void PrintPeriod(int number, Farmer& farmer);  // also clears the log for the next period
void PrintLevels(const Farmer& farmer);        // when each was reached, and what it unlocks
void PrintPurse(const Farmer& farmer);         // where money, tickets and materials come from, and where they go
void PrintGoods(Farmer& farmer);               // how much of each was made, and what used it

}  // namespace Report
