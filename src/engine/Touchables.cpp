#include "engine/Touchables.h"

#include <algorithm>
#include <iterator>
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

// "DialogSale/ButtonBuy" is also found as "ButtonBuy".
bool Fits(std::string_view full, std::string_view asked) {
    if (full.size() == asked.size()) return full == asked;
    return full.size() > asked.size() && full.ends_with(asked) && full[full.size() - asked.size() - 1] == '/';
}

// Passes what each provider lists to `goOn`, the topmost layer first, until that returns false: listing a whole map is slow.
void List(const std::function<bool(std::vector<Touchable>& some)>& goOn) {
    std::erase_if(providers, [](auto& entry) { return !entry->BoundTo(); });
    for (auto& entry : providers) {
        std::vector<Touchable> some;
        Guarded("touchables", [&] { entry->list(some); });
        if (!goOn(some)) return;
    }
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
    std::vector<Touchable> all;
    List([&](std::vector<Touchable>& some) {
        std::ranges::move(some, std::back_inserter(all));
        return true;
    });
    return all;
}

bool Touchables::Find(std::string_view name, Touchable& found) {
    constexpr int kBest = 5;
    int bestRank = 0;
    List([&](std::vector<Touchable>& some) {
        for (Touchable& one : some) {
            int rank = Fits(one.Name, name) ? 4 : one.Text == name ? 2 : 0;
            if (rank && one.Reachable) ++rank;
            if (rank > bestRank) found = std::move(one), bestRank = rank;
        }
        return bestRank < kBest;
    });
    if (bestRank) return true;
    bool isFound = false;
    for (auto& entry : providers)
        if (entry->find && Guarded("touchables", [&] { isFound = entry->find(name, found); }) && isFound) return true;
    return false;
}

}  // namespace Engine
