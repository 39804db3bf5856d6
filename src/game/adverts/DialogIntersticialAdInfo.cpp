#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"

// Explains why adverts interrupt the game, and how to get rid of them.
class DialogIntersticialAdInfo final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonOk", [this] { Close(); });
    }
    bool CanBackClose() override { return false; }
};

template Component& AddNamed<DialogIntersticialAdInfo>(Object&);
