#include "game/building/DialogStorage.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "game/building/StorageElement.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/ResourceEvents.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "rules/Constants.h"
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
    EventManager::AddListener<E_ChangeStorageCapacity, &DialogStorage::Redraw>(this);
    EventManager::AddListener<E_ChangeMainConsum, &DialogStorage::Redraw>(this);
}
void DialogStorage::OnDisable() {
    EventManager::RemoveListener<E_ChangeStorageCapacity, &DialogStorage::Redraw>(this);
    EventManager::RemoveListener<E_ChangeMainConsum, &DialogStorage::Redraw>(this);
}

void DialogStorage::Activate(StorageType storage) {
    _storageType = storage;
    if (storage == StorageType::Barn) Need<Tabs>("Tabs").Select(int(State = StorageState::All), false);
    ShowWaiting(false);
    Redraw();
    Open();
}

void DialogStorage::ShowWaiting(bool waits) {
    Need("ButtonUpgrade").Need("Icon").SetActive(!waits);
    Object& spinner = Need("WaitResponse");
    spinner.SetActive(waits);
    Tweens::Kill(spinner);
    if (waits) TurnTo(spinner, -360, 1.8f).SetEase(Ease::Linear).SetLoops(-1);
}

void DialogStorage::Redraw() {
    SetKey("Title", "builds." + std::string(ProjectUtils::StorageName(_storageType)));
    SetActive("Tabs", _storageType == StorageType::Barn);
    DrawGauge();
    DrawGoods();
}

void DialogStorage::DrawGauge() {
    const Farm farm = FarmOnScreen();
    const float factor = ProjectUtils::StorageFactor(farm, _storageType);
    const std::int64_t filled =
        ProjectUtils::GetPlayerCustomLong(farm.player, std::string(ProjectUtils::StorageName(_storageType)) + "Filled");
    const std::int64_t capacity = ProjectUtils::StorageCapacity(farm.player, _storageType, factor);
    const float share = capacity > 0 ? float(filled) / float(capacity) : filled > 0 ? 2.f : 0.f;
    const bool buff = factor != 1, over = share > 1;
    const auto write = [&](const char* label, std::int64_t number, const char* colors) {
        SetText(label, std::to_string(number));
        TextOf(label).SetColors(colors);
    };
    write("Filled", filled, over ? "priceBad" : "whiteDefault");
    write("Capacity", capacity, over ? "priceBad" : buff ? "buffActive" : "whiteDefault");
    TextOf("Border").SetColors(over ? "priceBad" : "whiteDefault");
    constexpr float kWithoutBuff = 0.8f;  // of the gauge; the rest is room that the buff adds
    Need<Image>("Fill").Fill.amount = std::clamp(share, 0.f, buff ? kWithoutBuff : 1);
    SetActive("FillBuff", buff);
    Need<Image>("FillBuff").Fill.amount = std::clamp(share, 0.f, 1.f);
}

bool DialogStorage::CheckGroup(const Net::Static::ProductData& product) const {
    const auto holds = [&](const auto& types) { return Contains(types, product.ResourceType); };
    if (_storageType == StorageType::Silo || State == StorageState::All) return true;
    return State == StorageState::Product ? holds(kGoods) : holds(kTools);
}

void DialogStorage::DrawGoods() {
    auto goods = ProjectUtils::GetConsumsByStorage(ProjectUtils::StorageName(_storageType));
    std::erase_if(goods, [&](const auto& good) { return !CheckGroup(*ProjectUtils::GetProductDataById(good.Type)); });
    std::sort(goods.begin(), goods.end(), [](const auto& one, const auto& other) {
        return one.Amount != other.Amount ? one.Amount > other.Amount : one.Type < other.Type;
    });
    Object& content = Need("Goods").Need("Content");
    while (_elements.size() < goods.size()) _elements.push_back(Templates::Make("StorageCell", &content)->Get<StorageElement>());
    for (std::size_t i = 0; i < _elements.size(); ++i)
        if (i < goods.size())
            _elements[i]->Init(*ProjectUtils::GetProductDataById(goods[i].Type));
        else
            _elements[i]->Host().SetActive(false);
    SetActive("Empty", goods.empty());
}

void DialogStorage::ButtonUpgrade_Click() {
    if (!ProjectUtils::GetStorageUpgrade(MyFarm(), _storageType)) return;
    if (auto* dialog = DialogSystem::Get<DialogStorageExtend>())
        dialog->Activate(_storageType, Alive(this, [this](bool waits) { ShowWaiting(waits); }));
}

template Component& AddNamed<DialogStorage>(Object&);
