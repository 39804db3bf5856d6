#pragma once

#include "Farmer.h"

// What a designer of the valley wants to know of a farmer's life.
namespace Report {

void PrintHead();
void PrintPeriod(int number, Farmer& farmer);  // and begins the next
void PrintLevels(const Farmer& farmer);        // when he reached them, and what each brings
void PrintPurse(const Farmer& farmer);         // where money, tickets and materials come from, and where they go
void PrintGoods(Farmer& farmer);               // what was made of each, and who wanted it

}  // namespace Report
