#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"

// Tells why adverts interrupt, and how they end.
class DialogIntersticialAdInfo final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonOk", [this] { Close(); });
    }
    bool CanBackClose() override { return false; }
};

template Component& AddNamed<DialogIntersticialAdInfo>(Object&);
