#pragma once

#include "engine/Routine.h"
#include "game/shop/ShopRules.h"
#include "game/ui/Dialog.h"

class HorizontalScroller;
class ShopItem;
struct E_ChangeTotalConsum;

// Everything that can be built, a tab for each sort. Opened for one kind it shows that one, which shakes to be seen.
class DialogShop final : public Dialog {
 public:
    void Activate(const Net::Static::BuildData* buildItem = nullptr);
    void TabSection_Click(ShopSection section);
    std::vector<ShopItem*> GetShopItems() const;  // those of the tab
    Object& TabBuildings() const { return Need("TabBuildings"); }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

 private:
    void Showed();
    void UpdateInfoShortcut();
    void UpdateTabs();
    void MakeCards(std::size_t count);
    Routine MakeCardsAhead();  // a few a frame, so that no tab has to wait for its own
    void OnSeasonUpdate();
    void ShowSeason();
    void OnMoney();
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);

    ShopSection _activeSection = ShopSection::BUILDINGS;
    int _new[5] = {};                     // by section
    std::vector<ShopItem*> _tabElements;  // made once, shown as needed
    const Net::Static::BuildData* _gotoBuildItem = nullptr;
    Ref<HorizontalScroller> _horizontalScroller;
};
