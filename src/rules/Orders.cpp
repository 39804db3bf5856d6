#include "rules/Orders.h"

#include <algorithm>
#include <cmath>

#include "base/Dice.h"
#include "base/EnumerableEx.h"
#include "base/Json.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/AdvertLimits.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "rules/Timers.h"

namespace OrderUtils {

using namespace ProjectUtils;
using Net::Static::OrderData;

std::shared_ptr<Order> Find(const Net::AuthResponse::Player& player, std::int64_t id) { return FindById(player.Orders, id); }

std::vector<std::shared_ptr<Order>> OrdersOf(const Net::AuthResponse::Player& player, std::string_view build) {
    std::vector<std::shared_ptr<Order>> orders;
    for (const auto& order : player.Orders)
        if (order->Build == build) orders.push_back(order);
    return orders;
}

std::shared_ptr<Order> FirstOf(const Net::AuthResponse::Player& player, std::string_view build) {
    for (const auto& order : player.Orders)
        if (order->Build == build) return order;
    return nullptr;
}

const OrderData* TemplateOf(const Net::Static::Static& config, const Order& order) {
    return FindBy(config.OrderDatas, &OrderData::Id, order.Type);
}

// ---- states

bool IsOpen(const Order& order) { return order.Recreate.StartTime + order.Recreate.Duration == 0; }
bool IsSkipped(const Order& order) { return !IsOpen(order) && order.Rewards.empty(); }
bool IsAway(const Order& order, std::int64_t now) {
    return !IsOpen(order) && now < order.Recreate.StartTime + order.Recreate.Duration;
}
// Servers may give any order an end (Expire), but the game shows it only on the road.
bool HasExpired(const Order& order, std::int64_t now) {
    return order.Build == kRoad && IsOpen(order) && IsExpired(order.Expire, now);
}
bool IsOver(const Order& order, std::int64_t now) { return HasExpired(order, now) || (!IsOpen(order) && !IsAway(order, now)); }

std::shared_ptr<Order> OnBoat(const Net::AuthResponse::Player& player) {
    for (const auto& order : player.Orders)
        if (order->Build == kPier && !IsOpen(*order) && !IsSkipped(*order)) return order;
    return nullptr;
}

bool IsCovered(const Farm& farm, const Order& order) { return CheckIsCanBuy(farm, order.Products); }

bool IsAdvert(const Net::AuthResponse::Player& player, const Order& order) {
    return std::any_of(player.AdvGifts.begin(), player.AdvGifts.end(), [&](const auto& gift) { return gift.Id == order.Id; });
}

std::int64_t GetTimeLeft(const Order& order, std::int64_t now) { return ProjectUtils::GetTimeLeft(order.Recreate, now); }

Consum GetSkipPrice(const Farm& farm, const Order& order) {
    return {"ruby", Timers::SkipPrice(GetConstDouble(farm, "tunnelAxelFactor"), GetTimeLeft(order, farm.now))};
}

// ---- customers

bool HasServed(const Net::AuthResponse::Player& player, std::string_view customer) {
    return player.Custom.contains(CustomKey::CounterOf(customer).Name());
}

std::vector<Consum> GetGift(const Farm& farm, std::string_view customer) {
    const auto* gift = Rewards::FindGift(farm, std::string(customer) + "_order");
    return gift ? GetRewards(farm, gift->Gifts) : std::vector<Consum>{};
}

// ---- new orders

namespace {

// Of the customer's rows, the one with the highest level that the player has reached.
const OrderData* RowFor(const Farm& farm, std::string_view customer) {
    const OrderData* best = nullptr;
    for (const OrderData& row : farm.config.OrderDatas)
        if (row.Customer == customer && row.Level <= farm.player.Level && (!best || row.Level > best->Level)) best = &row;
    return best;
}

// The weight factor for products of an order that the player has just skipped, and of the customer's previous order. So small
// that they are drawn again only if there is nothing else.
constexpr double kUnwanted = 1e-9;

// Draws the products of new orders. Products that other orders don't contain are more likely, as are those that the farm
// produces and those that the player has in stock.
class ProductPicker {
 public:
    ProductPicker(const Farm& farm, const Order* instead)
        : _farm(farm),
          _notProduced(Buildings::GetNonProducedProducts(farm)),
          _repeatFactor(GetConstDouble(farm, "doubleProductFactor")) {
        if (instead) Count(instead->Products, IsSkipped(*instead) ? kUnwanted : GetConstDouble(farm, "doubleOrderFactor"));
        for (const auto& order : farm.player.Orders)
            if (order.get() != instead) Count(order->Products, _repeatFactor);
        for (const auto& level : farm.config.ProbDatas)
            if (!_level && Net::Static::AppliesAt(level, farm.player.Level)) _level = &level;
        const bool mayAskForOthers = farm.player.Level >= GetConstInt(farm, "nonProducedFactorMinLevel");
        _notProducedFactor = mayAskForOthers ? GetConstDouble(farm, "nonProducedFactor") : 0;
    }

    // Draws the products of the order. There are none only if the row has no product for the player's level with a probability
    // above 0.
    void Fill(Order& order, const OrderData& row, Dice& dice) {
        const std::int64_t size = dice.Between(row.MinOrderSize, std::max(row.MinOrderSize, row.MaxOrderSize));
        double worth = 0;
        while (order.Products.empty() || (std::ssize(order.Products) < size && worth <= double(row.PriceLimit))) {
            const Candidate candidate = Draw(order, row, dice);
            if (!candidate.row) break;
            const double amount = double(dice.Between(candidate.row->Min, std::max(candidate.row->Min, candidate.row->Max))) *
                                  candidate.amountFactor;
            order.Products.push_back({candidate.row->Type, std::max<std::int64_t>(1, std::llround(amount))});
            order.IsProbModified |= candidate.modified;
            worth += double(_farm.config.FindProduct(candidate.row->Type)->CoinsPrice * order.Products.back().Amount);
        }
        Count(order.Products, _repeatFactor);
    }

 private:
    struct Candidate {
        const Net::Static::RewardElement* row = nullptr;
        double weight = 0, amountFactor = 1;
        bool modified = false;
    };

    void Count(const std::vector<Consum>& products, double factor) {
        for (const Consum& product : products) _factors.emplace(product.Type, 1).first->second *= factor;
    }

    Candidate Weigh(const Net::Static::RewardElement& row) const {
        constexpr double kInStock = 2;
        const bool isInStock = Inventory::Owned(_farm.player, row.Type) >= std::max(row.Min, row.Max);
        Candidate candidate{&row, row.Prob * (isInStock ? kInStock : 1)};
        if (const auto factor = _factors.find(row.Type); factor != _factors.end()) candidate.weight *= factor->second;
        if (_level)
            for (const auto& one : _level->Probs)
                if (one.Type == row.Type) {
                    candidate.weight *= one.PrFactor;
                    if (one.AmFactor > 0) candidate.amountFactor = one.AmFactor;
                    candidate.modified = one.PrFactor != 1;
                }
        return candidate;
    }

    Candidate Draw(const Order& order, const OrderData& row, Dice& dice) const {
        const std::string last = GetPlayerCustomString(_farm.player, CustomKey::WishOf(order.Customer));
        std::vector<Candidate> candidates;
        for (const bool alsoOthers : {false, true}) {  // if the farm produces none of the products, draw from all of them
            double sum = 0;
            candidates.clear();
            for (const auto& product : row.Products) {
                const auto* data = _farm.config.FindProduct(product.Type);
                const auto same = [&](const Consum& other) { return other.Type == product.Type; };
                if (!data || data->NeedLevel > _farm.player.Level ||
                    std::any_of(order.Products.begin(), order.Products.end(), same))
                    continue;
                Candidate candidate = Weigh(product);
                if (last.find(" " + product.Type + " ") != last.npos) candidate.weight *= kUnwanted;
                if (!alsoOthers && Contains(_notProduced, product.Type))
                    candidate.weight *= _notProducedFactor, candidate.modified = true;
                if (candidate.weight > 0) sum += candidate.weight, candidates.push_back(candidate);
            }
            double place = dice.Share() * sum;
            for (const Candidate& candidate : candidates)
                if ((place -= candidate.weight) < 0) return candidate;
            if (!candidates.empty()) return candidates.back();
            if (!order.Products.empty()) break;
        }
        return {};
    }

    const Farm& _farm;
    const std::vector<std::string> _notProduced;
    const double _repeatFactor;
    double _notProducedFactor = 0;
    const Net::Static::ProbData* _level = nullptr;
    std::map<std::string, double, std::less<>> _factors;
};

std::vector<Consum> DrawRewards(const Farm& farm, const OrderData& row, const Order& order, Dice& dice) {
    double coins = 0, xp = 0;
    for (const Consum& product : order.Products) {
        const auto* data = farm.config.FindProduct(product.Type);
        coins += double(data->CoinsPrice * product.Amount);
        xp += double(data->XpPrice * product.Amount);
    }
    const auto part = [&](double worth, std::int64_t more, double min, double max) {
        return std::max<std::int64_t>(0, more + std::llround(worth * (min + dice.Share() * std::max(0., max - min))));
    };
    std::vector<Consum> rewards = {{"xp", part(xp, row.Xp, row.MinXpFactor, row.MaxXpFactor)},
                                   {"coins", part(coins, row.Coins, row.MinCoinsFactor, row.MaxCoinsFactor)}};
    const auto* extras = Rewards::FindGift(farm, "order");
    if (extras && dice.Share() < GetConstDouble(farm, "orderExtraProb"))
        if (const auto extra = Rewards::Draw(farm, dice, extras->Gifts)) Inventory::AddTo(rewards, *extra);
    return rewards;
}

// The reward for watching an advert: a part of the order's coins and experience.
std::vector<Consum> GetAdvertRewards(const Farm& farm, const Order& order) {
    std::vector<Consum> rewards;
    for (const Consum& reward : order.Rewards)
        if (reward.Type == "xp" || reward.Type == "coins")
            rewards.push_back({reward.Type, std::max<std::int64_t>(1, std::llround(double(reward.Amount) *
                                                                                   GetConstDouble(farm, "advPierOrderFactor")))});
    return rewards;
}

// Draws one of the customers with the fewest orders, and if possible not the one whose order is being replaced.
std::string DrawCustomer(const std::vector<std::string>& customers, const std::vector<std::string>& busy, const Order* instead,
                         Dice& dice) {
    std::vector<std::string> best;
    std::int64_t fewest = 0;
    for (const std::string& customer : customers) {
        const std::int64_t orders =
            2 * std::count(busy.begin(), busy.end(), customer) + (instead && instead->Customer == customer);
        if (best.empty() || orders < fewest) best.clear(), fewest = orders;
        if (orders == fewest) best.push_back(customer);
    }
    return EnumerableEx::PickRandom(best, dice);
}

std::int64_t PlacesOf(const Farm& farm, const Net::Static::BuildData& build) {
    const auto* level = build.Id == kPier ? farm.config.FindLevel(farm.player.Level) : nullptr;
    return level ? std::max<std::int64_t>(1, level->OrdersCount) : 1;
}

}  // namespace

ReciveDataOrderRecreate DrawOrders(const Farm& farm, Dice& dice, const Net::Static::BuildData& build, const Order* instead,
                                   bool adv) {
    ReciveDataOrderRecreate drawn;
    drawn.IndexId = farm.player.Service.IndexId;
    std::vector<std::string> busy;
    for (const auto& order : farm.player.Orders)
        if (order->Build == build.Id && (!instead || order->Id != instead->Id)) busy.push_back(order->Customer);
    ProductPicker picker(farm, instead);
    for (std::int64_t missing = std::max<std::int64_t>(instead != nullptr, PlacesOf(farm, build) - std::ssize(busy)); missing > 0;
         --missing) {
        if (build.Customers.empty()) break;
        auto order = std::make_shared<Order>();
        order->Customer = DrawCustomer(build.Customers, busy, instead, dice);
        busy.push_back(order->Customer);
        const OrderData* row = RowFor(farm, order->Customer);
        if (!row) continue;
        order->Id = ++drawn.IndexId;
        order->Type = row->Id;
        order->Build = build.Id;
        order->Level = farm.player.Level;
        if (build.Id == kRoad && HasConst(farm, "orderTime_tunnel_road"))
            order->Expire = {farm.now, GetConstLong(farm, "orderTime_tunnel_road")};
        picker.Fill(*order, *row, dice);
        order->Rewards = DrawRewards(farm, *row, *order, dice);
        drawn.Orders.push_back(std::move(order));
    }
    if (build.Id != kPier || !adv) return drawn;
    for (const auto& gift : farm.player.AdvGifts)
        if (!instead || gift.Id != instead->Id) drawn.AdvGift.push_back(gift);
    if (drawn.AdvGift.empty() && !drawn.Orders.empty() && !AdvertLimits::MayWatch(farm, Advert::PierOrder))
        drawn.AdvGift.push_back({drawn.Orders.front()->Id, GetAdvertRewards(farm, *drawn.Orders.front())});
    return drawn;
}

void AddOrders(OwnFarm& farm, const ReciveDataOrderRecreate& drawn, const Order* instead, bool adv) {
    auto& player = farm.player;
    const bool pier = instead && instead->Build == kPier;
    std::erase_if(player.Orders, [id = instead ? instead->Id : -1](const auto& order) { return order->Id == id; });
    player.Orders.insert(player.Orders.end(), drawn.Orders.begin(), drawn.Orders.end());
    for (const auto& order : drawn.Orders) {
        std::string wish = " ";
        for (const Consum& product : order->Products) wish += product.Type + " ";
        SetPlayerCustomObject(farm, CustomKey::WishOf(order->Customer), RawJson{ToJson(wish)});
    }
    if (pier && adv) player.AdvGifts = drawn.AdvGift;
    if (drawn.IndexId > 0) player.Service.IndexId = drawn.IndexId;
}

void UpdateAtLogin(OwnFarm& farm, Dice& dice) {
    const auto isUnknown = [&](const Consum& product) { return !farm.config.FindProduct(product.Type); };
    std::erase_if(farm.player.Orders, [&](const auto& order) {
        return IsOpen(*order) && !IsAdvert(farm.player, *order) && std::ranges::any_of(order->Products, isUnknown);
    });
    for (const auto& build : farm.player.Builds) {
        const auto* kind = farm.config.FindBuild(build->Type);
        if (kind && !kind->Customers.empty() && !FirstOf(farm.player, kind->Id))
            AddOrders(farm, DrawOrders(farm, dice, *kind, nullptr, false), nullptr, false);
    }
}

}  // namespace OrderUtils
