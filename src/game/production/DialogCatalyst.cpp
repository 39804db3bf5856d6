#include <algorithm>
#include <utility>

#include "engine/Tween.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/map/Building.h"
#include "game/production/CatalystBehaviour.h"
#include "game/production/CatalystCells.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/ProductCells.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Slots.h"

// The player pays moonstones for a choice of two products, which the reels reveal. The chosen one is produced faster for a
// while and appears in the list.
class DialogCatalyst final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonAccelerate", [this] { Accelerate(); });
        for (int i = 0; i < 2; ++i) {
            Object* reel = Templates::Make("CatalystReel", &Need("Reels"));
            reel->Name = "Reel" + std::to_string(i + 1);
            _reels.push_back(reel->Get<AcceleratedElement>());
            _reels.back()->Click = [this](const Net::Static::ProductData& product) { ProductSelect(product); };
        }
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeTotalConsum, &DialogCatalyst::ShowStones>(this, WhileShown);
        EventManager::AddListener<E_CatalistElementExpire, &DialogCatalyst::Redraw>(this, WhileShown);
    }
    void Update() override {
        if (const std::int64_t now = MyFarm().now; std::exchange(_second, now) != now)
            for (CatalystElement* row : _rows) row->UpdateTime();
    }

    void Activate(Building& catalyst) {
        _catalyst = catalyst;
        _chosen = false;
        Tweens::Kill(Need("Reveal"));
        SetActive("Reveal", false);
        Need<Image>("Machine").SetSprite(Objects::Factory::Instance().GetShopIcon(catalyst.Type()));
        Redraw();
        const bool waits = !MyFarm().player.Service.AxelProducts.empty() && !IsAsked("catalyst");
        if (waits) SelectionPanelShow(true);
        Open();
    }

 private:
    void ShowStones() { Need<NeedElement>("Stones").Init(Requests::SlotsRandAxel{}.Price(MyFarm()).front()); }

    // Shows whether there is a product left to speed up.
    void CanAccelerate() {
        const bool can = !SlotUtils::GetCanBeAcceleratedProducts(MyFarm()).empty();
        SetActive("Max", !can);
        SetActive("Accelerated", can);
        Enable(can && !_rolls && !IsAsked("catalyst"));
    }
    void Enable(bool on) {
        Need<Button>("ButtonAccelerate").Interactable = on;
        Need<UIEffect>("ButtonAccelerate").Factor = on ? 0 : 1;
    }

    void Redraw() {
        ShowStones();
        CanAccelerate();
        const Farm farm = MyFarm();
        std::vector<std::pair<std::int64_t, const Net::Static::ProductData*>> running;  // the latest end comes first
        for (const auto& [id, until] : farm.player.Axels)
            if (const auto* product = until > farm.now ? farm.config.FindProduct(id) : nullptr)
                running.emplace_back(until, product);
        std::stable_sort(running.begin(), running.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
        while (_rows.size() < running.size())
            _rows.push_back(Templates::Make("CatalystRow", &Need("List").Need("Content"))->Get<CatalystElement>());
        for (std::size_t i = 0; i < _rows.size(); ++i)
            if (i < running.size())
                _rows[i]->Init(*running[i].second);
            else
                _rows[i]->Host().SetActive(false);
        SetActive("Empty", running.empty());
    }

    void Accelerate() {
        _rolls = true;
        Enable(false);
        const Callback<const Outcome*> shown = Alive(this, [this](const Outcome* outcome) {
            _rolls = false;
            if (outcome)
                SelectionPanelShow(false);
            else
                CanAccelerate();
        });
        const auto ended = [shown](const Outcome* outcome) {
            if (outcome) EventManager::TriggerEvent(E_CatalystUpdate{});
            shown(outcome);
        };
        const Vec3 from = Need("ButtonAccelerate").WorldPosition();
        if (!Act(Requests::SlotsRandAxel{}, {.From = from, .IsUI = true}, ended)) {
            _rolls = false;
            CanAccelerate();
        }
    }

    void SelectionPanelShow(bool onStart) {
        const Farm farm = MyFarm();
        const auto& offer = farm.player.Service.AxelProducts;
        SetActive("Reveal", true);
        for (std::size_t i = 0; i < _reels.size(); ++i) {
            const auto* product = i < offer.size() ? farm.config.FindProduct(offer[i]) : nullptr;
            _reels[i]->Accelerate(int(i), product, SlotUtils::GetCanBeAcceleratedProducts(farm), onStart);
            Object& reel = _reels[i]->Host();
            reel.Rect->SetAnchoredPosition({0, 0});
            const float side = i ? 138 : -138;
            ValueTo(reel, 0, side, 0.5f, [&reel](float x) { reel.Rect->SetAnchoredPosition({x, 0}); }).SetDelay(0.3f);
        }
        Need("Reveal").SetScale(0);
        ScaleTo(Need("Reveal"), 1, 0.3f).SetEase(Ease::OutBack);
    }
    void SelectionPanelHide() {
        ScaleTo(Need("Reveal"), 0.01f, 0.3f).SetEase(Ease::InBack).OnComplete([this] {
            SetActive("Reveal", false);
            _chosen = false;
            Redraw();
        });
    }

    void ProductSelect(const Net::Static::ProductData& product) {
        if (std::exchange(_chosen, true)) return;
        const Callback<> redraw = Alive(this, [this] { Redraw(); });
        const auto ended = [redraw](const Outcome* outcome) {
            if (outcome) EventManager::TriggerEvent(E_CatalystUpdate{});
            redraw();
        };
        Act(Requests::SlotsSelectAxel{product.Id}, {}, ended);
        SelectionPanelHide();
    }

    Ref<Building> _catalyst;
    std::vector<AcceleratedElement*> _reels;
    std::vector<CatalystElement*> _rows;
    std::int64_t _second = 0;
    bool _rolls = false, _chosen = false;
};

void OpenCatalyst(Building& catalyst) {
    if (auto* dialog = DialogSystem::Get<DialogCatalyst>()) dialog->Activate(catalyst);
}

template Component& AddNamed<DialogCatalyst>(Object&);
