#include "game/building/StoragePicker.h"

#include <algorithm>
#include <utility>

#include "engine/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Templates.h"
#include "game/building/StorageElement.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/map/StorageGauge.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

void GoodsList::Show(std::vector<const Product*> goods) {
    constexpr double kSeries = 60;  // seconds
    const bool isNew = Time::UnscaledNow() - std::exchange(_shown, Time::UnscaledNow()) > kSeries;
    if (isNew || !OnTap.HasListeners()) _places.clear();
    const auto place = [this](const Product* product) {
        const auto known = _places.find(product->Id);
        return std::pair(known == _places.end() ? _places.size() : known->second,
                         -ProjectUtils::GetTotalConsumAmount(product->Id));
    };
    std::ranges::stable_sort(goods, {}, place);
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
    const float from = _wish == Wish::Give ? 1.f : 0.f;  // products that the player lacks are at the end of the list
    Invoke("scroll", 0, [&list, from] { list.Host().Need("Content").GetInParents<ScrollRect>()->SetShare({0, from}); });
}

template Component& AddNamed<GoodsList>(Object&);
template Component& AddNamed<StoragePicker>(Object&);
