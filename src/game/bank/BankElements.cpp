#include "game/bank/BankElements.h"

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ShopEvents.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/StoreButton.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/LuckyCoin.h"
#include "rules/Purchases.h"

void BankElement::OnEnable() {
    EventManager::AddListener<E_IAPPurchaseBlock, &BankElement::UpdateBlocks>(this);
    EventManager::AddListener<E_IAPPurchaseUnblock, &BankElement::UpdateBlocks>(this);
    UpdateBlocks();
}

void BankElement::UpdateBlocks() {
    Host().Need("Blocker").SetActive(_pack &&
                                     Contains(MultiStoreManager::Instance()->BlockedContent, SaleUtils::GetStoreId(*_pack)));
}

void BankElement::Init(const Net::Static::BankData& pack) {
    _pack = &pack;
    const Farm farm = MyFarm();
    const std::string storeId = SaleUtils::GetStoreId(pack);
    const auto* product = Purchases::ProductOf(pack);
    const auto* price = Purchases::PriceOf(pack);
    Host().SetActive(product && price);
    if (!product || !price) return;
    Host().Name = pack.Id;
    Host().Need<Image>("Banner").SetSprite(Objects::Factory::Instance().GetCustomSprite(pack.BannerId));
    Host().Need<Label>("Caption").SetKey(pack.Type + "." + pack.Id);

    const bool lucky = LuckyCoinUtils::IsEnableBonusFromLuckyCoin(farm, storeId);
    const auto amount = [&](bool withCoin) {
        return StringUtils::PrettyBigNumber(Purchases::GoodsOf(farm, pack, withCoin).front().Amount);
    };
    Host().Need<Image>("AmountIcon").SetSprite(ProjectUtils::GetProductIconById(product->Type));
    Host().Need<Label>("Amount").SetText(amount(lucky));
    Host().Need("LuckyCoin").SetActive(lucky);
    Host().Need("OldAmount").SetActive(lucky);
    Host().Need<Label>("OldAmount").SetText(amount(false));
    if (lucky) Host().Need<Label>("Bonus").SetText(LuckyCoinUtils::GetCoinBonusWithRule(LuckyCoinUtils::CoinOf(farm).Value));

    for (const char* best : {"popular", "best"}) Host().Need(best).SetActive(price->BestType == best);
    Host().Need<StoreButton>("ButtonBuy").Sell(storeId);
    UpdateBlocks();

    const auto& rewards = product->Rewards;
    if (rewards.empty()) return;
    Object& grid = Host().Need("Rewards");
    const bool three = rewards.size() == 3 || rewards.size() > 4;
    grid.Get<GridLayout>()->Columns = three ? 3 : 2;
    grid.DestroyChildren();
    for (const auto& reward : rewards) {
        auto& cell = *Templates::Make("BankReward", &grid)->Get<DefaultElement>();
        cell.Host().Name = reward.Type;
        cell.Init(reward);
        cell.SetGoToProduceProduct(false);
    }
}

void BankNoAdsElement::Start() {
    Host().Need<Button>("ButtonNoAds").OnClick.Listen(*this, [] {
        DialogSystem::CloseAll();
        GoTo::NoAdverts({});
    });
}

bool BankNoAdsElement::Init() {
    const Farm farm = MyFarm();
    const auto& packs = farm.config.BankDatas;
    const auto pack = std::ranges::find_if(packs, [](const auto& one) { return one.Type == "noads" && one.Order == 1; });
    const bool shown = GoTo::NoAdverts && ProjectUtils::GetConstBool("noadsOfferEnable") &&
                       !BuffUtils::ExistPlayerAdsBuff(farm) && pack != packs.end() && Purchases::PriceOf(*pack);
    Host().SetActive(shown);
    if (!shown) return false;
    const std::string price = MultiStoreManager::Instance()->GetPrice(SaleUtils::GetStoreId(*pack));
    if (price.empty())
        Host().Need<Label>("Price").SetKey("login.need");
    else
        Host().Need<Label>("Price").SetText(price);
    return true;
}

template Component& AddNamed<BankElement>(Object&);
template Component& AddNamed<BankNoAdsElement>(Object&);
