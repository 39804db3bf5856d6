#include "game/ui/PanelProductDescription.h"

#include <cmath>

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/ui/Placement.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Sea.h"
#include "records/static/Farm.h"
#include "rules/Orders.h"
#include "rules/Slots.h"

namespace {

std::string NameOf(const Net::Static::ProductData& product) { return LocalizeManager::Get("products." + product.Id + ".name"); }

std::string NameWithCount(const Net::Static::ProductData& product) {
    return NameOf(product) + " (" +
           StringUtils::PrettyBigNumber(std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(product.Id))) + ")";
}

std::string Percent(double share) {
    return LocalizeManager::Get("number.percent", {{"value", std::to_string(int(std::floor(share * 100 + 1e-3)))}});
}

// Returns the number in the hint: the energy of a water pack, or the share that a greenhouse booster adds.
std::string GetDescriptionValue(const std::string& id) {
    if (const std::string key = "vegetablesEnergyRefillItem_" + id; ProjectUtils::HasConst(key))
        return std::to_string(ProjectUtils::GetConstInt(key));
    const std::string key = "vegetablesBoosterEffect_" + id;
    return ProjectUtils::HasConst(key) ? Percent(ProjectUtils::GetConstDouble(key)) : "";
}

// The places whose orders ask for a product now.
struct Wishes {
    bool Pier = false, Cars = false, Paddlers = false, Expedition = false, Lighthouse = false;
};

Wishes WishesFor(const Farm& farm, const std::string& product) {
    Wishes wishes;
    for (const auto& order : farm.player.Orders) {
        if (!OrderUtils::IsOpen(*order) || !FindBy(order->Products, &Consum::Type, product)) continue;
        bool& at = order->Build == OrderUtils::kPier ? wishes.Pier
                   : order->Build == "tunnel_road"   ? wishes.Cars
                                                     : wishes.Paddlers;
        at = true;
    }
    const auto& expedition = *farm.player.Expedition;
    if (expedition.Timer && !ProjectUtils::IsStarted(*expedition.Timer) && !expedition.Comeback)
        for (const auto& box : expedition.Boxes) wishes.Expedition |= !box.Filled && box.Price.Type == product;
    const auto& lighthouse = *farm.player.Lighthouse;
    if (!ProjectUtils::IsInProgress(lighthouse.Arrival) && lighthouse.Rewards.empty())
        for (const auto& box : lighthouse.Boxes) wishes.Lighthouse |= !box.Filled && box.Type == product;
    return wishes;
}

}  // namespace

std::string PanelProductDescription::HintOf(const std::string& product) {
    const std::string key = "products." + product + ".hint", value = GetDescriptionValue(product);
    return value.empty() ? LocalizeManager::Get(key) : LocalizeManager::Get(key, {{"value", value}});
}

void PanelProductDescription::Awake() {
    Tooltip::Awake();
    EventManager::AddListener<&PanelProductDescription::OnChangeTotalConsum>(this);
}

void PanelProductDescription::OpenBeside(RectTransform& beside) {
    OpenFor(beside.Host());
    PlaceBeside(*Host().Rect, beside);
}

void PanelProductDescription::Show(RectTransform& beside, std::string_view caption, std::string_view text) {
    constexpr float kWidest = 340;
    _counted = nullptr;
    SetActive("DescBuildContent", false);
    for (const auto& [name, words] : {std::pair("DescStorageCaption", caption), std::pair("DescStorageText", text)}) {
        SetText(name, words);
        SetActive(name, !words.empty());
        UIUtils::FitText(TextOf(name), kWidest);
    }
    OpenBeside(beside);
}

void PanelProductDescription::ShowProduct(RectTransform& beside, const ProductData& product, std::string_view maker,
                                          bool ingredients) {
    const Farm farm = MyFarm();
    if (farm.player.Level < product.NeedLevel)
        return Show(beside, "", LocalizeManager::Get("produce.needLevel", {{"level", std::to_string(product.NeedLevel)}}));
    SetActive("DescStorageCaption", false);
    SetActive("DescStorageText", false);
    SetActive("DescBuildContent", true);
    SetText("DescBuildCaption", NameWithCount(product));
    _counted = &product;

    const auto time = SlotUtils::ProductDuration(farm, product, maker);
    SetActive("DescBuildTime", true);
    Label& seconds = TextOf("DescBuildTime");
    seconds.SetText(ProjectUtils::ParseTimeGood(time.Seconds));
    UIUtils::SetColor(seconds, Objects::Factory::Instance().GetTextColorSet(time.Accelerated ? "catalyst" : "whiteDefault"));

    SetActive("DescBuildConsistContent", ingredients && !product.Prices.empty());
    while (ingredients && _consistElements.size() < product.Prices.size())
        _consistElements.push_back(Templates::Make("IngredientCell", &Need("DescBuildConsistContent"))->Get<NeedElement>());
    for (std::size_t i = 0; i < _consistElements.size(); ++i) {
        _consistElements[i]->Host().SetActive(false);
        if (ingredients && i < product.Prices.size()) _consistElements[i]->Init(product.Prices[i]);
    }
    ShowWishes(product.Id);
    OpenBeside(beside);
}

void PanelProductDescription::ShowWishes(const std::string& product) {
    const Wishes wishes = WishesFor(MyFarm(), product);
    SetActive("DescBuildInOrderPier", wishes.Pier);
    SetActive("DescBuildInOrderCars", wishes.Cars);
    SetActive("DescBuildInOrderPaddlers", wishes.Paddlers);
    SetActive("DescBuildInOrderExpedition", wishes.Expedition);
    SetActive("DescBuildInOrderLighthouse", wishes.Lighthouse);
    SetActive("DescBuildInOrderContent", wishes.Pier || wishes.Cars || wishes.Paddlers || wishes.Expedition || wishes.Lighthouse);
}

void PanelProductDescription::OpenForTool(RectTransform& beside, std::string_view tool) {
    if (!tool.empty()) Show(beside, LocalizeManager::Get("tools." + std::string(tool)), "");
}

void PanelProductDescription::OpenForBooster(RectTransform& beside, const ProductData& product, double effect) {
    Show(beside, NameWithCount(product), LocalizeManager::Get("products." + product.Id + ".hint", {{"value", Percent(effect)}}));
    _counted = &product;
}

void PanelProductDescription::OpenForSlotBuy(RectTransform& beside, const Net::AuthResponse::Build& building, std::size_t slots) {
    const auto* price = SlotUtils::GetSlotPrice(MyFarm().config, building, std::int64_t(slots));
    if (!price) return Close();
    const std::string amount = StringUtils::PrettyBigNumber(price->Amount);
    const auto* good = price->Type == "coins" ? nullptr : ProjectUtils::GetProductDataById(price->Type);
    Show(beside, "", good ? NameOf(*good) + " (" + amount + ")" : LocalizeManager::Get("coins", {{"amount", amount}}));
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, std::string_view caption, std::string_view description) {
    Show(beside, caption, description);
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, const ProductData& product) {
    // The main screen shows these amounts.
    const bool counted = product.Id != "coins" && product.Id != "ruby" && product.Id != "xp";
    Show(beside, counted ? NameWithCount(product) : NameOf(product), HintOf(product.Id));
    if (counted) _counted = &product;
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, const ProductData& product, std::string_view value) {
    Show(beside, NameOf(product) + " (" + std::string(value) + ")", HintOf(product.Id));
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, const BuildData& build) {
    Show(beside, LocalizeManager::Get("builds." + build.Id), LocalizeManager::GetOrEmpty("builds." + build.Id + ".hint"));
}

void PanelProductDescription::Reposition(RectTransform& beside) { PlaceBeside(*Host().Rect, beside); }

void PanelProductDescription::OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
    if (!Host().Active()) return;
    if (_counted && _counted->Id == change.Consum.Type)
        for (const char* caption : {"DescBuildCaption", "DescStorageCaption"}) SetText(caption, NameWithCount(*_counted));
    for (const auto& cell : _consistElements)
        if (cell->Host().Active() && cell->Product() && cell->Product()->Id == change.Consum.Type) return cell->ReInit();
}

template Component& AddNamed<PanelProductDescription>(Object&);
