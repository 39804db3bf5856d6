#include "game/building/StorageBehaviour.h"

#include <algorithm>

#include "game/building/DialogStorage.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/ViewAddons.h"
#include "game/ui/DialogSystem.h"
#include "rules/Storage.h"

void StorageBehaviour::Start() {
    EventManager::AddListener<&StorageBehaviour::OnChangeTotalConsum>(this);
    EventManager::AddListener<&StorageBehaviour::OnChangeStorageLevel>(this);
    _alert = ProduceAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), 1);
    _alert->ResetAll();
    AlertItem& bubble = *_alert->Get(0);
    bubble.SetIconSprite(Sprites::Get("icons/upgrade")).SetOnClickHandler(Alive(this, [this] { Activate(); })).Enable();
    bubble.SetCompletionMark(true);
    SetAlertUpgradeAvailability();
}

void StorageBehaviour::SetAlertUpgradeAvailability() {
    if (!_alert) return;
    const auto upgrade = Storage::NextUpgrade(FarmOnScreen(), _storage);
    _alert->Host().SetActive(upgrade && ProjectUtils::CheckIsCanBuy(upgrade->Price));
}

void StorageBehaviour::OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
    const auto upgrade = Storage::NextUpgrade(FarmOnScreen(), _storage);
    const auto isIt = [&](const auto& price) { return price.Type == change.Consum.Type; };
    if (upgrade && std::any_of(upgrade->Price.begin(), upgrade->Price.end(), isIt)) SetAlertUpgradeAvailability();
}

void StorageBehaviour::OnChangeStorageLevel(const E_ChangeStorageLevel& change) {
    if (change.Type == _storage) SetAlertUpgradeAvailability();
}

void StorageBehaviour::Activate() {
    Select();
    View().SetSkeletonPlayAnimation("touch", false);
    if (auto* dialog = DialogSystem::Get<DialogStorage>()) dialog->Activate(_storage);
}
