#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/orders/OrderActions.h"
#include "game/orders/PaddlerBehaviour.h"
#include "game/ui/CustomerSays.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "rules/Orders.h"

// The window with a visitor's order.
class DialogPaddler : public Dialog {
 public:
    explicit DialogPaddler(std::string_view kind) : _kind(kind) {}
    void Awake() override {
        OnClick("ButtonComplete", [this] {
            if (auto* paddler = Paddler()) paddler->Complete(StillOpen(this, [] { DialogSystem::CloseAll(true); }));
        });
        OnClick("ButtonSkip", [this] {
            if (auto* paddler = Paddler()) paddler->Skip();
        });
        OnClick("ButtonWhat", [this] { Need<OrderElement>("NeedElement").OnClick(); });
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeMainConsum, &DialogPaddler::RefreshContent>(this, WhileShown);
        EventManager::AddListener<E_OrdersUpdate, &DialogPaddler::RefreshContent>(this, WhileShown);
        RefreshContent();
    }

 private:
    PaddlerBehaviour* Paddler() const { return BuildingUtils::GetBehaviourByBuildingType<PaddlerBehaviour>(_kind); }
    void RefreshContent() {
        const auto* paddler = Paddler();
        const auto order = paddler ? paddler->Order() : nullptr;
        if (order && !OrderUtils::IsOpen(*order)) return Close();  // a late answer has just ended it
        if (!order || order->Products.empty()) return;
        Need<CustomerSays>("Customer").Say(_kind, OrderUtils::GetWords(*order));
        Need<OrderElement>("NeedElement").Init(order->Products[0]);
        UIUtils::ShowReady(Need("ButtonComplete"), OrderUtils::IsCovered(MyFarm(), *order));
        OrderUtils::TellOfSkipping(Need<Label>("SkipHint"), *order);
        for (const auto& reward : order->Rewards)
            if (reward.Type == "xp" || reward.Type == "coins")
                Need<DefaultElement>(reward.Type == "xp" ? "ExperienceElement" : "MoneyElement").Init(reward);
    }
    const std::string _kind;
};

class DialogIrma final : public DialogPaddler {
 public:
    DialogIrma() : DialogPaddler("irma") {}
};
class DialogLucas final : public DialogPaddler {
 public:
    DialogLucas() : DialogPaddler("lucas") {}
};

template Component& AddNamed<DialogIrma>(Object&);
template Component& AddNamed<DialogLucas>(Object&);
