#include "base/StringUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/Act.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/StoreButton.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Shop.h"
#include "rules/Cave.h"
#include "rules/Timers.h"

// The window in which the player rents the ruby cave, for coins or for real money. It also tells how long a rent still runs.
class DialogCave final : public Dialog {
 public:
    void Awake() override {
        OnClick("SoftPrice", [this] { SoftBuyClick(); });
        Need<StoreButton>("HardPrice").Sell("cave");
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeMainConsum, &DialogCave::RefreshContent>(this, WhileShown);
        EventManager::AddListener<E_IAPPurchaseUnblock, &DialogCave::RefreshContent>(this, WhileShown);
        RefreshContent();
    }
    void Update() override {
        if (GameClock::Now() != _second) RefreshContent();
    }

 private:
    void RefreshContent() {
        _second = GameClock::Now();
        UIUtils::ShowPrice(Need("SoftPrice"), {"coins", CaveUtils::SoftPrice(MyFarm())});
        const bool storeAnswers = MultiStoreManager::Instance()->IsInited();
        ShowRent("Soft", CaveUtils::kSoft, true);
        ShowRent("Hard", CaveUtils::kHard, storeAnswers);
        SetKey("IAPError", MultiStoreManager::WhyClosed());
        SetActive("IAPError", !storeAnswers && !CaveUtils::IsActive(MyFarm(), CaveUtils::kHard));
    }

    void ShowRent(const std::string& name, const CaveUtils::Rent& rent, bool onOffer) {
        const Farm farm = MyFarm();
        const std::int64_t daily = ProjectUtils::GetConstLong(rent.Daily);
        const std::int64_t monthly = daily * ProjectUtils::GetConstLong("caveMineDays");
        SetKey(name + "Count1DayRuby", "cave.day", {{"amount", StringUtils::PrettyBigNumber(daily)}});
        SetKey(name + "Count30DayRuby", "cave.month", {{"amount", StringUtils::PrettyBigNumber(monthly)}});
        const bool active = CaveUtils::IsActive(farm, rent);
        SetActive(name + "Price", !active && onOffer);
        SetActive(name + "EndTimerContent", active);
        if (!active) return;
        const auto timer = CaveUtils::TimerOf(farm, rent);
        Need<Image>(name + "EndTimerProgress").Fill.amount = 1 - ProjectUtils::Progress(timer, farm.now);
        SetText(name + "EndTimerText", ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(timer, farm.now), true));
    }

    void SoftBuyClick() {
        Act(Requests::PaymentsBuyCaveSoft{}, {.From = Need("SoftPrice").WorldPosition(), .IsUI = true},
            Alive(this, [this](const Outcome*) { RefreshContent(); }));
    }

    std::int64_t _second = 0;
};

template Component& AddNamed<DialogCave>(Object&);
