#include "game/map/Building.h"

#include "engine/Tween.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Repairs.h"
#include "rules/Slots.h"

Building::Building(BuildingView& view, const Net::Static::BuildData* staticData,
                   std::shared_ptr<Net::AuthResponse::Build> dynamicData, SharedList<Net::AuthResponse::PlayerSlot> slots)
    : View(view), StaticData(staticData), DynamicData(std::move(dynamicData)), Slots(std::move(slots)) {
    const BehaviourRow::Class& found = FindBehaviour(Group(), staticData ? std::string_view(staticData->Id) : std::string_view());
    if (!found.make || Id() == kOnCursor) return;
    Behavior = found.make(*this);
    if (const Ref<MapGrid> map = Game::Here() ? Game::Here()->Map : nullptr) map->Steps.Add(*Behavior, found);
}

Building::~Building() {
    if (Behavior) Behavior->EndBonds();
}

const std::string& Building::Group() const {
    static const std::string kNone;
    return StaticData ? StaticData->Group : kNone;
}

bool Building::Moveable() const { return !IsBlockMove && !IsRemoveNow && StaticData && StaticData->Draggable; }

std::shared_ptr<Net::AuthResponse::PlayerSlot> Building::FirstSlot() const { return Slots.empty() ? nullptr : Slots.front(); }

std::string Building::ReplacerID() const { return Repairs::ReplacerOf(FarmOnScreen(), *DynamicData); }

Object& Building::GetAlertArea() const { return View.Host(); }

void Building::CollectSlots() { Slots = SlotUtils::SlotsOf(*Global::Instance()->FullData->Player, Id()); }

void Building::RaiseRemoval() {
    Behavior->DynamicDataCache = std::make_shared<Net::AuthResponse::Build>(*DynamicData);
    EventManager::TriggerEvent(E_BuildingRemove{Behavior->DynamicDataCache});
}

void Building::LeaveMap(float stays) {
    IsRemoveNow = true;
    if (Type() == "my_gift_box") DataStoreManager::Remember([](auto& data) { data.GiftCell.reset(); }, true);
    BuildingUtils::RemoveBuilding(Id());
    if (stays <= 0) return Vanish();
    constexpr float kShrinks = 0.3f;
    View.Invoke("shrink", stays, [this] { ScaleTo(View.Content(), 0, kShrinks).SetEase(Ease::InBack); });
    View.Invoke("vanish", stays + kShrinks, [this] { Vanish(); });
}

void Building::Vanish() {
    View.Host().SetActive(false);  // it hides no cell any more and takes no touch
    if (const Ref<Game> game = Game::Here(); game && game->Map) {
        game->Map->RemoveViewAt(CoordUtils::DataToGrid(DynamicData->X, DynamicData->Y), View);
        game->Map->RebuildAvailability();
    }
    View.Host().Destroy();
    IsRemoveNow = false;
}
