#include "engine/Moments.h"

#include <algorithm>
#include <vector>

#include "base/Lookup.h"

inline namespace Engine {

namespace {
std::vector<std::string> reached;  // in order
}

void Moments::Reached(std::string_view name) {
    reached.erase(std::find(reached.begin(), reached.end(), name), reached.end());
    reached.emplace_back(name);
}

bool Moments::WasReached(std::string_view name) { return Contains(reached, name); }
void Moments::Clear() { reached.clear(); }

}  // namespace Engine
