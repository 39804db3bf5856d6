#include "game/services/AnalyticsManager.h"
#include "game/ui/Notice.h"
#include "game/ui/WindowClass.h"

// The lock-pick is busy with another chest.
class DialogChestUnlockWarning final : public Notice {
 public:
    void OnEnable() override {
        Notice::OnEnable();
        AnalyticsManager::Events_Blocks(false);
    }
};

template Component& AddNamed<DialogChestUnlockWarning>(Object&);
