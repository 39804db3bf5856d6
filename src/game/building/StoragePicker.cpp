#include "game/building/StoragePicker.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "base/StringUtils.h"
#include "engine/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Templates.h"
#include "game/building/StorageElement.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Constants.h"

void StorageGauge::Show(StorageType storage) {
    const Farm farm = FarmOnScreen();
    const float factor = Inventory::CapacityFactor(farm, storage);
    const std::int64_t filled =
        ProjectUtils::GetPlayerCustomLong(farm.player, std::string(Inventory::StorageName(storage)) + "Filled");
    const std::int64_t capacity = Inventory::Capacity(farm.player, storage, factor);
    const float share = capacity > 0 ? float(filled) / float(capacity) : filled > 0 ? 2.f : 0.f;
    const bool buff = factor != 1, over = share > 1;
    const auto write = [&](const char* label, const std::string& text, const char* colors) {
        Host().Need<Label>(label).SetText(text);
        Host().Need<Label>(label).SetColors(colors);
    };
    write("Filled", StringUtils::PrettyBigNumber(filled), over ? "priceBad" : "whiteDefault");
    write("Border", "/", over ? "priceBad" : "whiteDefault");
    write("Capacity", StringUtils::PrettyBigNumber(capacity), over ? "priceBad" : buff ? "buffActive" : "whiteDefault");
    constexpr float kWithoutBuff = 0.8f;  // of the gauge; the rest is room that the buff adds
    Host().Need<Image>("Fill").Fill.amount = std::clamp(share, 0.f, buff ? kWithoutBuff : 1);
    Host().Need("FillBuff").SetActive(buff);
    Host().Need<Image>("FillBuff").Fill.amount = std::clamp(share, 0.f, 1.f);
}

void GoodsList::Show(std::vector<const Product*> goods) {
    constexpr double kSeries = 60;  // seconds
    if (Time::UnscaledNow() - std::exchange(_shown, Time::UnscaledNow()) > kSeries) _places.clear();
    const auto place = [this](const Product* product) {
        const auto known = _places.find(product->Id);
        return std::tuple(known == _places.end() ? _places.size() : known->second,
                          -ProjectUtils::GetTotalConsumAmount(product->Id), std::string_view(product->Id));
    };
    std::ranges::sort(goods, {}, place);
    for (const Product* product : goods) _places.try_emplace(product->Id, _places.size());
    Object& content = Host().Need("Content");
    while (_cells.size() < goods.size()) {
        _cells.push_back(Templates::Make("StorageCell", &content)->Get<StorageElement>());
        if (OnTap.HasListeners()) _cells.back()->Click = [this](const Product& product, StorageElement&) { OnTap(product); };
    }
    for (std::size_t i = 0; i < _cells.size(); ++i)
        if (i < goods.size())
            _cells[i]->Init(*goods[i]);
        else
            _cells[i]->Host().SetActive(false);
}

void GoodsList::Mark(const Product* chosen) {
    for (StorageElement* cell : _cells) cell->SetSelected(chosen && cell->Product() == chosen);
}

void StoragePicker::Awake() {
    Host().Need<Tabs>("StorageTabs").OnSelect.Listen(*this, [this](int tab) {
        _storage = StorageType(tab);
        Redraw();
    });
    Host().Need<GoodsList>("Goods").OnTap.Listen(*this, [this](const Product& product) {
        _chosen = &product;
        Host().Need<GoodsList>("Goods").Mark(_chosen);
        OnChoose();
    });
}

void StoragePicker::Offer(Wish wish, Filter offered) {
    _offered = std::move(offered);
    _wish = wish;
    _chosen = nullptr;
    Host().Need<Tabs>("StorageTabs").Select(int(_storage), false);
    Redraw();
}

void StoragePicker::Redraw() {
    const Farm farm = MyFarm();
    std::vector<const Product*> goods;
    for (const Product& product : farm.config.ProductDatas)
        if (Inventory::StorageOf(farm.config, product.Id) == _storage && _offered && _offered(product)) goods.push_back(&product);
    Host().Need<StorageGauge>("Gauge").Show(_storage);
    Host().Need("Empty").SetActive(goods.empty());
    auto& list = Host().Need<GoodsList>("Goods");
    list.Show(std::move(goods));
    list.Mark(_chosen);
    const float from = _wish == Wish::Give ? 1.f : 0.f;  // what he lacks stands at the end
    Invoke("scroll", 0, [&list, from] { list.Host().Need("Content").GetInParents<ScrollRect>()->SetShare({0, from}); });
}

template Component& AddNamed<GoodsList>(Object&);
template Component& AddNamed<StorageGauge>(Object&);
template Component& AddNamed<StoragePicker>(Object&);
