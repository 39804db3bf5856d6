#include <algorithm>
#include <cmath>

#include "base/StringUtils.h"
#include "engine/ui/Slider.h"
#include "game/building/StoragePicker.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TickTimer.h"
#include "game/core/TimeTexts.h"
#include "game/map/Act.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/market/DialogMyMarket.h"
#include "game/market/SaleDialogs.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Trades.h"

// A button that moves a slider by one, and repeatedly while it is held.
class SliderStep final : public Component, public IPointerDown, public IPointerUp, public IPointerExit {
 public:
    void Setup(Slider& slider, float step) {
        _slider = slider;
        _step = step;
    }
    void Redraw() {
        const bool end = _step < 0 ? _slider->Value() <= _slider->MinValue : _slider->Value() >= _slider->MaxValue;
        Get<UIEffect>()->Factor = end ? 1 : 0;
    }

    void OnPointerDown(PointerEvent&) override {
        Step();
        _timeDown = 0;
        _timer.Start();
    }
    void OnPointerUp(PointerEvent&) override { _timer.Stop(); }
    void OnPointerExit(PointerEvent&) override { _timer.Stop(); }
    void OnDisable() override { _timer.Stop(); }
    void Awake() override { _timer.Add<&SliderStep::Repeat>(this); }
    void Update() override { _timer.Tick(); }

 private:
    void Step() { _slider->SetValue(std::round(_slider->Value()) + _step); }
    void Repeat(std::int64_t elapsed) {
        constexpr std::int64_t kPatience = 400;  // milliseconds
        if (_timeDown < kPatience)
            _timeDown += elapsed;
        else
            Step();
    }

    Ref<Slider> _slider;
    float _step = 1;
    std::int64_t _timeDown = 0;
    TickTimer _timer{200};
};

// The window where the player puts goods up for sale: what, how many, and for how much. The price changes with the amount,
// within the limits of the market.
class DialogSellProduct final : public Dialog {
 public:
    void Activate(std::shared_ptr<Net::AuthResponse::Market> marketSlot, bool isFriendMarketSlot) {
        _marketSlot = std::move(marketSlot);
        _isFriendMarketSlot = isFriendMarketSlot;
        Open();
    }

    void Awake() override {
        Need<StoragePicker>("Picker").OnChoose.Listen(*this, [this] { RedrawProductPanel(); });
        for (const char* slider : {"SliderCount", "SliderPrice"}) Need<Slider>(slider).WholeNumbers = true;
        Need<Slider>("SliderCount").OnValueChanged.Listen(*this, [this](float) { OnSliderAmountChange(); });
        Need<Slider>("SliderPrice").OnValueChanged.Listen(*this, [this](float) { ChangeProductPrice(); });
        Need<SliderStep>("CountMinus").Setup(Need<Slider>("SliderCount"), -1);
        Need<SliderStep>("CountPlus").Setup(Need<Slider>("SliderCount"), 1);
        Need<SliderStep>("PriceMinus").Setup(Need<Slider>("SliderPrice"), -1);
        Need<SliderStep>("PricePlus").Setup(Need<Slider>("SliderPrice"), 1);
        OnClick("ButtonSell", [this] { ButtonSellClick(); });
    }
    void OnEnable() override {
        Need<StoragePicker>("Picker").Offer(
            StoragePicker::Wish::Give, [](const Product& product) { return ProjectUtils::GetTotalConsumAmount(product.Id) > 0; });
        SetActive("ForFriends", _isFriendMarketSlot);
        SetActive("ForRadio", !_isFriendMarketSlot);
        SetKey("BatteryHint", "enought.battery.hint",
               {{"coins", StringUtils::PrettyBigNumber(ProjectUtils::GetCoinsToBattery())}});
        RedrawProductPanel();
    }

 private:
    using Product = Net::Static::ProductData;
    const Product* Chosen() const { return Need<StoragePicker>("Picker").Chosen(); }
    std::int64_t Amount() const { return std::lround(Need<Slider>("SliderCount").Value()); }
    std::int64_t Price() const { return std::lround(Need<Slider>("SliderPrice").Value()); }

    void RedrawProductPanel();
    void SetPrices();
    void OnSliderAmountChange();
    void ChangeProductPrice();
    void RedrawBattery();
    void ButtonSellClick();

    std::shared_ptr<Net::AuthResponse::Market> _marketSlot;
    bool _isFriendMarketSlot = false, _trySell = false;
    std::int64_t _oldCount = 1;
};

void DialogSellProduct::RedrawProductPanel() {
    const Product* product = Chosen();
    SetActive("Hint", !product);
    SetActive("ProductContent", product);
    SetActive("ButtonSell", product);
    if (!product) return;
    SetSprite("ProductImage", ProjectUtils::GetIcon(*product));
    auto& amount = Need<Slider>("SliderCount");
    amount.MinValue = 1;
    amount.MaxValue =
        float(std::min(ProjectUtils::GetTotalConsumAmount(product->Id), TradeUtils::GetMostUnits(MyFarm(), *product)));
    amount.SetValue(1, false);
    _oldCount = 1;
    SetPrices();
    Need<Slider>("SliderPrice").SetValue(Need<Slider>("SliderPrice").MinValue, false);
    OnSliderAmountChange();
}

void DialogSellProduct::SetPrices() {
    const auto range = TradeUtils::GetPrices(MyFarm(), *Chosen(), Amount());
    Need<Slider>("SliderPrice").MinValue = float(range.Lowest);
    Need<Slider>("SliderPrice").MaxValue = float(range.Highest);
}

// Keeps the price of one unit when the amount changes.
void DialogSellProduct::OnSliderAmountChange() {
    const double unit = std::floor(double(Price()) / double(_oldCount) + 0.5);
    SetPrices();
    Need<Slider>("SliderPrice").SetValue(float(double(Amount()) * unit), false);
    _oldCount = Amount();
    SetText("ProductCount", "x" + std::to_string(_oldCount));
    ChangeProductPrice();
}

void DialogSellProduct::ChangeProductPrice() {
    SetText("ProductPrice", StringUtils::PrettyBigNumber(Price()));
    const std::int64_t wait = TradeUtils::GetSaleDuration(MyFarm(), *Chosen(), Price(), _isFriendMarketSlot);
    Need(_isFriendMarketSlot ? "ForFriends" : "ForRadio")
        .Need<Label>("Until")
        .SetKey("window.DialogSellProduct.until", {{"time", ProjectUtils::ParseTimeGood(wait)}});
    for (const char* step : {"CountMinus", "CountPlus", "PriceMinus", "PricePlus"}) Need<SliderStep>(step).Redraw();
    SetActive("Battery", !_isFriendMarketSlot && BuildingUtils::GetBuildingCountOnMap("radio") > 0);
    RedrawBattery();
}

// Batteries come with the sale. The bar shows the progress to the next one; its colour gets darker with each whole one.
void DialogSellProduct::RedrawBattery() {
    float part = 0;
    const std::int32_t whole = ProjectUtils::ConvertCoinsToBattery(Price(), &part);
    const auto darken = [](int times) {
        const Color base{0.83f, 0.97f, 0.83f};
        const float k = float(times), redAndBlue = std::max(0.f, 1 - 0.1f * k), green = std::max(0.f, 1 - 0.04f * k);
        return Color{base.r * redAndBlue, base.g * green, base.b * redAndBlue};
    };
    Need<Image>("BatteryFirst").Fill.amount = whole < 1 ? part : 1;
    Need<Image>("BatterySecond").Fill.amount = whole < 1 ? 0 : part;
    Need<Image>("BatteryFirst").Tint = darken(std::max(0, whole - 1));
    Need<Image>("BatterySecond").Tint = darken(whole);
    SetText("BatteryCount", whole < 1 ? "" : "x" + std::to_string(whole));
    Need<UIEffect>("BatteryIcon").Factor = whole < 1 ? 1 : 0;
}

// Returns a question if the player would then lack goods for a construction site, or for a ruin that can be repaired by now.
// Otherwise empty.
static std::string QuestionAbout(const Consum& sold) {
    const std::int64_t left = ProjectUtils::GetTotalConsumAmount(sold.Type) - sold.Amount;
    std::string question;
    const auto ask = [&](const std::string& kind, const Consums& prices) {
        for (const Consum& price : prices)
            if (price.Type == sold.Type && price.Amount > left && question.empty())
                question = LocalizeManager::Get("market.wanted", {{"build", LocalizeManager::Get("builds." + kind)},
                                                                  {"count", std::to_string(price.Amount)}});
    };
    for (const Building* site : BuildingUtils::GetBuildingsByGroup("site"))
        ask(site->ReplacerID(), BuildingUtils::GetSitePrices(site->ReplacerID()));
    for (const Building* ruin : BuildingUtils::GetBuildingsByGroup("repair"))
        if (const auto& kind = *ruin->StaticData;
            ruin->View.RegionId.empty() && !IsUpcoming(kind) && MyFarm().player.Level >= Buildings::NeededLevel(kind))
            ask(kind.RemoveReplacer, kind.RemovePrices);
    return question;
}

void DialogSellProduct::ButtonSellClick() {
    const Product* product = Chosen();
    if (!product || _trySell || IsProcessing() || _marketSlot->Consum) return;
    const Requests::TradesSell request{_marketSlot->Id, product->Id, Amount(), _isFriendMarketSlot, Price()};
    const Consum goods{product->Id, request.Amount};
    const Callback<bool> ended = Alive(this, [this, slot = _marketSlot](bool sold) {
        _trySell = false;
        if (!sold) return;
        if (auto* market = DialogSystem::Get<DialogMyMarket>()) market->TryUpdateMarkets();
        if (slot == _marketSlot) Close();  // otherwise the window already shows another slot
    });
    const Vec3 place{Need("ProductContent").Rect->OnScreen().Center(), 0};
    const Callback<bool> sell = Alive(this, [=, this](bool goOn) {
        if (!goOn) return;
        _trySell = true;
        const auto asked = Act(request, {.From = place, .IsUI = true, .PayLater = true},
                               [=](const Outcome* outcome) { ended(outcome != nullptr); });
        if (!asked) ended(false);
    });
    const std::string question = QuestionAbout(goods);
    auto* window = question.empty() ? nullptr : DialogSystem::Get<DialogConfirm>();
    if (window)
        window->Activate(question, "conf.yes", "conf.no", sell);
    else
        ProjectUtils::IsSpentLastProduct({goods}, sell);
}

void OpenSellProduct(std::shared_ptr<Net::AuthResponse::Market> slot, bool forFriends) {
    if (auto* dialog = DialogSystem::Get<DialogSellProduct>()) dialog->Activate(std::move(slot), forFriends);
}

template Component& AddNamed<DialogSellProduct>(Object&);
template Component& AddNamed<SliderStep>(Object&);
