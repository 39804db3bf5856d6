#include "game/building/DialogSiteRepair.h"

#include "game/building/NeedCells.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/production/SlotUtils.h"
#include "game/services/Resources.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"

void DialogSiteRepair::Awake() {
    OnClick("ButtonRepair", [this] { Repair(); });
}
void DialogSiteRepair::OnEnable() {
    EventManager::AddListener<E_ChangeTotalConsum, &DialogSiteRepair::Refresh>(this, WhileShown);
}
void DialogSiteRepair::Refresh() {
    RefreshNeeds(Need("ViewContent"));
    UIUtils::ShowReady(Need("ButtonRepair"), ProjectUtils::CheckIsCanBuy(_removePrice));
}

void DialogSiteRepair::Activate(Building& build, Callback<const Consums&> callbackEnd, Callback<> callbackFailEnd) {
    Answer(false);  // ends the call for which the window is still open
    _callbackEnd = std::move(callbackEnd);
    _callbackFailEnd = std::move(callbackFailEnd);
    const auto slot = build.FirstSlot();
    _newBuildData = BuildingUtils::GetBuildData(build.ReplacerID());
    if (!build.StaticData || !slot || SlotUtils::InProgress(*slot) || !_newBuildData) return Answer(false);

    const std::string& kind = _newBuildData->Id;
    SetText("Title",
            [kind] { return LocalizeManager::Get("repairSite.title", {{"build", LocalizeManager::Get("builds." + kind)}}); });
    Need<Image>("Building").SetSprite(Objects::Factory::Instance().GetShopIcon(kind));
    _removePrice = BuildingUtils::GetSitePrices(kind);
    const bool free = !ShowNeeds(Need("ViewContent"), _removePrice);
    if (free)
        Answer(true);
    else
        Refresh(), Open();
    EventManager::TriggerEvent(E_DialogSiteRepairOpen{free ? nullptr : &build, free});
}

void DialogSiteRepair::Answer(bool finish) {
    const auto end = std::exchange(_callbackEnd, {});
    const auto later = std::exchange(_callbackFailEnd, {});
    if (finish)
        end(Consums(_removePrice));
    else
        later();
}

void DialogSiteRepair::Repair() {
    if (IsCloseProcessing() || !_newBuildData) return;
    if (ProjectUtils::CheckIsCanBuy(_removePrice)) {
        Answer(true);
        return Close();
    }
    const Callback<> repair = StillOpen(this, [this] { Repair(); });
    UIUtils::UseDialogBuyItem(_removePrice, [building = ReportedBuilding(*_newBuildData), repair](const Consums& missing) {
        constexpr auto kGroup = ActionGroup::buildings_build_finish;
        const std::int64_t rubies = Inventory::RubyPrice(MyFarm().config, missing);
        ReportSpent(kGroup, ActionName::add_res, {{"ruby", rubies}}, {.Building = building});
        ReportGained(kGroup, ActionName::add_res, missing, {.Building = building});
        repair();
    });
}

// However the window closes, one of these two is called.
void DialogSiteRepair::Hide(Callback<> hidden) {
    Dialog::Hide(std::move(hidden));
    Answer(false);
}
void DialogSiteRepair::SilentlyHidden() {
    Dialog::SilentlyHidden();
    Answer(false);
}

template Component& AddNamed<DialogSiteRepair>(Object&);
