#include <algorithm>

#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/mine/TunnelBehaviour.h"
#include "game/orders/OrderActions.h"
#include "game/ui/CustomerSays.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "rules/Orders.h"
#include "rules/Timers.h"

// The window of the order at the tunnel: what the customer wants and pays, and how long they wait.
class DialogTunnelRoad final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonComplete", [this] {
            if (auto* tunnel = Tunnel()) tunnel->Complete(StillOpen(this, [] { DialogSystem::CloseAll(true); }));
        });
        OnClick("ButtonSkip", [] {
            if (auto* tunnel = Tunnel()) tunnel->Skip();
        });
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeMainConsum, &DialogTunnelRoad::RefreshContent>(this, WhileShown);
        EventManager::AddListener<E_OrdersUpdate, &DialogTunnelRoad::RefreshContent>(this, WhileShown);
        RefreshContent();
    }
    void Update() override {
        const Farm farm = MyFarm();
        const auto order = Order();
        if (!order || std::exchange(_second, farm.now) == farm.now) return;
        SetKey("Time", "road.patience",
               {{"time", ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(order->Expire, farm.now), true)}});
        if (ProjectUtils::IsExpired(order->Expire, farm.now)) Close();
    }

 private:
    static TunnelBehaviour* Tunnel() { return BuildingUtils::GetBehaviourByBuildingType<TunnelBehaviour>("tunnel_road"); }
    static TunnelBehaviour::OrderPtr Order() { return Tunnel() ? Tunnel()->CurrentOrder() : nullptr; }

    void RefreshContent() {
        const auto order = Order();
        if (!order) return;
        if (!OrderUtils::IsOpen(*order)) return Close();  // a late answer has just ended it
        _second = 0;
        SetKey("Title", "dialogs." + order->Customer);
        Need<CustomerSays>("Customer").Say(order->Customer, OrderUtils::GetWords(*order));
        SetActive("Patience", ProjectUtils::IsStarted(order->Expire));
        UIUtils::ShowReady(Need("ButtonComplete"), OrderUtils::IsCovered(MyFarm(), *order));
        OrderUtils::TellOfSkipping(Need<Label>("SkipHint"), *order);
        Fill<OrderElement>("Needs", "RoadNeed", order->Products);
        auto rewards = order->Rewards;  // experience, coins, then all others
        std::ranges::stable_sort(rewards, {}, [](const auto& one) { return one.Type == "xp" ? 0 : one.Type == "coins" ? 1 : 2; });
        Fill<DefaultElement>("Rewards", "RewardCell", rewards);
    }

    template <class Cell>
    void Fill(const char* where, const char* part, const Consums& goods) {
        Object& row = Need(where);
        while (row.Children().size() < goods.size()) Templates::Make(part, &row);
        for (std::size_t i = 0; i < row.Children().size(); ++i)
            if (i < goods.size())
                row.Children()[i]->Get<Cell>()->Init(goods[i]);
            else
                row.Children()[i]->SetActive(false);
    }

    std::int64_t _second = 0;
};

template Component& AddNamed<DialogTunnelRoad>(Object&);
