#include "game/sea/BoxCell.h"

#include <memory>

#include "engine/ui/Label.h"
#include "game/core/Factory.h"
#include "game/shop/DialogBuyItem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"

void BoxCell::Show(const ProjectUtils::Consum& price, bool filled) {
    _filled = filled;
    Object& cell = Host();
    cell.SetActive(true);
    cell.Need("Closed").SetActive(filled);
    cell.Need("Opened").SetActive(!filled);
    TextCount->Host().SetActive(!filled);
    if (!Take(price.Type, "BoxCell")) return;
    Icon->Host().SetActive(!filled);
    const std::int64_t have = std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(price.Type));
    TextCount->SetText(std::to_string(have) + "/" + std::to_string(price.Amount));
    TextCount->SetColors(ProjectUtils::IsEnough(price.Type, price.Amount) ? "submarineBoxOK" : "priceBad");
}

void BoxCell::Select(bool selected) { Host().Need("Selected").SetActive(selected); }

void BoxCell::OnClick() {
    if (!_filled) Click();
}
void BoxCell::OnShortTap() {
    if (!_filled) ProductCell::OnShortTap();
}

void AskForBox(const ProjectUtils::Consum& price, std::string_view ticket,
               Callback<BoxPayment, const ProjectUtils::Consums&> answer) {
    if (ProjectUtils::CheckIsCanBuy(price)) return answer(BoxPayment::Goods, {});
    const auto needed = ProjectUtils::NeededConsumsArray({price});
    ProjectUtils::Consums missing;
    for (const auto& [type, amount] : needed) missing.push_back({type, amount});
    // The window also says "not bought" when it closes after the choice of a ticket.
    const auto once = [answer = std::make_shared<decltype(answer)>(std::move(answer))](BoxPayment how, const auto& bought) {
        std::exchange(*answer, {})(how, bought);
    };
    const auto closed = [once, missing](DialogBuyItem::ConfirmResult result, std::int64_t) {
        const bool bought = result == DialogBuyItem::ConfirmResult::OK;
        once(bought ? BoxPayment::Bought : BoxPayment::None, bought ? missing : ProjectUtils::Consums{});
    };
    DialogBuyItem::Ticket offer;
    if (ProjectUtils::IsEnough(ticket, 1))
        offer = {std::string(ticket), [once] { once(BoxPayment::Ticket, ProjectUtils::Consums{}); }};
    DialogBuyItem::Ask(needed, closed, offer);
}

std::string IconToFillBox(const ProjectUtils::Consum& price, std::string_view ticket) {
    const bool helps = !ProjectUtils::CheckIsCanBuy(price) && ProjectUtils::IsEnough(ticket, 1);
    return helps ? ProjectUtils::GetProductIconById(ticket) : "icons/box";
}

template Component& AddNamed<BoxCell>(Object&);
