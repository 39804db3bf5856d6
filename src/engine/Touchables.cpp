#include "engine/Touchables.h"

#include <algorithm>
#include <memory>

#include "base/Log.h"

inline namespace Engine {

namespace {
struct Entry final : Bond {
    Touchables::Provider list;
    Touchables::Finder find;
    int layer = 0;
    void OwnerGone() override {}
};
std::vector<std::unique_ptr<Entry>> providers;

// "DialogSale/ButtonBuy" also answers to "ButtonBuy".
bool Fits(std::string_view full, std::string_view asked) {
    if (full.size() == asked.size()) return full == asked;
    return full.size() > asked.size() && full.ends_with(asked) && full[full.size() - asked.size() - 1] == '/';
}
}  // namespace

void Touchables::Provide(Owner& owner, Provider provider, Finder finder, int layer) {
    auto entry = std::make_unique<Entry>();
    entry->list = std::move(provider);
    entry->find = std::move(finder);
    entry->layer = layer;
    entry->BindTo(owner);
    auto below = std::find_if(providers.begin(), providers.end(), [layer](auto& other) { return other->layer < layer; });
    providers.insert(below, std::move(entry));
}

std::vector<Touchable> Touchables::All() {
    std::erase_if(providers, [](auto& entry) { return !entry->BoundTo(); });
    std::vector<Touchable> all;
    for (auto& entry : providers) Guarded("touchables", [&] { entry->list(all); });
    return all;
}

bool Touchables::Find(std::string_view name, Touchable& found) {
    auto all = All();
    const Touchable* best = nullptr;
    int bestRank = 0;
    for (const Touchable& one : all) {
        int rank = Fits(one.Name, name) ? 4 : one.Text == name ? 2 : 0;
        if (rank && one.Reachable) ++rank;
        if (rank > bestRank) best = &one, bestRank = rank;
    }
    if (best) return found = *best, true;
    for (auto& entry : providers)
        if (entry->find && Guarded("touchables", [&] { best = entry->find(name, found) ? &found : nullptr; }) && best)
            return true;
    return false;
}

}  // namespace Engine
