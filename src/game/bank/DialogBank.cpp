#include <utility>

#include "engine/ui/Layout.h"
#include "game/bank/Bank.h"
#include "game/bank/BankElements.h"
#include "game/bank/BankPacks.h"
#include "game/bank/LuckyCoin.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/shop/MultiStoreManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Scrollers.h"
#include "game/ui/WindowClass.h"
#include "platform/AppStoreClient.h"

// Sells rubies or coins for real money: a few packs that suit the player, or all of them.
class DialogBank final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonAll", [this] { ShowAll(true); });
    }
    void Activate(std::string_view type, bool all) {
        if (type.empty()) return;
        _type = type;
        SetKey("Title", "bank.title." + _type);
        Open();
        ShowAll(all);
    }
    void OnEnable() override {
        EventManager::AddListener<E_IAPInitialized, &DialogBank::Redraw>(this, WhileShown);
        EventManager::AddListener<E_LuckyCoinChangeState, &DialogBank::Redraw>(this, WhileShown);
        EventManager::AddListener<E_BankUpdate, &DialogBank::Redraw>(this, WhileShown);
        EventManager::AddListener<E_SeasonTimerFinished, &DialogBank::Redraw>(this, WhileShown);  // no pass any more
        LuckyCoinUtils::SetBlock(true);
    }
    void OnDisable() override { LuckyCoinUtils::SetBlock(false); }

 private:
    void ShowAll(bool all) {
        _all = all;
        _isNew = true;
        Redraw();
    }

    void Redraw() {
        const bool ready = MultiStoreManager::Instance()->IsInited();
        SetActive("NotReady", !ready);
        SetText("NotReady", [why = MultiStoreManager::WhyClosed(), earns = !AppStoreClient::IsThere()] {
            return (earns ? LocalizeManager::Get("enought.money.hint") + "\n" : "") + LocalizeManager::Get(why);
        });
        SetActive("Packs", ready);
        constexpr Vec2 kClosed{800, 360}, kFew{1080, 690}, kAll{1240, 690};  // kAll has room for scroll arrows
        Need<RectTransform>("Frame").SetSize(!ready ? kClosed : _all ? kAll : kFew);
        if (!ready || _type.empty()) return;
        const BankPacks packs = BankPacks::Choose(MyFarm(), _type, _all);
        const bool noAdverts = Need<BankNoAdsElement>("NoAds").Init();
        Fill("Small", "BankSmall", packs.Small, noAdverts ? 2 : 3);
        const bool season = Need<BankSeasonElement>("Season").Init();
        Fill("Big", "BankBig", packs.Big, season ? 1 : 2);
        SetActive("ButtonAll", !_all);
        SetActive("Filler", _all && (packs.Small.size() + noAdverts) % 2 > 0);  // keeps two small cards below each big one
        UpdateLayout(Need("Packs"));
        // Starts with the cheapest packs, which are at the end. After a purchase the scroll position stays.
        if (std::exchange(_isNew, false)) Need<HorizontalScroller>("Packs").ScrollToEnd(false);
    }

    void Fill(std::string_view row, std::string_view card, const std::vector<const Net::Static::BankData*>& packs,
              std::size_t limit) {
        Object& cards = Need(row).Need("Cards");
        cards.DestroyChildren();
        for (std::size_t i = 0; i < packs.size() && (_all || i < limit); ++i)
            Templates::Make(card, &cards)->Get<BankElement>()->Init(*packs[i]);
    }

    std::string _type;
    bool _all = false, _isNew = false;
};

void StartBank() {
    GoTo::Bank = [](std::string_view type) { OpenBank(type, false); };
    GoTo::NoAdverts = OpenNoAdverts;
}

void OpenBank(std::string_view type, bool all) {
    if (auto* dialog = DialogSystem::Get<DialogBank>()) dialog->Activate(type, all);
}

template Component& AddNamed<DialogBank>(Object&);
