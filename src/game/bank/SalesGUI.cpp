#include "game/bank/SalesGUI.h"

#include <algorithm>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/bank/Sales.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/Building.h"
#include "game/map/Game.h"
#include "game/net/Operation.h"
#include "game/shop/MultiStoreManager.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "records/static/Farm.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/LuckyCoin.h"
#include "rules/PiggyBank.h"
#include "rules/Purchases.h"
#include "rules/Sales.h"

using namespace ProjectUtils;
using Net::AuthResponse::Sale;
using Net::Static::SaleData;

namespace {

constexpr int kPlaces = 3;
constexpr std::int64_t kFirstPause = 30, kLongestPause = 3600;  // seconds until a failed request is repeated
constexpr std::string_view kGoldenTreeSale = "5salegoldentree50off";

// The number of places that the lucky coin and the piggy bank leave free.
int FreePlaces(const Farm& farm) {
    return kPlaces - LuckyCoinUtils::IsActivated(farm) - (PiggyBankUtils::StateOf(farm) == PiggyBankState::Active);
}

bool IsBeingBought(std::string_view id) {
    const SaleData* sale = MyFarm().config.FindSale(id);
    return sale && Contains(MultiStoreManager::Instance()->BlockedContent, SaleUtils::GetStoreId(*sale));
}

struct Shown {
    const SaleData* sale;
    Net::AuthResponse::Timer timer;
    std::int64_t left;
};

}  // namespace

std::string ThingsLeft(std::int64_t things) {
    return LocalizeManager::Get("sale.thing", {{"thing", std::to_string(things)}}) + (things == 1 ? "!" : "");
}

void SalesGUI::Start() {
    if (Session::OnFriendFarm()) return Host().SetActive(false);
    EventManager::AddListener<&SalesGUI::OnChangeLevel>(this);
    EventManager::AddListener<&SalesGUI::OnBuildingMove>(this);
    EventManager::AddListener<E_StartNewDayOnline, &SalesGUI::UpdateSales>(this);  // some offers begin on a certain day
    EventManager::AddListener<E_SalesUpdate, &SalesGUI::Redraw>(this);
    EventManager::AddListener<E_BuildingBuy, &SalesGUI::Redraw>(this);
    EventManager::AddListener<E_IAPInitialized, &SalesGUI::Redraw>(this);
    EventManager::AddListener<E_LuckyCoinChangeState, &SalesGUI::Redraw>(this);
    EventManager::AddListener<E_PiggyBankChangeState, &SalesGUI::Redraw>(this);
    _timer.Add<&SalesGUI::OneSecondUpdate>(this);
    _timer.Start();
    Redraw();
    const Farm farm = MyFarm();
    for (const auto& [type, slot] : farm.player.Sales->Slots)
        if (!farm.config.FindSale(slot.Id))
            DebugX::LogWarning("ShowNewSales: Player Sale with ID = " + slot.Id + " can't find in SaleDatas !!!");
}

// ---- the cells ------------------------------------------------------------------------------------------

void SalesGUI::Redraw() {
    const Farm farm = MyFarm();
    std::vector<Shown> offers;
    if (MultiStoreManager::Instance()->IsInited())
        for (const auto& [type, slot] : SaleUtils::GetAvailableSaleSlots(farm)) {
            const SaleData& sale = *farm.config.FindSale(slot.Id);
            const auto timer = *SaleUtils::GetTimer(farm, sale);
            offers.push_back({&sale, timer, Remaining(timer, farm.now)});
        }
    std::ranges::stable_sort(offers, {}, &Shown::left);
    offers.resize(std::min(offers.size(), std::size_t(std::max(0, FreePlaces(farm)))));

    const auto& cells = Host().Children();
    while (cells.size() < offers.size())
        Templates::Make("SaleGUIElement", &Host())->Get<Button>()->OnClick.Listen(*this, [this, at = cells.size() - 1] {
            const Ref<Game> game = Game::Here();
            const std::string id = Host().Children()[at]->Name;
            if (game && game->GameMode == GameMode::Normal && !IsBeingBought(id)) OpenSale(id);
        });
    for (std::size_t i = 0; i < cells.size(); ++i) {
        cells[i]->SetActive(i < offers.size());
        if (i >= offers.size()) continue;
        const auto& [sale, timer, left] = offers[i];
        Object& cell = *cells[i];
        cell.Name = sale->Id;
        const std::string icon = "icons/sale_" + sale->IconId;
        cell.Need<Image>("Icon").SetSprite(Sprites::Has(icon) ? icon : "icons/sale_basic");
        cell.Need<Label>("Discount").SetKey("number.percent", {{"value", std::to_string(int(float(sale->Benefit) * 100))}});
        cell.Need<Image>("Progress").Fill.amount = 1 - Progress(timer, farm.now);
        cell.Need<Label>("Text").SetText(sale->TimerType.empty() || sale->TimerType == "time"
                                             ? ParseTimeGood(left, true)
                                             : ThingsLeft(SecondsToThingsForSale(timer.Duration, left).Left));
    }
}

void SalesGUI::OneSecondUpdate() {
    Redraw();
    const Farm farm = MyFarm();
    const auto& sales = *farm.player.Sales;
    const bool hasEnded = std::ranges::any_of(sales.Slots, [&](const auto& slot) {
        const SaleData* sale = farm.config.FindSale(slot.second.Id);
        const auto timer = sale ? SaleUtils::GetTimer(farm, *sale) : std::nullopt;
        return timer && IsExpired(*timer, farm.now);
    });
    const bool mayReturn = std::ranges::any_of(sales.OnCooldown, [&](const auto& rest) { return rest.second <= farm.now; });
    if ((hasEnded || mayReturn) && farm.now >= _nextTry) UpdateSales();
}

// ---- new ones -------------------------------------------------------------------------------------------

namespace {

// Keeps what has changed since the server was asked: offers that the player has seen, and the lucky coin's state. `lastChance` is
// the one that the player had then.
void KeepSeen(const Net::AuthResponse::Sales& own, const std::optional<Sale>& lastChance, Net::AuthResponse::Sales& reply) {
    const auto isSame = [](const Sale& a, const Sale& b) { return a.Id == b.Id && a.StartTime == b.StartTime; };
    for (auto& [type, slot] : reply.Slots)
        if (const auto known = own.Slots.find(type); known != own.Slots.end() && isSame(known->second, slot))
            slot.IsNew = slot.IsNew && known->second.IsNew;
    if (!own.LastChance && lastChance && reply.LastChance && isSame(*lastChance, *reply.LastChance)) reply.LastChance.reset();
    if (own.LuckyCoin.Id == reply.LuckyCoin.Id) reply.LuckyCoin = own.LuckyCoin;
}

}  // namespace

void SalesGUI::OnChangeLevel(const E_ChangeLevel& event) {
    const auto from = {GetConstInt("salesConstantMinLevel"), GetConstInt("salesLaunchingMinLevel"),
                       GetConstInt("salesSituationalMinLevel")};
    if (event.value >= std::min(from)) UpdateSales();
}

void SalesGUI::OnBuildingMove(const E_BuildingMove& event) {
    const auto& slots = MyFarm().player.Sales->Slots;
    if (event.Building && event.Building->Type() == "golden_tree" &&
        std::ranges::any_of(slots, [](const auto& slot) { return slot.second.Id == kGoldenTreeSale; }))
        UpdateSales();
}

// Requests new offers, but not during the purchase of one: it has to keep its slot until the payment has been accepted.
void SalesGUI::UpdateSales() {
    const auto& bought = MultiStoreManager::Instance()->BlockedContent;
    const bool buys = std::ranges::any_of(bought, [](const std::string& id) { return id.starts_with("sale"); });
    if (_waitResponse || Session::NeedsReset() || buys) return;
    _waitResponse = true;
    SendOperation(Requests::SalesUpdateSales{},
                  Alive(this,
                        [this, lastChance = MyFarm().player.Sales->LastChance](Net::AuthResponse::Sales& sales) {
                            _waitResponse = false;
                            _pause = _nextTry = 0;
                            OwnFarm farm = MyFarm();
                            KeepSeen(*farm.player.Sales, lastChance, sales);
                            const auto before = LuckyCoinUtils::StateOf(farm);
                            LuckyCoinUtils::Renew(farm, EnumerableEx::SharedDice());  // for its timer; the reply has the coin
                            farm.player.Sales = std::move(sales);
                            EventManager::TriggerEvent(E_SalesUpdate{});
                            if (const auto now = LuckyCoinUtils::StateOf(farm); now != before)
                                EventManager::TriggerEvent(E_LuckyCoinChangeState{now, before});
                            ShowNewSales();
                        }),
                  Alive(this, [this] { Failed(); }));
}

void SalesGUI::Failed() {
    _waitResponse = false;
    _pause = std::clamp(_pause * 2, kFirstPause, kLongestPause);
    _nextTry = GameClock::NowAtHome() + _pause;
}

template Component& AddNamed<SalesGUI>(Object&);
