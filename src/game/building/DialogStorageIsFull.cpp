#include "game/building/Buildings.h"
#include "game/building/DialogStorage.h"
#include "game/core/Factory.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Notice.h"
#include "game/ui/WindowClass.h"

// Says that the storage is full, and leads to its extension or to the market.
class DialogStorageIsFull final : public Notice {
 public:
    void Activate(StorageType storage) {
        DialogSystem::Close<DialogStorageIsFull>({}, true);
        _storageType = storage;
        const std::string name(Inventory::StorageName(storage));
        Need<Image>("Building").SetSprite(Objects::Factory::Instance().GetShopIcon(name));
        SetActive("ButtonSell", Own("market"));
        SetText("Message", [name] {
            return LocalizeManager::Get("storage.label", {{"type", LocalizeManager::Get("storage.full." + name)}});
        });
        Open();
        AnalyticsManager::Events_Blocks(storage == StorageType::Barn);
    }

    void Awake() override {
        OnClick("ButtonUpgrade", [this] { ButtonUpgrade_Click(); });
        OnClick("ButtonSell", [this] { ButtonSell_Click(); });
    }

 private:
    // The player's own building of that kind; null on a friend's farm, where only the friend's buildings exist.
    static Building* Own(std::string_view kind) {
        return Session::OnFriendFarm() ? nullptr : BuildingUtils::GetBuildingByType(kind);
    }

    // Looks for the broken building at each click, because it may have been repaired since.
    void ButtonUpgrade_Click() {
        const std::string name(Inventory::StorageName(_storageType));
        const Building* broken = Own(name + "_repair");
        if (broken && broken->Behavior) return broken->Behavior->Click();
        if (auto* dialog = DialogSystem::Get<DialogStorage>()) dialog->Activate(_storageType);
        Close();
    }
    void ButtonSell_Click() {
        Building* market = Own("market");
        if (!market || !market->Behavior) return;
        DialogSystem::CloseAll();
        market->Behavior->Activate();
        Close();
    }

    StorageType _storageType = StorageType::Barn;
};

void OpenStorageIsFull(StorageType storage) {
    if (auto* notice = DialogSystem::Get<DialogStorageIsFull>()) notice->Activate(storage);
}

template Component& AddNamed<DialogStorageIsFull>(Object&);
