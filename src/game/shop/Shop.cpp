#include "game/shop/Shop.h"

#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/shop/DialogBuyItem.h"
#include "game/shop/DialogShop.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"

void StartShops() {
    GoTo::Shop = [](const Net::Static::BuildData& kind) {
        if (auto* shop = DialogSystem::Get<DialogShop>()) shop->Activate(&kind);
    };
    UIUtils::BuyItemWindow = [](const Consums& missing, std::function<void(bool)> answer, UIUtils::Ticket ticket,
                                std::function<bool()> useful) {
        Global::Amounts needed;
        for (const auto& one : missing) needed[one.Type] += one.Amount;
        const auto told = [answer = std::move(answer)](DialogBuyItem::ConfirmResult result, std::int64_t) {
            if (answer) answer(result == DialogBuyItem::ConfirmResult::OK);
        };
        DialogBuyItem::Ask(std::move(needed), told, std::move(ticket), nullptr, std::move(useful));
    };
}
