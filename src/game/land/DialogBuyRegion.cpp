#include "base/StringUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/land/Land.h"
#include "game/land/RegionUtils.h"
#include "game/map/RegionGate.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"

// A cell for one of the goods that a region costs: shows how many the player has, or a tick once they are paid.
class NeedRegionElement final : public ProductCell {
 public:
    void Init(const Consum& consum, bool isBuy) {
        if (!Take(consum.Type, "NeedElement")) return;
        Host().Name = consum.Type;
        Host().Need("Paid").SetActive(isBuy);
        TextCount->Host().SetActive(!isBuy);
        const std::int64_t have = std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(consum.Type));
        TextCount->SetText(StringUtils::PrettyBigNumber(have) + "/" + StringUtils::PrettyBigNumber(consum.Amount));
        TextCount->SetColors(have >= consum.Amount ? "amount" : "amountBad");
    }
    void OnClick() override {
        DialogSystem::Close("DialogBuyItem");
        ProductCell::OnClick();
    }
};

// Sells a region. The player can pay the goods and the money one after the other or together.
class DialogBuyRegion final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonBuyForResources", [this] { BuyRegion({.PriceProduct = true}); });
        OnClick("ButtonBuyForCoins", [this] { BuyRegion({.Price = true}); });
        OnClick("ButtonBuyBoth", [this] { BuyRegion({.Price = true, .PriceProduct = true}); });
    }
    void Activate(const RegionUtils::Region& region) {
        _region = {Session::Config(), &region};
        _waitResponse = false;
        RefreshUI();
        Open();
    }
    void OnEnable() override { EventManager::AddListener<E_ChangeMainConsum, &DialogBuyRegion::RefreshUI>(this, WhileShown); }

 private:
    void RefreshUI() {
        if (RegionUtils::IsOwned(MyFarm().player, _region->Id)) return Close();
        const auto paid = RegionUtils::GetPrepaid(MyFarm().player, _region->Id);
        SetActive("ButtonBuyForResources", !paid.PriceProductPaid);
        SetActive("ResourcesPaid", paid.PriceProductPaid);
        SetActive("ButtonBuyForCoins", !paid.PricePaid);
        SetActive("Price", !paid.PricePaid);
        SetActive("PricePaid", paid.PricePaid);
        SetActive("ButtonBuyBoth", !paid.PricePaid && !paid.PriceProductPaid);
        SetActive("OneToGo", paid.PricePaid || paid.PriceProductPaid);
        SetKey("Title", "region.name." + _region->Id);
        UIUtils::ShowReady(Need("ButtonBuyForResources"), ProjectUtils::CheckIsCanBuy(_region->PriceProduct));
        UIUtils::ShowReady(Need("ButtonBuyForCoins"), ProjectUtils::CheckIsCanBuy(_region->Price));
        UIUtils::ShowConsum(Need("Price"), _region->Price);
        TextOf("Count").SetColors(ProjectUtils::CheckIsCanBuy(_region->Price) ? "amount" : "amountBad");

        Object& cells = Need("Resources");
        const Consums goods = ConsumEx::MergeDuplicates(_region->PriceProduct);
        while (cells.Children().size() < goods.size()) Templates::Make("RegionCell", &cells);
        for (std::size_t i = 0; i < cells.Children().size(); ++i) {
            if (i < goods.size())
                cells.Children()[i]->Get<NeedRegionElement>()->Init(goods[i], paid.PriceProductPaid);
            else
                cells.Children()[i]->SetActive(false);
        }
    }

    void BuyRegion(RegionUtils::Parts parts) {
        if (std::exchange(_waitResponse, true)) return;
        const auto answered = StillOpen(this, [this] {
            _waitResponse = false;
            RefreshUI();
        });
        RegionUtils::Unlock(*_region, parts, Need("Title").WorldPosition(), answered);
    }

    std::shared_ptr<const RegionUtils::Region> _region;
    bool _waitResponse = false;
};

void StartLand() {
    RegionGate::OfferRegion = [](const RegionUtils::Region& region) {
        if (auto* dialog = DialogSystem::Get<DialogBuyRegion>()) dialog->Activate(region);
    };
}

template Component& AddNamed<DialogBuyRegion>(Object&);
template Component& AddNamed<NeedRegionElement>(Object&);
