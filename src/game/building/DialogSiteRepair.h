#pragma once

#include "game/ui/Dialog.h"
#include "records/Consum.h"

class Building;
namespace Net::Static {
struct BuildData;
}

// Asks for the materials that turn a finished site into its building.
class DialogSiteRepair final : public Dialog {
 public:
    // Calls one of the two, once: `callbackEnd` with the price when the player agrees to pay it, or at once when there is
    // nothing to pay; `callbackFailEnd` in all other cases.
    void Activate(Building& build, Callback<const Consums&> callbackEnd, Callback<> callbackFailEnd);
    void Repair();

    void Awake() override;
    void OnEnable() override;
    void Hide(Callback<> hidden) override;

 private:
    void SilentlyHidden() override;
    void Answer(bool finish);
    void Refresh();

    const Net::Static::BuildData* _newBuildData = nullptr;
    Consums _removePrice;
    Callback<const Consums&> _callbackEnd;
    Callback<> _callbackFailEnd;
};
