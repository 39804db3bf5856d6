#include "game/market/OfferElement.h"

#include "base/Json.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/Inventory.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/GameUI.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"

// The price is red while the player can't pay it.
void OfferElement::OnEnable() { EventManager::AddListener<E_ChangeMainConsum, &OfferElement::ShowPrice>(this, WhileShown); }
void OfferElement::ShowPrice() { UIUtils::ShowPrice(Host().Need("PriceBar"), _price); }

void OfferElement::Show(const Net::AuthResponse::Consum& goods, const Net::AuthResponse::Consum& price, Look look) {
    if (!Equal(goods, _goods) || !Equal(price, _price)) ForgetPress();
    _goods = goods, _price = price;
    _product = ProjectUtils::GetProductDataById(goods.Type);
    Icon->SetSprite(ProjectUtils::GetProductIconById(goods.Type));
    TextCount->SetText("x" + std::to_string(goods.Amount));
    ShowPrice();
    Host().Need("PriceBar").SetActive(look == Look::Offered || look == Look::Waiting);
    Host().Need("SellBar").SetActive(look == Look::Sold);
    Host().Need("Lock").SetActive(look == Look::Locked);
    Effect->Factor = look == Look::Offered ? 0 : 1;
}

void OfferElement::Tell(const std::string& text) const { GameUI::Tell(Host().Rect->OnScreen().Center(), text); }

Vec3 OfferElement::Place() const { return {Host().Rect->OnScreen().Center(), 0}; }

void OfferElement::OnShortTap() {
    if (auto* panel = PanelSystem::Get<PanelProductDescription>(); panel && _product)
        panel->OpenWithDescription(*Host().Rect, *_product);
}
