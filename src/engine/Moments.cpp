#include "engine/Moments.h"

#include <algorithm>
#include <vector>

namespace {
std::vector<std::string> reached;   // in order
}

void Moments::Reached(std::string_view name) {
    reached.erase(std::find(reached.begin(), reached.end(), name), reached.end());
    reached.emplace_back(name);
}

bool Moments::WasReached(std::string_view name) { return std::find(reached.begin(), reached.end(), name) != reached.end(); }
void Moments::Clear() { reached.clear(); }
