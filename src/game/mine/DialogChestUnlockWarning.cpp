#include "game/services/AnalyticsManager.h"
#include "game/ui/Notice.h"
#include "game/ui/WindowClass.h"

// Tells the player that the lock of another chest is being picked already.
class DialogChestUnlockWarning final : public Notice {
 public:
    void OnEnable() override {
        Notice::OnEnable();
        AnalyticsManager::Events_Blocks(false);
    }
};

template Component& AddNamed<DialogChestUnlockWarning>(Object&);
