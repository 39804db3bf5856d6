#pragma once

#include "game/ui/Dialog.h"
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
    void ShowWaiting(bool waits);  // shows on the button that the server is being asked
    void DrawGoods();

    StorageState State = StorageState::All;
    StorageType _storageType = StorageType::Barn;
};

// Sells more room for the barn or the silo.
class DialogStorageExtend final : public Dialog {
 public:
    // `updateWaitResponse` is called with true when the server is asked, and with false when it has answered.
    void Activate(StorageType storage, Callback<bool> updateWaitResponse);

    void Awake() override;

 private:
    void Redraw();
    void Click();

    StorageType _storageType = StorageType::Barn;
    Callback<bool> _updateWaitResponse;
    bool _waitResponse = false;
};
