#pragma once

#include "engine/Routine.h"
#include "game/shop/ShopRules.h"
#include "game/ui/Dialog.h"

class HorizontalScroller;
class ShopItem;
struct E_ChangeTotalConsum;

// The shop: everything that can be built, in tabs. When it is opened for one kind of building, it scrolls to that card and
// shakes it.
class DialogShop final : public Dialog {
 public:
    void Activate(const Net::Static::BuildData* buildItem = nullptr);
    void TabSection_Click(ShopSection section);
    std::vector<ShopItem*> GetShopItems() const;  // the cards of the open tab
    Object& TabBuildings() const { return Need("TabBuildings"); }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

 private:
    void Showed();
    void UpdateInfoShortcut();
    void UpdateTabs();
    void MakeCards(std::size_t count);
    Routine MakeCardsAhead();  // creates a few cards per frame, so that tabs open without delay
    void OnSeasonUpdate();
    void ShowSeason();
    void OnMoney();
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);

    ShopSection _activeSection = ShopSection::BUILDINGS;
    int _new[5] = {};                     // the number on each tab's badge, by ShopSection
    std::vector<ShopItem*> _tabElements;  // all cards; each tab reuses them
    const Net::Static::BuildData* _gotoBuildItem = nullptr;
    Ref<HorizontalScroller> _horizontalScroller;
};
