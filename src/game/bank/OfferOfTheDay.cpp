#include <algorithm>

#include "game/bank/Bank.h"
#include "game/bank/Sales.h"
#include "game/bank/SalesGUI.h"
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

// What asks for money without being asked: one window a day.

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

bool HasReached(const Farm& farm, const char* level) { return farm.player.Level >= ProjectUtils::GetConstLong(farm, level); }

// The better of two by the store's prices. Who has no price stays where he is.
const SaleData* ByPrice(const std::vector<const SaleData*>& offers, bool highest) {
    const auto& store = *MultiStoreManager::Instance();
    const SaleData* best = nullptr;
    for (const SaleData* sale : offers) {
        if (sale->Benefit >= 1) continue;
        if (!best) {
            best = sale;
            continue;
        }
        const auto* mine = store.GetSeparatePrice(SaleUtils::GetStoreId(*sale));
        const auto* than = store.GetSeparatePrice(SaleUtils::GetStoreId(*best));
        if (mine && than && (highest ? mine->price > than->price : mine->price < than->price)) best = sale;
    }
    return best;
}
const SaleData* ByDiscount(std::vector<const SaleData*> offers, bool highest) {
    std::ranges::stable_sort(offers, [highest](const SaleData* a, const SaleData* b) {
        return highest ? a->Benefit > b->Benefit : a->Benefit < b->Benefit;
    });
    return offers.front();
}

// The one that the makers want to be seen; null when there is none.
const Sale* Choose(const Farm& farm, const Dictionary<Sale>& available) {
    using enum SaleStartShowConditionType;
    const auto type = SaleStartShowConditionType(ProjectUtils::GetConstInt(farm, "saleStartShowConditionType"));
    if (type <= DISABLE || available.empty()) return nullptr;
    if (available.size() == 1) return &available.begin()->second;
    if (type >= SLOT_CONSTANT) {
        const std::size_t slot = std::size_t(type) - std::size_t(SLOT_CONSTANT);
        const auto found = slot < std::size(SaleUtils::kTypes) ? available.find(SaleUtils::kTypes[slot]) : available.end();
        return found == available.end() ? nullptr : &found->second;
    }
    const auto slotOf = [&](const SaleData& sale) {
        return std::ranges::find(available, sale.Id, [](const auto& slot) { return slot.second.Id; });
    };
    std::vector<const SaleData*> offers;
    for (const SaleData& sale : farm.config.SaleDatas)
        if (slotOf(sale) != available.end()) offers.push_back(&sale);
    const SaleData* chosen = type == HIGHEST_PRICE || type == LOWEST_PRICE ? ByPrice(offers, type == HIGHEST_PRICE)
                                                                           : ByDiscount(offers, type == HIGHEST_DISCOUNT);
    return chosen ? &slotOf(*chosen)->second : nullptr;
}

// Each gives what opens its window; nothing when it has nothing to show.
using Opening = std::function<void()>;

Opening LastChance(const Farm& farm) {
    const SaleData* sale = SaleUtils::GetLastChance(farm);
    if (!sale) return {};
    return [id = sale->Id] { OpenSale(id, true); };
}
Opening NewSale(const Farm& farm) {
    if (!HasReached(farm, "showNewSaleOnStartMinLevel")) return {};
    for (const auto& [type, sale] : SaleUtils::GetAvailableSaleSlots(farm))
        if (sale.IsNew && !SalesGUI::IsBeingBought(sale.Id)) return [id = sale.Id] { OpenSale(id); };
    return {};
}
Opening FullPiggyBank(const Farm& farm) {
    if (!PiggyBankUtils::IsFull(farm) || !HasReached(farm, "showPiggyBankOnStartMinLevel")) return {};
    return OpenPiggyBank;
}
Opening LuckyCoin(const Farm& farm) {
    const bool isSpunToday = LuckyCoinUtils::CoinOf(farm).ExpirationTimer.StartTime >= GameClock::Today();
    if (!LuckyCoinUtils::IsActivated(farm) || isSpunToday || !HasReached(farm, "showLuckyCoinOnStartMinLevel")) return {};
    return OpenLuckyCoin;
}
Opening AnySale(const Farm& farm) {
    if (!HasReached(farm, "showSaleOnStartMinLevel")) return {};
    const auto available = SaleUtils::GetAvailableSaleSlots(farm);
    const Sale* sale = Choose(farm, available);
    if (!sale) return {};
    return [id = sale->Id] { OpenSale(id); };
}

// The first that has something to show has the day. What is there every day comes last.
constexpr struct Offer {
    const char* Window;
    Opening (*Find)(const Farm&);
} kOffers[] = {{"DialogSale", LastChance},
               {"DialogSale", NewSale},
               {"DialogPiggyBank", FullPiggyBank},
               {"DialogLuckyCoin", LuckyCoin},
               {"DialogSale", AnySale}};

}  // namespace

void OfferOnceADay() {
    const auto* data = DataStoreManager::Instance().Data();
    if (!data || data->SaleShowDayBegin >= GameClock::Today() || !MultiStoreManager::Instance()->IsInited() ||
        Session::NeedsReset() || DialogSystem::OpenedCount() > 0 || DialogSystem::Here()->Queued() > 0)
        return;
    const Farm farm = MyFarm();
    if (LuckyCoinUtils::StateOf(farm) == LuckyCoinUtils::LuckyCoinState::Enable) return;  // he will find it, and it has the day
    const auto offer = std::ranges::find_if(kOffers, [&](const Offer& one) { return bool(one.Find(farm)); });
    if (offer == std::end(kOffers)) return;
    DialogSystem::ToQueue(offer->Window, [offer](Dialog&) {
        TakeOfferOfTheDay();
        if (const Opening open = offer->Find(MyFarm())) open();  // by then it may be gone
    });
}

// The day is that on which he sees it.
void TakeOfferOfTheDay() {
    auto* data = DataStoreManager::Instance().Data();
    if (!data) return;
    data->SaleShowDayBegin = GameClock::Today();
    DataStoreManager::Instance().DataSave(true);
}
