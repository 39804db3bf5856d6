#pragma once

#include "engine/draw/Sprite.h"
#include "game/ui/BaseElement.h"
#include "records/Consum.h"

namespace Net::Static {
struct BuildData;
struct Static;
}  // namespace Net::Static

// The shop's card for one kind of building: its price and how many the player has, or why it can't be bought.
class ShopItem final : public BaseElement {
 public:
    // Returns whether it can be bought now.
    bool Init(const Net::Static::BuildData& kind);
    bool Redraw();
    void ShowPriceColor();  // after a change of coins or rubies
    const Net::Static::BuildData* InitedBuild() const { return _data; }

    static void ShowInMiddle(Image& icon, Sprite sprite);

    void OnShortTap() override;

 private:
    enum class Deal { None, Price, Stored, Season };

    void InitOnCreate() override;
    void NewFlagUpdate();
    void Show(Deal deal, std::string_view count = {}, std::string_view info = {});
    void SetLocked(bool locked);
    void ShowSitePrices(const Consums& prices);  // the goods that its construction site will need
    void ButtonBuyItem_Click();
    void ButtonGoToBuilding_Click();

    const Net::Static::BuildData* _data = nullptr;
    std::shared_ptr<const Net::Static::Static> _static;  // keeps _data alive
    std::string _currency;
    std::int64_t _price = 0;
    bool _isNew = false, _isShowTooltip = false, _locked = false;
};
