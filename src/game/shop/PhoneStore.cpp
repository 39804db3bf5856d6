#include "game/shop/PhoneStore.h"

#include <algorithm>
#include <charconv>

#include "base/Format.h"
#include "base/Lookup.h"
#include "engine/Routine.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/map/Game.h"
#include "game/net/Operation.h"
#include "game/services/AnalyticsManager.h"
#include "game/shop/MultiStoreManager.h"
#include "platform/AppStoreClient.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "rules/LuckyCoin.h"
#include "rules/Timers.h"

// A paid purchase on its way to the game server.
struct PhoneStore::Sending {
    AppStore::Purchase Purchase;
    MultiPrice Price;
    double Dollars = 0;
    AnalyticsManager::LuckyCoin Coin;
    std::string CoinId;
    std::string Session;  // the login during which it was sent
    float Pause = 0;      // seconds between the last two attempts to reach the server
};

namespace {

// The id of the friend whose farm is on the screen. It is stored with the payment, so that this friend gets the goods even
// after a crash.
std::string FriendOnScreen() {
    const Global& global = *Global::Instance();
    return global.IsFriendFarm && global.FriendProfile ? std::to_string(global.FriendProfile->ShortUid) : "";
}
std::int64_t FriendOf(const AppStore::Purchase& purchase) {
    const std::string& payload = purchase.DeveloperPayload;
    std::int64_t seq = -1;
    std::from_chars(payload.data(), payload.data() + payload.size(), seq);
    return seq;
}

}  // namespace

void PhoneStore::Init(const std::string&) {
    _restore = true;
    if (!std::exchange(_asking, true)) StartRoutine(*this, AskForCatalogue());
}

// Asks the store for its products and prices until it answers: without prices nothing can be bought. Asks again at later
// logins, as there may be new products.
Routine PhoneStore::AskForCatalogue() {
    constexpr float kPause = 5, kLongestPause = 30;  // seconds
    for (float pause = kPause;; pause = std::min(pause * 2, kLongestPause)) {
        bool answered = false;
        AppStoreClient::Catalogue(*this, [this, &answered](const std::vector<AppStore::Article>& articles) {
            if (!articles.empty() || !AppStoreClient::IsThere()) _products.clear();
            for (const auto& article : articles)
                _products[article.Id] = {article, {article.Price, article.Currency, article.PriceText}};
            answered = true;
        });
        co_await Until([&answered] { return answered; });
        OnInited(!_products.empty());
        if (!_products.empty() || !AppStoreClient::IsThere()) break;
        co_await Seconds(pause);
    }
    _asking = false;
    if (!_products.empty()) DeliverPending();
}

const BaseStore::MultiPrice* PhoneStore::GetSeparatePrice(const std::string& productId) const {
    const auto found = _products.find(productId);
    return found == _products.end() ? nullptr : &found->second.Price;
}

bool PhoneStore::TryBuy(const std::string& productId) {
    const auto product = _products.find(productId);
    if (product == _products.end()) {
        DebugX::LogWarning("Try buy failed. Not purchasing product, either is not found or is not available for purchase.");
        return false;
    }
    _restore = false;
    const std::string whom = FriendOnScreen();
    AppStoreClient::Buy(*this, product->second.Article, whom, [this, productId, whom](auto purchase) {
        if (!purchase) return OnPuchaseFailed(productId);
        purchase->DeveloperPayload = whom;  // the store may return an earlier payment, for a friend who couldn't get the goods
        OnTransactionComplete(*purchase);
    });
    return true;
}

// Delivers earlier payments once the farm is on the screen, so that the player sees the goods arrive.
void PhoneStore::DeliverPending() {
    AppStoreClient::Pending(*this, [this, asked = Global::Instance()->SessionID()](const auto& purchases) {
        for (const auto& purchase : purchases) {
            const auto deliver = [](PhoneStore& store, AppStore::Purchase paid, std::string session) -> Routine {
                co_await Until([] { return bool(Game::Here()); });
                if (session == Global::Instance()->SessionID()) store.OnTransactionComplete(paid);
            };
            StartRoutine(*this, deliver(*this, purchase, asked));
        }
    });
}

void PhoneStore::OnTransactionComplete(const AppStore::Purchase& purchase) {
    const auto sending = std::make_shared<Sending>();
    sending->Purchase = purchase;
    if (const auto* price = GetSeparatePrice(purchase.ProductId)) sending->Price = *price;
    auto send = Alive(this, [this, sending] { SendPurchaseToServer(sending); });
    AnalyticsManager::Instance()->ConvertPrice(
        sending->Price.price, sending->Price.isoCurrency, "USD",
        [sending, send](double dollars) mutable { sending->Dollars = dollars, send(); }, send);
}

void PhoneStore::SendPurchaseToServer(const std::shared_ptr<Sending>& sending) {
    const AppStore::Purchase& purchase = sending->Purchase;
    const Farm farm = MyFarm();
    const auto& coin = LuckyCoinUtils::CoinOf(farm);
    // The coin counts if it is active now or was at the time of the payment. An open bank keeps it active past its end.
    const bool worked = LuckyCoinUtils::IsActivated(farm) || !ProjectUtils::IsExpired(coin.ExpirationTimer, purchase.PaidAt());
    if (worked && LuckyCoinUtils::Multiplies(farm, coin.Id, purchase.ProductId, purchase.PaidAt())) {
        sending->CoinId = coin.Id;
        sending->Coin = {true, Format("{0}", coin.Value), coin.CoinDataId, std::to_string(coin.ExpirationTimer.Duration)};
    }
    sending->Session = Global::Instance()->SessionID();
    SendOperation(Requests::PlayerPurchaseIAP{.Receipt = {purchase.PackageName, purchase.ProductId, purchase.PurchaseToken},
                                              .CoinOfLuckId = sending->CoinId,
                                              .ForSeq = FriendOf(purchase),
                                              .RealPrice = sending->Dollars * ProjectUtils::GetStoreMultiplier(),
                                              .Restore = _restore},
                  Alive(this, [this, sending] { Accepted(*sending); }),
                  Alive(this, [this, sending](const OpError* error) { Refused(sending, error ? error->Code : 0); }));
}

// If the server can't be reached, tries again after growing pauses: the payment is valid, and the goods follow when the server
// accepts it.
void PhoneStore::Refused(const std::shared_ptr<Sending>& sending, std::int32_t code) {
    DebugX::LogWarning("PurchaseIAPOperation error: " + std::to_string(code));
    if (code == AppStore::kDeliveredBefore) {
        if (sending->Pause > 0) return Accepted(*sending);  // an earlier attempt was accepted, but its answer got lost
        Confirm(sending->Purchase);
    }
    if (sending->Pause == 0) OnPuchaseFailed(sending->Purchase.ProductId);
    if (sending->Pause == 0 && code != AppStore::kDeliveredBefore) TellOfDelay(sending->Purchase.PurchaseToken);
    if (code != ErrorConsts::NETWORK_ERROR && code != ErrorConsts::NOT_EXECUTED) return;
    const auto again = [](PhoneStore& store, std::shared_ptr<Sending> unanswered, std::string session) -> Routine {
        co_await Seconds(unanswered->Pause = std::clamp(unanswered->Pause * 2, 5.f, 300.f));
        if (session == Global::Instance()->SessionID()) store.SendPurchaseToServer(unanswered);
    };
    StartRoutine(*this, again(*this, sending, Global::Instance()->SessionID()));
}

// Tells the player that a payment has to wait. Some can't be delivered for days and are sent at every start; then the player is
// told only once.
void PhoneStore::TellOfDelay(const std::string& token) const {
    const auto* data = DataStoreManager::Instance().Data();
    const bool isTold = data && Contains(data->LatePayments, token);
    if (!isTold) DataStoreManager::Remember([&](auto& data) { data.LatePayments.push_back(token); }, true);
    if (!isTold || !_restore) TellOfPurchase("store.late");
}

void PhoneStore::Confirm(const AppStore::Purchase& purchase) {
    DataStoreManager::Remember([&](auto& data) { std::erase(data.LatePayments, purchase.PurchaseToken); });
    AppStoreClient::Confirm(*this, purchase);
}

void PhoneStore::Accepted(Sending& sending) {
    DebugX::Log("<b>PurchasedProduct: " + sending.Purchase.ProductId + "</b>");
    Confirm(sending.Purchase);
    // The same payment was sent twice, as the player tried to buy again while it was waiting.
    if (!_delivered.insert(sending.Purchase.PurchaseToken).second) return;
    if (sending.Session != Global::Instance()->SessionID()) return;  // the farm loaded at the new login already has the goods
    // Another payment may have used the coin up since this one was sent.
    const auto& purchase = sending.Purchase;
    const bool withCoin = LuckyCoinUtils::Multiplies(MyFarm(), sending.CoinId, purchase.ProductId, purchase.PaidAt());
    if (!withCoin) sending.Coin = {};
    OnPuchaseComplete(purchase.ProductId, withCoin);
    Guarded("The report of a purchase", [&] { Report(sending); });
}

void PhoneStore::Report(const Sending& sending) const {
    auto* analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    const auto& purchase = sending.Purchase;
    const auto& [price, currency, text] = sending.Price;
    const auto& coin = sending.Coin;
    // The service checks the token with the store. Sharing it is safe now: its goods have been delivered, so nobody can use it
    // again.
    analytics->Attribution_Purchase(price, currency, purchase.PurchaseToken, purchase.ProductId, purchase.OrderId, coin);
    analytics->Events_Purchase(purchase.ProductId, price, sending.Dollars, currency, coin);
    analytics->Revenue_Purchase(price, currency, purchase.ProductId, purchase.OrderId);
}
