#include "game/building/DialogRepair.h"

#include "game/building/NeedCells.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"

void DialogRepair::Awake() {
    OnClick("ButtonRepair", [this] { Repair(); });
}
void DialogRepair::OnEnable() { EventManager::AddListener<E_ChangeTotalConsum, &DialogRepair::Refresh>(this, WhileShown); }
void DialogRepair::Refresh() {
    RefreshNeeds(Need("ViewContent"));
    if (Building) UIUtils::ShowReady(Need("ButtonRepair"), ProjectUtils::CheckIsCanBuy(Building->StaticData->RemovePrices));
}

void DialogRepair::Activate(::Building& build) {
    if (!build.StaticData) return;
    Building = build;
    SetText("Title", [kind = build.Type()] {
        return LocalizeManager::Get("repair.title", {{"build", LocalizeManager::Get("builds." + kind)}});
    });
    Need<Image>("Building").SetSprite(Objects::Factory::Instance().GetShopIcon(build.StaticData->RemoveReplacer));
    const auto* whole = BuildingUtils::GetBuildData(build.StaticData->RemoveReplacer);
    const std::string use = "repair.for." + build.StaticData->RemoveReplacer;
    SetKey("Hint", whole && IsUpcoming(*whole) ? "window.DialogRepair.upcoming"
                   : LocalizeManager::Has(use) ? use
                                               : "window.DialogRepair.hint");
    if (ShowNeeds(Need("ViewContent"), build.StaticData->RemovePrices))
        Refresh(), Open();
    else
        Repair();
    EventManager::TriggerEvent(E_DialogRepairOpen{Building});
}

void DialogRepair::Repair() {
    const Ref<::Building> building = std::exchange(Building, nullptr);
    if (auto* broken = building ? building->As<ICanRemoved>() : nullptr) broken->Remove();
    Close();
}

template Component& AddNamed<DialogRepair>(Object&);
