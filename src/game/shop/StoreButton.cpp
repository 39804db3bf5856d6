#include "game/shop/StoreButton.h"

#include "base/Lookup.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/account/SignIn.h"
#include "game/core/EventManager.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/ShopEvents.h"
#include "game/shop/MultiStoreManager.h"
#include "game/ui/WindowClass.h"

void StoreButton::Awake() {
    Host().Get<Button>()->OnClick.Listen(*this, [this] { Buy(); });
}

void StoreButton::OnEnable() {
    EventManager::AddListener<E_IAPInitialized, &StoreButton::Redraw>(this);
    EventManager::AddListener<E_IAPPurchaseBlock, &StoreButton::Redraw>(this);
    EventManager::AddListener<E_IAPPurchaseUnblock, &StoreButton::Redraw>(this);
    Redraw();
}

void StoreButton::Sell(std::string productId, std::string textKey) {
    _productId = std::move(productId);
    _textKey = std::move(textKey);
    Redraw();
}

void StoreButton::SetAvailable(bool available) {
    _available = available;
    Redraw();
}

bool StoreButton::HasPrice() const { return !MultiStoreManager::Instance()->GetPrice(_productId).empty(); }

void StoreButton::Redraw() {
    const auto& store = *MultiStoreManager::Instance();
    const bool ready = _available && store.BlockedContent.empty();
    Host().Get<Button>()->Interactable = ready;
    Host().Get<UIEffect>()->Factor = ready ? 0 : 1;
    const bool waits = Contains(store.BlockedContent, _productId);
    Host().Need("Text").SetActive(!waits);
    Host().Need("WaitResponse").SetActive(waits);
    if (_productId.empty()) return;
    if (!store.IsInited()) return Host().Need<Label>("Text").SetText("---");
    Host().Need<Label>("Text").SetText([price = store.GetPrice(_productId), key = _textKey] {
        if (price.empty()) return LocalizeManager::Get("login.need");
        return key.empty() ? price : LocalizeManager::Get(key, {{"price", price}});
    });
}

void StoreButton::Buy() {
    auto& store = *MultiStoreManager::Instance();
    if (HasPrice())
        store.TryBuy(_productId, Host().WorldPosition());
    else if (!store.IsInited())
        TellOfPurchase(store.WhyClosed());
    else
        StartReloginGP("gp.authorization.forbuy.confirm", false);
}

template Component& AddNamed<StoreButton>(Object&);
