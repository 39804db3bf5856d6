#include "base/StringUtils.h"
#include "engine/App.h"
#include "engine/Routine.h"
#include "engine/ui/Graphic.h"
#include "game/building/DialogStorage.h"
#include "game/building/NeedCells.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/GoToRules.h"
#include "game/map/Windows.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Production.h"
#include "rules/Storage.h"

namespace {

Ref<RoutineTask> celebrates;

Requests::ConsumsUpgradeStorage RequestFor(StorageType storage) { return {.Type = std::string(Inventory::StorageName(storage))}; }

// Waits until the window with the storage's contents is closed, because it may cover the building.
Routine CelebrateInSight(BuildingView& view, std::string words) {
    co_await Until([] { return !Windows::IsDialogOpen(); });
    Celebration::OfBuilding(view, words);
}

}  // namespace

void DialogStorageExtend::Awake() {
    OnClick("ButtonUpgrade", [this] { Click(); });
}

void DialogStorageExtend::OnEnable() {
    EventManager::AddListener<E_ChangeTotalConsum, &DialogStorageExtend::OnGoods>(this, WhileShown);
}

bool DialogStorageExtend::IsWaiting(StorageType storage) { return IsAsked(RequestFor(storage).Alone()); }

void DialogStorageExtend::Activate(StorageType storage, Callback<> updateWaitResponse) {
    if (IsWaiting(storage)) return;
    _storageType = storage;
    _updateWaitResponse = std::move(updateWaitResponse);
    Redraw();
    Open();
}

void DialogStorageExtend::Redraw() {
    const std::string name(Inventory::StorageName(_storageType));
    const auto upgrade = Storage::NextUpgrade(MyFarm(), _storageType);
    _price = upgrade ? upgrade->Price : Consums();
    ShowNeeds(Need("ViewContent"), _price);
    ShowReady();
    Need<Image>("Building").SetSprite(Objects::Factory::Instance().GetShopIcon(name));
    if (!upgrade) return SetText("Caption", "");
    const std::int64_t from =
        _storageType == StorageType::Barn ? ProjectUtils::GetBarnCapacity(false) : ProjectUtils::GetSiloCapacity(false);
    SetText("Caption", [name, from, to = from + upgrade->Delta] {
        const std::string what = LocalizeManager::Get("storage.upTitle", {{"type", LocalizeManager::Get("storage." + name)}});
        return LocalizeManager::Get(
            "storage.upHint",
            {{"up", what}, {"from", StringUtils::PrettyBigNumber(from)}, {"to", StringUtils::PrettyBigNumber(to)}});
    });
}

void DialogStorageExtend::ShowReady() {
    const bool can = Storage::NextUpgrade(MyFarm(), _storageType) && ProjectUtils::CheckIsCanBuy(_price);
    UIUtils::ShowReady(Need("ButtonUpgrade"), can);
    for (const auto& one : _price) Need("ViewContent").Need<UIEffect>(one.Type).Factor = ProjectUtils::CheckIsCanBuy(one) ? 0 : 1;
}

void DialogStorageExtend::OnGoods() {
    if (IsWaiting(_storageType) || IsCloseProcessing()) return;  // the price has been paid
    RefreshNeeds(Need("ViewContent"));
    ShowReady();
}

void DialogStorageExtend::Click() {
    const auto upgrade = Storage::NextUpgrade(MyFarm(), _storageType);
    if (IsWaiting(_storageType) || !upgrade || upgrade->Delta <= 0) return;
    const auto request = RequestFor(_storageType);
    const auto ended = [storage = _storageType, name = request.Type, room = upgrade->Delta,
                        answered = _updateWaitResponse](const Outcome* outcome) {
        answered();
        if (!outcome) return;
        EventManager::TriggerEvent(E_ChangeStorageCapacity{storage, {}});
        EventManager::TriggerEvent(E_ChangeStorageLevel{storage});
        const LocalizeManager::Values more{{"room", std::to_string(room)}};
        const bool told = Windows::IsDialogOpen();
        if (told) GoToRules::TellAtFinger("storage.extended", more);
        const ::Building* building = BuildingUtils::GetBuildingByType(name);
        if (building && !celebrates)
            celebrates = StartRoutine(
                building->View, CelebrateInSight(building->View, told ? "" : LocalizeManager::Get("storage.extended", more)));
    };
    const auto asked = [this] {
        _updateWaitResponse();
        Close();
    };
    const Vec3 middle(float(App::Width()) / 2, float(App::Height()) / 2, 0);
    Act(request, {.From = middle, .IsUI = true, .Sent = Alive(this, asked)}, ended);
}

template Component& AddNamed<DialogStorageExtend>(Object&);
