#include "game/land/SprinkleBehaviour.h"

#include "game/core/GameFarm.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/SelectorBuild.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowClass.h"
#include "rules/Growth.h"

class SprinkleView final : public ViewAddon {
 public:
    // Shows or hides the area that the sprinkler waters.
    void AreaSetVisible(bool visible) {
        if (!visible) return _area ? _area->Hide() : void();
        if (!_area) _area = SelectorBuild::Make(&Host());
        const int radius = GrowthUtils::GetSprinkleRadius(MyFarm());
        _area->Init(2 * radius, 2 * radius);  // each time, because a move changes the colour of everything at the building
        const float reach = IsometricUtils::kTileHeight * float(radius);
        _area->Host().SetPosition(IsometricUtils::CartesianToIsometric(-reach, reach));
    }

 private:
    Ref<SelectorBuild> _area;
};

template Component& AddNamed<SprinkleView>(Object&);

void SprinkleBehaviour::Activate() {
    Windows::CloseAll();
    OpenActions();
    AreaSetVisible(true);
    const PanelSystem* panels = PanelSystem::Here();
    Panel* opened = panels && !panels->Showed().empty() ? static_cast<Panel*>(panels->Showed().back().Get()) : nullptr;
    if (!opened) return AreaSetVisible(false);
    const auto hide = [this, panel = Ref(opened)] {
        AreaSetVisible(false);
        panel->OnHide.Forget(*this);
        panel->OnSilentHide.Forget(*this);
    };
    opened->OnHide.Listen(*this, hide);
    opened->OnSilentHide.Listen(*this, hide);
}

void SprinkleBehaviour::AreaSetVisible(bool visible) {
    if (auto* sprinkler = View().Get<SprinkleView>()) sprinkler->AreaSetVisible(visible);
}
