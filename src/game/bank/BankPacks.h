#pragma once

#include <string_view>
#include <vector>

#include "rules/Farm.h"

namespace Net::Static {
struct BankData;
}

// Which packs the bank puts on its counter: those around the price that the player usually pays.
struct BankPacks {
    std::vector<const Net::Static::BankData*> Small, Big;  // big ones bring more than money; the best of each row first

    static BankPacks Choose(const Farm& farm, std::string_view type, bool all);
};

double GetMedian(std::vector<double> numbers);  // 0 when there are none
