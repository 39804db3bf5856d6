#pragma once

#include "game/ui/Dialog.h"
#include "records/Consum.h"
#include "rules/Inventory.h"

namespace Net::Static {
struct ProductData;
}

// Shows what is in the barn or the silo, and how full it is.
class DialogStorage final : public Dialog {
 public:
    enum class StorageState : int { All = 0, Product, Tools };

    void Activate(StorageType storage);
    void ActivateBarn() { Activate(StorageType::Barn); }
    void ActivateSilo() { Activate(StorageType::Silo); }
    void Redraw();

    void Awake() override;
    void OnEnable() override;

 private:
    bool CheckGroup(const Net::Static::ProductData& product) const;  // whether it belongs on the chosen tab
    void ButtonUpgrade_Click();
    void ShowWaiting();  // shows on the button whether the server is being asked for this storage
    void DrawGoods();

    StorageState State = StorageState::All;
    StorageType _storageType = StorageType::Barn;
};

// Sells more room for the barn or the silo.
class DialogStorageExtend final : public Dialog {
 public:
    static bool IsWaiting(StorageType storage);  // whether the server is being asked to extend it

    // `updateWaitResponse` is called when that changes. Does nothing while the server is being asked.
    void Activate(StorageType storage, Callback<> updateWaitResponse);

    void Awake() override;
    void OnEnable() override;

 private:
    void Redraw();
    void ShowReady();  // what is missing, and whether nothing is
    void OnGoods();
    void Click();

    StorageType _storageType = StorageType::Barn;
    Consums _price;
    Callback<> _updateWaitResponse;
};
