#include "game/bank/BankElements.h"

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/bank/LuckyCoin.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ShopEvents.h"
#include "game/seasons/Seasons.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/StoreButton.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Shop.h"
#include "records/static/Progress.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/LuckyCoin.h"
#include "rules/Purchases.h"
#include "rules/Tickets.h"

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
    Host().Name = pack.Id;
    Host().Need<Image>("Banner").SetSprite(Objects::Factory::Instance().GetCustomSprite(pack.BannerId));
    Host().Need<Label>("Caption").SetKey(pack.Type + "." + pack.Id);

    const bool lucky = LuckyCoinUtils::IsEnableBonusFromLuckyCoin(farm, storeId);
    const auto amount = [&](bool withCoin) {
        return StringUtils::PrettyBigNumber(FirstOf(Purchases::GoodsOf(farm, pack, withCoin)).Amount);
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

    auto more = Purchases::GoodsOf(farm, pack, lucky);
    more.erase(more.begin());
    if (more.empty()) return;
    Object& grid = Host().Need("Rewards");
    const bool three = more.size() == 3 || more.size() > 4;
    grid.Get<GridLayout>()->Columns = three ? 3 : 2;
    grid.SetScale(more.size() > 3 ? 0.6f : 1);  // smaller, as there are two rows
    grid.DestroyChildren();
    for (const auto& reward : more) {
        auto& cell = *Templates::Make("BankRewardElement", &grid)->Get<DefaultElement>();
        cell.Host().Name = reward.Type;
        cell.Init(reward);
        cell.SetGoToProduceProduct(false);
        cell.Click = Alive(this, [this] { Host().Need<Button>("ButtonBuy").Click(); });
    }
}

// ---- the season

void BankSeasonElement::Start() {
    Host().Get<Button>()->OnClick.Listen(*this, [] {
        DialogSystem::CloseAll();
        SeasonUtils::DialogSeason_Open(SeasonUtils::DialogSeasonType::Pass);
    });
}

void BankSeasonElement::OnEnable() {
    EventManager::AddListener<E_IAPPurchaseBlock, &BankSeasonElement::UpdateBlocks>(this);
    EventManager::AddListener<E_IAPPurchaseUnblock, &BankSeasonElement::UpdateBlocks>(this);
    UpdateBlocks();
}

void BankSeasonElement::UpdateBlocks() {
    const auto& blocked = MultiStoreManager::Instance()->BlockedContent;
    Host().Need("Blocker").SetActive(std::ranges::any_of(blocked, [](const auto& id) { return id.starts_with("season"); }));
}

bool BankSeasonElement::Init() {
    using namespace SeasonUtils;
    const Farm farm = MyFarm();
    const auto* season = GetActiveSeasonData(farm);
    const bool pass = MayTakePass(farm, BANK_DATA_SEASON_PASS), stages = MayTakePass(farm, BANK_DATA_SEASON_LEVELS);
    const bool both = MayTakePass(farm, BANK_DATA_SEASON_PASS_PLUS_LEVELS);
    Host().SetActive(season && (pass || stages));
    if (!Host().ActiveSelf()) return false;

    const std::string more = std::to_string(GetBonusLevel(farm));  // the number of stages that can be bought
    Host().Need<Image>("Logo").SetSprite(Objects::Factory::Instance().GetSeasonLogo(season->DesignId + "_bank"));
    Host().Need<Label>("Description").SetText([pass, more] {
        return pass ? LocalizeManager::Get("bankSeason.description")
                    : LocalizeManager::Get("bankSeasonLevels.description", {{"count", more}});
    });
    const auto offer = [&](std::string_view name, bool shown, std::string_view id, std::string_view addition) {
        Object& plate = Host().Need(name);
        const bool ticket = id == BANK_DATA_SEASON_PASS && ProjectUtils::GetTotalConsumAmount(TicketUtils::TicketSeasonPass) > 0;
        plate.SetActive(shown);
        plate.Need<Label>("Caption").SetKey(id == BANK_DATA_SEASON_PASS     ? "window.DialogSeason.pass"
                                            : id == BANK_DATA_SEASON_LEVELS ? "window.DialogSeason.stages"
                                                                            : "window.DialogSeason.passAndStages");
        plate.Need("Icon").SetActive(ticket || !addition.empty());
        plate.Need<Image>("Icon").SetSprite(ticket ? "icons/season_pass_gift_ticket" : "icons/season");
        plate.Need("Stages").SetActive(!addition.empty());
        plate.Need<Label>("Stages").SetText(addition);
        const std::string price = MultiStoreManager::Instance()->GetPrice(std::string(id));
        if (ticket || price.empty())
            plate.Need<Label>("Price").SetKey(ticket ? "ui.free" : "login.need");
        else
            plate.Need<Label>("Price").SetText(price);
    };
    offer("Pass", pass, BANK_DATA_SEASON_PASS, "");
    offer("PassAndStages", both || stages, stages ? BANK_DATA_SEASON_LEVELS : BANK_DATA_SEASON_PASS_PLUS_LEVELS, "+" + more);
    UpdateBlocks();
    return true;
}

// ---- no adverts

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
template Component& AddNamed<BankSeasonElement>(Object&);
template Component& AddNamed<BankNoAdsElement>(Object&);
