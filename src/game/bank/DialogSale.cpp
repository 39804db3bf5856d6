#include <cmath>

#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "base/StringUtils.h"
#include "engine/ui/Templates.h"
#include "game/bank/Sales.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Building.h"
#include "game/net/Operation.h"
#include "game/services/AnalyticsManager.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/StoreButton.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/Dialog.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "records/static/Farm.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Purchases.h"
#include "rules/Rewards.h"
#include "rules/Sales.h"

using namespace ProjectUtils;
using Net::Static::SaleData;

constexpr std::size_t kFewItems = 3;

namespace {

// A price with another amount in it: "$0.99" and 2.5 make "$2.50".
std::string WithAmount(std::string price, double amount) {
    constexpr std::string_view kDigits = "0123456789";
    const std::size_t first = price.find_first_of(kDigits), last = price.find_last_of(kDigits);
    if (first == std::string::npos) return "";
    std::string text = std::to_string(std::int64_t(amount));
    if (const auto cents = std::lround((amount - std::floor(amount)) * 100); cents > 0) {
        const bool comma = last >= first + 3 && price[last - 2] == ',';
        text += (comma ? "," : ".") + std::to_string(cents + 100).substr(1);
    }
    return price.replace(first, last - first + 1, text);
}

}  // namespace

// A cell with one of the offer's goods. The amount of coins depends on the player's level.
class SaleElement final : public DefaultElement {
 public:
    void Init(const Consum& consum, std::string_view = {}) override {
        const Farm farm = MyFarm();
        const bool coins = consum.Type == "coins";
        const std::int64_t amount = coins ? GetCoinsWithCoinsMultiplierPerLevel(farm, consum.Amount) : consum.Amount;
        DefaultElement::Init(consum, (farm.config.FindProduct(consum.Type) ? "" : "x") + StringUtils::PrettyBigNumber(amount));
        if (coins) Icon->SetSprite("icons/coins_pile");
    }
    void OnClick() override { TellAWhile(); }
};

// The window of an offer: its goods, the discount and the time left. An offer that the player has let expire may open once more
// as a last chance.
class DialogSale final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonBuy", [this] {
            if (Need<StoreButton>("ButtonBuy").HasPrice()) Close();
        });
        _timer.Add<&DialogSale::RefreshContent>(this);
    }
    void OnEnable() override {
        EventManager::AddListener<&DialogSale::OnBuildingBuy>(this, WhileShown);
        _timer.Start();
    }
    void OnDisable() override { _timer.Stop(); }
    void Update() override { _timer.Tick(); }
    void Close() override {
        if (!IsOpenProcessing()) Dialog::Close();
    }

    void Activate(const std::string& id, bool isLastChance) {
        _config = Session::Config();
        _sale = _config->FindSale(id);
        if (!_sale) return;
        _isLastChance = isLastChance;
        MarkAsSeen();
        Redraw();
        RefreshContent();
        Open([this] { ReportFirstView(); });
    }

 private:
    bool ShowsTime() const { return _sale->TimerType.empty() || _sale->TimerType == "time"; }

    void Redraw() {
        const std::string storeId = SaleUtils::GetStoreId(*_sale);
        Need<StoreButton>("ButtonBuy").Sell(storeId);
        SetText("PriceDefault", FullPrice(storeId));
        SetActive("PriceBefore", !FullPrice(storeId).empty());
        SetKey("TextDiscount", "number.percent", {{"value", "−" + std::to_string(int(float(_sale->Benefit) * 100))}});
        const std::string key = "sales." + _sale->Id;
        SetKey("InfoText", LocalizeManager::Has(key) ? key : "sales.default_desciption");
        SetActive("LastChance", _isLastChance);
        SetActive("Timer", !_isLastChance && ShowsTime());
        SetActive("Counter", !_isLastChance && !ShowsTime());
        ShowGoods();
    }

    // The price without the discount, written like the store's own price. Empty when the store has no price.
    std::string FullPrice(const std::string& storeId) const {
        const auto& store = *MultiStoreManager::Instance();
        const auto* price = store.GetSeparatePrice(storeId);
        if (!price || _sale->Benefit >= 1) return "";
        const float full = float(price->price) / (1 - float(_sale->Benefit));
        return WithAmount(store.GetPrice(storeId), MathUtils::TrueMathRound(full, full < 10 ? 1 : 0));
    }

    // Up to kFewItems goods get large cells. In larger offers only coins and rubies do, if the offer has ShowBigValutes.
    void ShowGoods() {
        const auto isMoney = [](const Consum& item) { return item.Type == "coins" || item.Type == "ruby"; };
        Consums large, small;
        for (const Consum& item : _sale->Items) {
            const bool shown = std::ranges::any_of(large, [&](const Consum& one) { return one.Type == item.Type; });
            if (_sale->Items.size() <= kFewItems || (_sale->ShowBigValutes && isMoney(item) && !shown))
                large.push_back(item);
            else
                small.push_back(item);
        }
        const auto place = [](const Consum& item) { return item.Type == "coins" ? 0 : item.Type == "ruby" ? 1 : 2; };
        if (_sale->ShowBigValutes) std::ranges::stable_sort(large, {}, place);
        const std::size_t inFirstRow = large.empty() && small.size() > 3 ? (small.size() + 1) / 2 : small.size();
        Fill("Large", small.empty() ? "SaleOnlyCell" : "SaleLargeCell", large);
        Fill("Up", "SaleGoodsCell", {small.begin(), small.begin() + std::ptrdiff_t(inFirstRow)});
        Fill("Down", "SaleGoodsCell", {small.begin() + std::ptrdiff_t(inFirstRow), small.end()});
    }
    void Fill(const char* row, const char* cell, const Consums& goods) {
        Need(row).DestroyChildren();
        Need(row).SetActive(!goods.empty());
        for (const Consum& item : goods) Templates::Make(cell, &Need(row))->Get<SaleElement>()->Init(item);
    }

    void RefreshContent() {
        if (!_sale || _isLastChance) return;
        const auto timer = SaleUtils::GetTimer(MyFarm(), *_sale);
        const std::int64_t now = GameClock::Now();
        if (!timer || IsExpired(*timer, now)) return Close();
        const std::int64_t left = Remaining(*timer, now);
        SetText("Time", ParseTimeGood(left, true));
        if (ShowsTime()) return;
        const auto things = SecondsToThingsForSale(timer->Duration, left);
        SetText("SaleCountText", [left = things.Left] { return ThingsLeft(left); });
        SetActive("Bought", things.Bought > 0);
        SetKey("BoughtCountText", "sale.thing", {{"thing", std::to_string(things.Bought)}});
    }

    void OnBuildingBuy(const E_BuildingBuy& event) {
        if (_sale && event.Kind->Id == _sale->CheckBuild) Close();
    }

    // Tells the server each time that the player has seen the offer.
    void MarkAsSeen() {
        auto& sales = *OwnFarm(MyFarm()).player.Sales;
        if (_isLastChance) sales.LastChance.reset();
        for (auto& [type, slot] : sales.Slots)
            if (slot.Id == _sale->Id && !_isLastChance) slot.IsNew = false;
        SendOperation(Requests::SalesMarkSaleAsShown{_sale->Id, _isLastChance});
    }
    // Tells analytics only the first time that the player has seen the offer.
    void ReportFirstView() {
        auto* data = DataStoreManager::Instance().Data();
        if (!data || Contains(data->WatchedSales, _sale->Id)) return;
        data->WatchedSales.push_back(_sale->Id);
        DataStoreManager::Instance().DataSave(true);
        AnalyticsManager::Events_Sales(_sale, AnalyticSaleStatus::watched);
    }

    std::shared_ptr<const Net::Static::Static> _config;  // keeps _sale alive
    const SaleData* _sale = nullptr;
    bool _isLastChance = false;
    TickTimer _timer{1000};
};

void OpenSale(const std::string& id, bool isLastChance) {
    if (auto* dialog = DialogSystem::Get<DialogSale>()) dialog->Activate(id, isLastChance);
}

template Component& AddNamed<DialogSale>(Object&);
template Component& AddNamed<SaleElement>(Object&);
