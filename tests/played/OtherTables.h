#pragma once

#include <map>
#include <random>

#include "FarmContent.h"
#include "base/Fields.h"
#include "records/static/Static.h"

// The tables of a content folder as somebody else might have made them, within what tools/content/check.py allows: other prices,
// amounts, times, levels and sizes, and members that are missing. They are for all players, or only for the player's group. A
// test that fails tells what was different. With ONLY=regionDatas all other tables stay as they are.
class OtherTables {
 public:
    explicit OtherTables(FarmContent& content);
    ~OtherTables();
    void Draw(int seed, int quarter = 0);

 private:
    void Change(const Shape& shape, void* value, std::string_view key);
    void Borrow(const Field& table, void* row);
    std::int64_t Other(std::int64_t number, std::string_view key);
    void Keep(Net::Static::Static& theirs) const;
    std::size_t Below(std::size_t count) { return _dice() % count; }

    FarmContent& _content;
    Net::Static::Static _ours;
    std::string _told;
    std::mt19937 _dice;
    std::map<std::string, double> _factors;  // of the row at hand
};
