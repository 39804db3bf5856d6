#include <algorithm>

#include "base/Lookup.h"
#include "engine/Time.h"
#include "game/bank/Sales.h"
#include "game/bank/SalesGUI.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/net/Operation.h"
#include "game/shop/MultiStoreManager.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Daily.h"
#include "rules/Purchases.h"
#include "rules/Sales.h"

// Which offers show themselves without being asked, and when: first the player has his farm to himself for some minutes.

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

struct {
    std::string session;
    double began = 0;
    bool isShown = false;  // what waited for the first minutes to pass
} visit;

bool IsSettledIn() { return Time::UnscaledNow() - visit.began >= ProjectUtils::GetConstDouble("showSaleOnStartDelay"); }

bool MaySell() {
    const Global& global = *Global::Instance();
    return MultiStoreManager::Instance()->IsInited() && !global.IsNeedReset && !global.IsFriendFarm;
}

// An offer comes by itself once in its life; then it waits in its sign.
void Offer(const std::string& id, bool isLastChance = false) {
    auto* data = DataStoreManager::Instance().Data();
    if (!data || Contains(data->OfferedSales, id)) return;
    data->OfferedSales.push_back(id);
    DataStoreManager::Instance().DataSave(true);
    QueueSale(id, isLastChance);
}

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

// The id of the one that the makers want to be seen; empty when there is none.
std::string Choose(const Farm& farm, const Dictionary<Sale>& available) {
    using enum SaleStartShowConditionType;
    if (available.size() == 1) return available.begin()->second.Id;
    std::vector<const SaleData*> offers;
    for (const SaleData& sale : farm.config.SaleDatas)
        if (std::ranges::any_of(available, [&](const auto& slot) { return slot.second.Id == sale.Id; })) offers.push_back(&sale);
    if (offers.empty()) return "";
    const auto type = SaleStartShowConditionType(ProjectUtils::GetConstInt(farm, "saleStartShowConditionType"));
    const SaleData* chosen = nullptr;
    if (type == HIGHEST_PRICE || type == LOWEST_PRICE) chosen = ByPrice(offers, type == HIGHEST_PRICE);
    if (type == HIGHEST_DISCOUNT || type == LOWEST_DISCOUNT) chosen = ByDiscount(offers, type == HIGHEST_DISCOUNT);
    if (type < SLOT_CONSTANT) return chosen ? chosen->Id : "";
    const std::size_t slot = std::size_t(type) - std::size_t(SLOT_CONSTANT);
    const auto found = slot < std::size(SaleUtils::kTypes) ? available.find(SaleUtils::kTypes[slot]) : available.end();
    return found == available.end() ? "" : found->second.Id;
}

// Not before the player has had the day's present.
void ShowOnceADay(const Farm& farm) {
    auto* data = DataStoreManager::Instance().Data();
    const std::int64_t today = GameClock::Today();
    if (!data || farm.player.Level < ProjectUtils::GetConstInt(farm, "showSaleOnStartMinLevel") ||
        ProjectUtils::GetConstInt(farm, "saleStartShowConditionType") == 0 || data->SaleShowDayBegin >= today ||
        DailyBonusUtils::IsPresentDue(farm))
        return;
    auto available = SaleUtils::GetAvailableSaleSlots(farm);
    std::erase_if(available, [&](const auto& slot) { return Contains(data->WatchedSales, slot.second.Id); });
    const std::string id = available.empty() ? "" : Choose(farm, available);
    if (id.empty()) return;
    data->SaleShowDayBegin = today;
    Offer(id);
}

}  // namespace

void MarkSaleAsShown(const std::string& id, bool isLastChance) {
    if (!isLastChance)
        for (auto& [type, slot] : OwnFarm(MyFarm()).player.Sales->Slots)
            if (slot.Id == id) slot.IsNew = false;
    SendOperation(Requests::SalesMarkSaleAsShown{id, isLastChance});
}

void ShowNewSales() {
    if (!MaySell() || !IsSettledIn()) return;
    const Farm farm = MyFarm();
    OwnFarm mine = MyFarm();
    if (const auto last = std::exchange(mine.player.Sales->LastChance, std::nullopt); last && farm.config.FindSale(last->Id)) {
        MarkSaleAsShown(last->Id, true);
        Offer(last->Id, true);
    }
    for (const auto& [type, slot] : farm.player.Sales->Slots)
        if (!farm.config.FindSale(slot.Id))
            DebugX::LogWarning("ShowNewSales: Player Sale with ID = " + slot.Id + " can't find in SaleDatas !!!");
    if (farm.player.Level < ProjectUtils::GetConstInt(farm, "showNewSaleOnStartMinLevel")) return;
    for (const auto& [type, slot] : SaleUtils::GetAvailableSaleSlots(farm))
        if (slot.IsNew && !SalesGUI::IsBeingBought(slot.Id)) Offer(slot.Id);
}

// A visit begins with the game, not when somebody comes home from a friend.
void BeginVisitOfSales() {
    if (const std::string& session = Global::Instance()->SessionID(); session != visit.session)
        visit = {session, Time::UnscaledNow()};
}

void ShowSalesOfVisit() {
    if (visit.isShown || !MaySell() || !IsSettledIn()) return;
    visit.isShown = true;
    ShowNewSales();
    ShowOnceADay(MyFarm());
}
