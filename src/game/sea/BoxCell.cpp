#include "game/sea/BoxCell.h"

#include "base/StringUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Inventory.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"

void BoxCell::Show(const Consum& price, bool filled) {
    _filled = filled;
    Object& cell = Host();
    cell.SetActive(true);
    cell.Need("Closed").SetActive(filled);
    cell.Need("Opened").SetActive(!filled);
    TextCount->Host().SetActive(!filled);
    if (!Take(price.Type, "BoxCell")) return;
    Icon->Host().SetActive(!filled);
    const std::int64_t have = std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(price.Type));
    TextCount->SetText(StringUtils::PrettyBigNumber(have) + "/" + StringUtils::PrettyBigNumber(price.Amount));
    TextCount->SetColors(ProjectUtils::IsEnough(price.Type, price.Amount) ? "amountGood" : "amountBad");
}

void BoxCell::Select(bool selected) { Host().Need("Selected").SetActive(selected); }

void BoxCell::OnClick() {
    if (!_filled) Click();
}
void BoxCell::OnShortTap() {
    if (!_filled) ProductCell::OnShortTap();
}

void ShowFilling(Object& button, const Consum& price, std::string_view ticket) {
    const bool covered = ProjectUtils::CheckIsCanBuy(price), helps = !covered && ProjectUtils::IsEnough(ticket, 1);
    UIUtils::ShowReady(button, covered);
    button.Need<Image>("Icon").SetSprite(helps ? ProjectUtils::GetProductIconById(ticket) : "icons/box");
}

template Component& AddNamed<BoxCell>(Object&);
