#pragma once

#include <string_view>
#include <vector>

#include "rules/Farm.h"

namespace Net::Static {
struct BankData;
}

// Chooses the packs that the bank shows: those near the price that the player usually pays.
struct BankPacks {
    // Big packs contain other goods too. Both are sorted by Order, the highest first.
    std::vector<const Net::Static::BankData*> Small, Big;

    static BankPacks Choose(const Farm& farm, std::string_view type, bool all);
};
