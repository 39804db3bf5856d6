#include "game/shop/MultiStoreManager.h"

#include <algorithm>

#include "base/Json.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/events/ShopEvents.h"
#include "platform/AppStoreClient.h"

void MultiStoreManager::Init() {
    if (_inited || _asking) return;
    _asking = true;
    AppStoreClient::Send(*this, "catalogue", "{}", [this](const std::string& answer) {
        _asking = false;
        _inited = !answer.empty() && FromJson(answer, _articles);
        DebugX::Log(_inited ? "IAP Initialize: True" : "IAP Initialize: False");
        EventManager::TriggerEvent(E_IAPInitialized{_inited});
    });
}

const AppStore::Article* MultiStoreManager::GetSeparatePrice(const std::string& productId) const {
    const auto found = std::find_if(_articles.begin(), _articles.end(), [&](auto& article) { return article.Id == productId; });
    return found == _articles.end() ? nullptr : &*found;
}

std::string MultiStoreManager::GetPrice(const std::string& productId) const {
    const auto* article = GetSeparatePrice(productId);
    return article ? article->PriceText : "";
}
