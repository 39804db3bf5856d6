#include <utility>

#include "engine/ui/Slider.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/sea/BoxCell.h"
#include "game/sea/SubmarinePierBehaviour.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/CustomerSays.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/Tickets.h"

using CargoBox = Net::AuthResponse::Box;

// The window to load the submarine. Each filled box makes the voyage longer, and one is enough to start.
class DialogSubmarinePier final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonFill", [this] { ButtonFill_Click(); });
        OnClick("ButtonStart", [this] { ButtonStartExpedition_Click(); });
        EventManager::AddListener<E_SubmarinePierStart, &DialogSubmarinePier::Left>(this);
    }
    void OnEnable() override {
        EventManager::AddListener<E_BoxesUpdate, &DialogSubmarinePier::Redraw>(this, WhileShown);
        EventManager::AddListener<E_ChangeStorageCapacity, &DialogSubmarinePier::Redraw>(this, WhileShown);
        Need<CustomerSays>("Captain").Say("captain", "exped.replic");
        RefreshContent();
    }
    void Update() override {
        if (std::exchange(_dirty, false)) RefreshContent();
    }

 private:
    static const ExpeditionUtils::Expedition& Expedition() { return *MyFarm().player.Expedition; }
    // The chosen box, while it is still open.
    const CargoBox* Selected() const {
        const CargoBox* box = _selected ? ExpeditionUtils::FindBox(Expedition(), *_selected) : nullptr;
        return box && !box->Filled ? box : nullptr;
    }

    void Redraw() { _dirty = true; }  // Update redraws only once per frame, as many goods may change at once
    void Left();
    void RefreshContent();
    void ShowSelected(const CargoBox* box, bool ready);
    void Choose(std::int64_t order);
    void ButtonFill_Click();
    void ButtonStartExpedition_Click();
    void Dive();

    std::vector<BoxCell*> _cells;
    std::optional<std::int64_t> _selected;  // stays while the player leaves to get the goods for that box
    bool _dirty = false;
};

void DialogSubmarinePier::Left() {
    _selected.reset();
    if (!Host().Active()) return;
    // The player has opened the window again before the server's answer, and may have been asked again whether to start.
    DialogSystem::Close("DialogConfirm");
    Close();
}

void DialogSubmarinePier::RefreshContent() {
    const auto& boxes = Expedition().Boxes;
    while (_cells.size() < boxes.size()) {
        Object& cell = *Templates::Make("BoxCell", &Need("Boxes"));
        cell.Name = "Box" + std::to_string(_cells.size() + 1);
        _cells.push_back(cell.Get<BoxCell>());
    }
    const CargoBox* selected = Selected();
    std::int64_t all = 0;
    for (std::size_t i = 0; i < _cells.size(); ++i) {
        _cells[i]->Host().SetActive(i < boxes.size());
        if (i >= boxes.size()) continue;
        all += boxes[i].Time;
        _cells[i]->Show(boxes[i].Price, boxes[i].Filled);
        _cells[i]->Select(&boxes[i] == selected);
        _cells[i]->Click = [this, order = boxes[i].Order] { Choose(order); };
    }
    const std::int64_t loaded = ExpeditionUtils::FilledTime(Expedition());
    ShowSelected(selected, loaded >= all);

    Need<Slider>("LoadSlider").SetValue(all > 0 ? float(loaded) / float(all) : 0);
    SetText("LoadSlider", [loaded] {
        if (loaded < 1) return LocalizeManager::Get("exped.notfilled");
        return LocalizeManager::Get("exped.filled") + " " + ProjectUtils::ParseTimeHM(loaded) +
               LocalizeManager::Get(
                   "exped.wayHome",
                   {{"time", ProjectUtils::ParseTimeHM(std::max<std::int64_t>(60, ExpeditionUtils::WayHome(loaded)))}});
    });
    Need<UIEffect>("ButtonStart").Factor = loaded < 1 ? 1 : 0;
}

void DialogSubmarinePier::ShowSelected(const CargoBox* box, bool ready) {
    SetActive("ActiveCargoContent", box != nullptr);
    SetActive("SelectedText", !box);
    SetKey("SelectedText", ready ? "exped.ready" : "exped.select");
    if (!box) return;
    Need<OrderElement>("ActiveCargo").Init(box->Price);
    SetText("ActiveCargoLoadText",
            [time = box->Time] { return LocalizeManager::Get("exped.provision") + " " + ProjectUtils::ParseTimeHM(time); });
    ShowFilling(Need("ButtonFill"), box->Price, TicketUtils::TicketSubmarine);
}

// Selects a box. A second tap leads to where its goods are made, or to the shop.
void DialogSubmarinePier::Choose(std::int64_t order) {
    const CargoBox* before = Selected();
    if (before && before->Order == order) {
        if (const auto* product = ProjectUtils::GetProductDataById(before->Price.Type)) GoTo::ProduceProduct(*product);
        return;
    }
    _selected = order;
    RefreshContent();
}

void DialogSubmarinePier::ButtonFill_Click() {
    auto* pier = SubmarinePierBehaviour::Here();
    if (const CargoBox* box = Selected(); pier && box) pier->FillBox(box->Order);
}

void DialogSubmarinePier::ButtonStartExpedition_Click() {
    const auto& boxes = Expedition().Boxes;
    if (ExpeditionUtils::FilledTime(Expedition()) < 1) return;
    if (std::ranges::all_of(boxes, &CargoBox::Filled)) return Dive();
    if (auto* question = DialogSystem::Get<DialogConfirm>())
        question->Activate("exped.confirm", "conf.yes", "conf.no", Alive(this, [this](bool yes) {
                               if (yes) Dive();
                           }));
}

void DialogSubmarinePier::Dive() {
    auto* pier = SubmarinePierBehaviour::Here();
    if (pier && pier->StartExpedition()) Close();
}

template Component& AddNamed<DialogSubmarinePier>(Object&);
