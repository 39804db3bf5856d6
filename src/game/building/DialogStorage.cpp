#include "game/building/DialogStorage.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "game/building/StoragePicker.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/StorageGauge.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "rules/Storage.h"

namespace {

constexpr std::string_view kGoods[] = {"products", "agriculture", "fruits", "seafood", "produce"};
constexpr std::string_view kTools[] = {"moonstone",  "clean plant", "clean area", "key", "buildings", "buildings and storage",
                                       "fertilizer", "submarine",   "battery"};

}  // namespace

void DialogStorage::Awake() {
    Need<Tabs>("Tabs").OnSelect.Listen(*this, [this](int tab) {
        State = StorageState(tab);
        Redraw();
    });
    OnClick("ButtonUpgrade", [this] { ButtonUpgrade_Click(); });
}
void DialogStorage::OnEnable() {
    EventManager::AddListener<E_ChangeStorageCapacity, &DialogStorage::Redraw>(this, WhileShown);
    EventManager::AddListener<E_ChangeMainConsum, &DialogStorage::Redraw>(this, WhileShown);
    EventManager::AddListener<E_BuffUpdate, &DialogStorage::Redraw>(this, WhileShown);
}

void DialogStorage::Activate(StorageType storage) {
    _storageType = storage;
    if (storage == StorageType::Barn) Need<Tabs>("Tabs").Select(int(State = StorageState::All), false);
    Redraw();
    Open();
}

void DialogStorage::Redraw() {
    SetKey("Title", "builds." + std::string(Inventory::StorageName(_storageType)));
    SetActive("Tabs", _storageType == StorageType::Barn);
    SetActive("ButtonUpgrade", !Session::OnFriendFarm());  // only the player's own storage can be extended
    Need<StorageGauge>("Gauge").Show(_storageType);
    DrawGoods();
    ShowWaiting();
}

void DialogStorage::ShowWaiting() {
    const bool waits = DialogStorageExtend::IsWaiting(_storageType);
    Need("ButtonUpgrade").Need("Icon").SetActive(!waits);
    SetActive("WaitResponse", waits);
}

bool DialogStorage::CheckGroup(const Net::Static::ProductData& product) const {
    const auto holds = [&](const auto& types) { return Contains(types, product.ResourceType); };
    if (_storageType == StorageType::Silo || State == StorageState::All) return true;
    return State == StorageState::Product ? holds(kGoods) : holds(kTools);
}

void DialogStorage::DrawGoods() {
    std::vector<const Net::Static::ProductData*> goods;
    for (const auto& good : ProjectUtils::GetConsumsByStorage(Inventory::StorageName(_storageType)))
        if (const auto* product = ProjectUtils::GetProductDataById(good.Type); CheckGroup(*product)) goods.push_back(product);
    std::ranges::sort(goods, {}, &Net::Static::ProductData::Id);  // the order of goods with equal amounts
    SetActive("Empty", goods.empty());
    Need<GoodsList>("Goods").Show(std::move(goods));
}

void DialogStorage::ButtonUpgrade_Click() {
    if (!Storage::NextUpgrade(MyFarm(), _storageType)) return;
    if (auto* dialog = DialogSystem::Get<DialogStorageExtend>())
        dialog->Activate(_storageType, Alive(this, [this] { ShowWaiting(); }));
}

template Component& AddNamed<DialogStorage>(Object&);
