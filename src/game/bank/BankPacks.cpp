#include "game/bank/BankPacks.h"

#include <algorithm>
#include <cmath>

#include "records/Player.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Purchases.h"

namespace {

using Net::Static::BankData;
using Packs = std::vector<const BankData*>;

std::int64_t PriceOf(const BankData* pack) { return Purchases::PriceOf(*pack)->Amount; }

bool IsSoldOut(const Farm& farm, const BankData& pack) {
    const std::int64_t limit = Purchases::PriceOf(pack)->ShowLimit;
    const auto& bought = farm.player.Service.BankPurchases;
    const auto times = bought.find(SaleUtils::GetStoreId(pack));
    return limit >= 0 && times != bought.end() && times->second >= limit;
}

Packs Cheapest(Packs packs, std::size_t count) {
    std::ranges::stable_sort(packs, {}, &BankData::Order);
    packs.resize(std::min(packs.size(), count));
    return packs;
}

// The other packs, split by the price of `middle`. Each side begins with the price nearest to it.
struct Sides {
    Packs Cheaper, Dearer;

    Sides(const Packs& packs, const BankData* middle) {
        for (const BankData* pack : packs)
            if (pack != middle) (PriceOf(pack) < PriceOf(middle) ? Cheaper : Dearer).push_back(pack);
        std::ranges::stable_sort(Cheaper, std::greater(), PriceOf);
        std::ranges::stable_sort(Dearer, {}, PriceOf);
    }
};

// The pack nearest to the usual price, with the next dearer and the next cheaper one. If one side is empty: two from the other.
Packs SmallAround(const Packs& packs, double usual) {
    if (packs.empty()) return {};
    const BankData* middle =
        *std::ranges::min_element(packs, {}, [&](const BankData* pack) { return std::abs(double(PriceOf(pack)) - usual); });
    const Sides sides(packs, middle);
    Packs chosen{middle};
    const auto add = [&](const Packs& side, std::size_t count) {
        chosen.insert(chosen.end(), side.begin(), side.begin() + std::ptrdiff_t(std::min(side.size(), count)));
    };
    add(sides.Dearer, sides.Cheaper.empty() ? 2 : 1);
    add(sides.Cheaper, sides.Dearer.empty() ? 2 : 1);
    return chosen;
}

// The big pack with the same Order as the small one, or one with another Order if there is none; and the next cheaper pack, or
// else the next dearer one.
Packs BigBeside(const Packs& packs, const BankData& small) {
    const auto find = [&](auto&& fits) {
        const auto found = std::ranges::find_if(packs, [&](const BankData* pack) { return fits(pack->Order, small.Order); });
        return found == packs.end() ? nullptr : *found;
    };
    const BankData* first = find(std::equal_to());
    if (!first) first = find(std::less());
    if (!first) first = find(std::greater());
    if (!first) return {};
    Sides sides(packs, first);
    std::erase_if(sides.Dearer, [&](const BankData* pack) { return PriceOf(pack) == PriceOf(first); });
    const Packs& others = sides.Cheaper.empty() ? sides.Dearer : sides.Cheaper;
    return others.empty() ? Packs{first} : Packs{first, others.front()};
}

}  // namespace

BankPacks BankPacks::Choose(const Farm& farm, std::string_view type, bool all) {
    constexpr std::size_t kSmall = 3, kBig = 2;
    BankPacks packs;
    for (const BankData& pack : farm.config.BankDatas) {
        const auto goods = Purchases::GoodsOf(farm, pack, false);
        if (pack.Type != type || goods.empty() || !Purchases::PriceOf(pack)) continue;  // others are sold on another platform
        if (goods.size() < 2)
            packs.Small.push_back(&pack);
        else if (!IsSoldOut(farm, pack))
            packs.Big.push_back(&pack);
    }
    const double usual = Purchases::UsualPayment(farm);
    if (!all && usual <= 0) {
        packs = {Cheapest(packs.Small, kSmall), Cheapest(packs.Big, kBig)};
    } else if (!all) {
        packs.Small = SmallAround(packs.Small, usual);
        packs.Big = packs.Small.empty() ? Packs() : BigBeside(packs.Big, *packs.Small.front());
    }
    std::ranges::stable_sort(packs.Small, std::greater(), &BankData::Order);
    std::ranges::stable_sort(packs.Big, std::greater(), &BankData::Order);
    return packs;
}
