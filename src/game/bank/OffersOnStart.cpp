#include <algorithm>

#include "base/Lookup.h"
#include "game/bank/Bank.h"
#include "game/bank/Sales.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/shop/MultiStoreManager.h"
#include "game/ui/DialogSystem.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/LuckyCoin.h"
#include "rules/PiggyBank.h"
#include "rules/Purchases.h"
#include "rules/Sales.h"

// Offers that open by themselves. Constants of the configuration say from which level, and which offer is preferred.

using Net::AuthResponse::Sale;
using Net::Static::SaleData;

namespace {

enum class SaleStartShowConditionType {
    DISABLE,
    HIGHEST_PRICE,
    LOWEST_PRICE,
    HIGHEST_DISCOUNT,
    LOWEST_DISCOUNT,
    SLOT_CONSTANT,
    SLOT_SITUATIONAL,
    SLOT_LAUNCHING
};

bool HasReached(const char* level) { return MyFarm().player.Level >= ProjectUtils::GetConstLong(level); }

// Puts a window into the queue of windows that open one after the other. It opens only if `isThere` is still true then. Returns
// whether it was queued.
bool Queue(const char* window, std::function<bool(const Farm&)> isThere, std::function<void()> open) {
    if (Session::OnFriendFarm() || !isThere(MyFarm())) return false;
    DialogSystem::ToQueue(window, [isThere = std::move(isThere), open = std::move(open)](Dialog&) {
        if (isThere(MyFarm())) open();
    });
    return true;
}

// The store has a price for it, and the player isn't buying it already.
bool IsForSale(const SaleData& sale) {
    const auto& store = *MultiStoreManager::Instance();
    const std::string id = SaleUtils::GetStoreId(sale);
    return store.GetSeparatePrice(id) && !Contains(store.BlockedContent, id);
}
Dictionary<Sale> Offers(const Farm& farm) {
    auto offers = SaleUtils::GetAvailableSaleSlots(farm);
    std::erase_if(offers, [&](const auto& slot) { return !IsForSale(*farm.config.FindSale(slot.second.Id)); });
    return offers;
}

// An offer can be queued twice: as new, and as the offer of the day. It opens only once, as opening it clears IsNew.
bool QueueSale(const Sale& sale) {
    const auto isIt = [sale](const auto& slot) { return slot.second.Id == sale.Id && slot.second.IsNew == sale.IsNew; };
    const auto isThere = [isIt](const Farm& farm) { return std::ranges::any_of(Offers(farm), isIt); };
    return Queue("DialogSale", isThere, [id = sale.Id] { OpenSale(id); });
}

// The offer of the day, chosen by the constant saleStartShowConditionType. Null when there is none.
const Sale* Choose(const Farm& farm, const Dictionary<Sale>& offers) {
    using enum SaleStartShowConditionType;
    const auto type = SaleStartShowConditionType(ProjectUtils::GetConstInt(farm, "saleStartShowConditionType"));
    if (type <= DISABLE || offers.empty()) return nullptr;
    if (offers.size() == 1) return &offers.begin()->second;
    if (type >= SLOT_CONSTANT) {
        const std::size_t slot = std::size_t(type) - std::size_t(SLOT_CONSTANT);
        const auto found = slot < std::size(SaleUtils::kTypes) ? offers.find(SaleUtils::kTypes[slot]) : offers.end();
        return found == offers.end() ? nullptr : &found->second;
    }
    const bool byPrice = type == HIGHEST_PRICE || type == LOWEST_PRICE;
    const Sale* best = nullptr;
    double most = 0;
    for (const SaleData& sale : farm.config.SaleDatas) {  // if two are equal, the first in the table wins
        const auto found = std::ranges::find(offers, sale.Id, [](const auto& slot) { return slot.second.Id; });
        if (found == offers.end() || (byPrice && sale.Benefit >= 1)) continue;
        double worth = sale.Benefit;
        if (byPrice) worth = MultiStoreManager::Instance()->GetSeparatePrice(SaleUtils::GetStoreId(sale))->price;
        if (type == LOWEST_PRICE || type == LOWEST_DISCOUNT) worth = -worth;
        if (!best || worth > most) best = &found->second, most = worth;
    }
    return best;
}

}  // namespace

void ShowNewSales() {
    const auto hasLastChance = [](const Farm& farm) {
        const SaleData* sale = SaleUtils::GetLastChance(farm);
        return sale && IsForSale(*sale);
    };
    Queue("DialogSale", hasLastChance, [] { OpenSale(SaleUtils::GetLastChance(MyFarm())->Id, true); });
    if (!HasReached("showNewSaleOnStartMinLevel")) return;
    for (const auto& [type, sale] : Offers(MyFarm()))
        if (sale.IsNew) QueueSale(sale);
}

void ShowSalesOnStart() {
    ShowNewSales();
    const auto* data = DataStoreManager::Instance().Data();
    if (!data || data->SaleShowDayBegin >= GameClock::Today() || !HasReached("showSaleOnStartMinLevel")) return;
    const Farm farm = MyFarm();
    const auto offers = Offers(farm);
    if (const Sale* sale = Choose(farm, offers); sale && QueueSale(*sale))
        DataStoreManager::Remember([](auto& data) { data.SaleShowDayBegin = GameClock::Today(); }, true);
}

void ShowPiggyBankOnStart() {
    if (HasReached("showPiggyBankOnStartMinLevel")) Queue("DialogPiggyBank", PiggyBankUtils::IsFull, OpenPiggyBank);
}

void ShowLuckyCoinOnStart() {
    if (HasReached("showLuckyCoinOnStartMinLevel")) Queue("DialogLuckyCoin", LuckyCoinUtils::IsActivated, OpenLuckyCoin);
}
