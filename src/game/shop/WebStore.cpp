#include "game/shop/WebStore.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Json.h"
#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/net/Operation.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/LuckyCoin.h"
#include "rules/Purchases.h"

namespace {

using Record = WebStore::Record;

std::string Text(const Record& record, std::string_view key) { return ValueOf(record, std::string(key)).AsText().value_or(""); }

// A payment on its way to the server: the page's own record of the purchase, and what the game adds to it.
struct Paid {
    const Record& Purchase;
    std::string Coin;
    std::int64_t Friend;
    bool Restore;
};
void SendYa(const Paid& paid, Callback<> done, Failure failed) {
    SendOperation(Requests::PlayerPurchaseYAIAP{{ToJson(paid.Purchase)}, paid.Coin, paid.Friend, paid.Restore}, std::move(done),
                  std::move(failed));
}
void SendFb(const Paid& paid, Callback<> done, Failure failed) {
    SendOperation(Requests::PlayerPurchaseFBIAP{Text(paid.Purchase, "signedRequest"), paid.Coin, paid.Friend, "", paid.Restore},
                  std::move(done), std::move(failed));
}
void SendConnector(const Paid& paid, Callback<> done, Failure failed) {
    SendOperation(Requests::PlayerPurchaseConnector{{ToJson(paid.Purchase)}, paid.Coin, paid.Friend}, std::move(done),
                  std::move(failed));
}

}  // namespace

struct WebStore::Host {
    std::string_view Name;
    // Keys in the page's catalogue. No Id: the page has no catalogue and sells at the prices of our configuration.
    std::string_view Id, Price, Currency, PriceText;
    std::string_view Bought;  // key of the product's id in a purchase
    void (*Send)(const Paid& paid, Callback<> done, Failure failed);
};

namespace {

constexpr WebStore::Host kHosts[] = {
    {"ya", "id", "priceValue", "priceCurrencyCode", "", "productID", SendYa},
    {"fb", "productID", "priceAmount", "priceCurrencyCode", "", "developerPayload", SendFb},
    {"connector", "productId", "price", "currency", "textPrice", "productId", SendConnector},
    {"ok", "", "", "", "", "productID", SendConnector},
};

}  // namespace

WebStore::WebStore(std::string_view host) : _host(*std::ranges::find(kHosts, host, &Host::Name)) {}

void WebStore::Init(const std::string& catalogue) {
    _restore = true;
    const bool sellsByOurPrices = _host.Id.empty();
    if (catalogue.empty() && !sellsByOurPrices) return;
    _products.clear();
    if (sellsByOurPrices) {
        const auto sell = [this](const auto& article) {
            if (const auto* price = Purchases::PriceOf(article))
                _products[SaleUtils::GetStoreId(article)] = {double(price->Amount), "OK", std::to_string(price->Amount) + " OK"};
        };
        std::ranges::for_each(MyFarm().config.BankDatas, sell);
        std::ranges::for_each(MyFarm().config.SaleDatas, sell);
        return OnInited(true);
    }
    std::vector<Record> articles;
    if (!FromJson(catalogue, articles)) articles.clear();
    for (const Record& article : articles) {
        MultiPrice price{ValueOf(article, std::string(_host.Price)).AsNumber().value_or(0), Text(article, _host.Currency),
                         Text(article, _host.PriceText)};
        if (price.platformPrice.empty())
            price.platformPrice = Format("{0} {1}", MathUtils::TrueMathRound(price.price, 2), price.isoCurrency);
        _products[Text(article, _host.Id)] = price;
    }
    OnInited(!_products.empty());
}

const BaseStore::MultiPrice* WebStore::GetSeparatePrice(const std::string& productId) const {
    const auto found = _products.find(productId);
    return found == _products.end() ? nullptr : &found->second;
}

// Only notes the product: the page itself asks for the money and then calls TryBuyComplete.
bool WebStore::TryBuy(const std::string& productId) {
    if (!GetSeparatePrice(productId)) return false;
    _restore = false;
    _buying = productId;
    return true;
}

void WebStore::TryBuyComplete(const std::string& data) {
    Record answer, purchase;
    if (FromJson(data, answer)) purchase = answer;
    // One of the pages nests the purchase in another object and names the product beside it.
    if (const auto inner = answer.find("purchase"); inner != answer.end() && FromJson(inner->second.Text, purchase)) {
        Record product;
        FromJson(ValueOf(answer, std::string("product")).Text, product);
        purchase[std::string(_host.Bought)] = ValueOf(product, std::string(_host.Id));
    }
    CompletePurchase(purchase);
}

void WebStore::ProccessPurchased(const std::string& data) {
    std::vector<Record> purchases;
    if (!FromJson(data, purchases) && !FromJson(data, purchases.emplace_back())) return;
    _restore = true;
    for (const Record& purchase : purchases) CompletePurchase(purchase);
}

void WebStore::CompletePurchase(const Record& purchase) {
    const std::string id = Text(purchase, _host.Bought);
    if (id.empty()) return OnPuchaseFailed(std::exchange(_buying, ""));
    const Farm farm = MyFarm();
    const Global& global = *Global::Instance();
    const bool lucky = LuckyCoinUtils::IsEnableBonusFromLuckyCoin(farm, id);
    const Paid paid{purchase, lucky ? LuckyCoinUtils::CoinOf(farm).Id : "",
                    global.IsFriendFarm && global.FriendProfile ? global.FriendProfile->ShortUid : -1, _restore};
    _host.Send(paid, Alive(this, [this, id, lucky] { OnPuchaseComplete(id, lucky); }),
               Alive(this, [this, id] { OnPuchaseFailed(id); }));
}
