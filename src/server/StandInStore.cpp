#include "server/StandInStore.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Json.h"

namespace Server {

namespace {

constexpr std::string_view kAccount = "storeAccount", kDevice = "storeDevice", kSale = "storeSale";

}  // namespace

struct StandInStore::Sale {
    AppStore::Purchase Purchase;
    std::string Buyer;
    bool Confirmed = false;

    friend void Describe(auto& f, Sale& r) { f("purchase", r.Purchase)("buyer", r.Buyer)("confirmed", r.Confirmed); }
};

std::string StandInStore::Answer(std::string_view what, std::string_view body) {
    AppStore::SignIn signIn;
    AppStore::Buy buy;
    AppStore::Purchase purchase;
    if (what == "signIn" && FromJson(body, signIn)) return ToJson(SignIn(signIn));
    if (what == "catalogue") return ToJson(Catalogue());
    if (what == "buy" && FromJson(body, buy)) return Buy(buy);
    if (what == "pending" && FromJson(body, buy)) return ToJson(Pending(buy));
    if (what == "confirm" && FromJson(body, purchase)) {
        Confirm(purchase);
        return "{}";
    }
    return {};
}

AppStore::Profile StandInStore::SignIn(const AppStore::SignIn& request) {
    AppStore::Profile profile{request.Id, request.Name};
    if (profile.Id.empty()) {
        profile.Id = _storage.Read(kDevice, request.Device);
        if (profile.Id.empty()) profile.Id = "a_" + SecureDigits(20);
    }
    if (profile.Name.empty()) profile.Name = _storage.Read(kAccount, profile.Id);
    if (profile.Name.empty())
        profile.Name = "Farmer " + profile.Id.substr(profile.Id.size() - std::min<std::size_t>(4, profile.Id.size()));
    _storage.Write({{kDevice, request.Device, profile.Id}, {kAccount, profile.Id, profile.Name}});
    return profile;
}

bool StandInStore::HasSignedIn(std::string_view id) const { return !id.empty() && !_storage.Read(kAccount, id).empty(); }

std::vector<AppStore::Article> StandInStore::Catalogue() const {
    std::vector<AppStore::Article> articles;
    const auto add = [&articles](const std::string& id, std::string_view title, std::int64_t amount) {
        if (id.empty() || std::any_of(articles.begin(), articles.end(), [&](const auto& one) { return one.Id == id; })) return;
        const double price = static_cast<double>(std::max<std::int64_t>(amount, 1)) - 0.01;
        articles.push_back(
            {id, std::string(title), "$" + std::to_string(std::max<std::int64_t>(amount, 1) - 1) + ".99", price, "USD"});
    };
    const auto& config = _content.Of({}).Config();
    for (const auto& pack : config.BankDatas)
        for (const auto& price : pack.Prices) add(price.StoreId.empty() ? pack.ProductId : price.StoreId, pack.Id, price.Amount);
    for (const auto& sale : config.SaleDatas)
        for (const auto& price : sale.Prices) add(price.StoreId.empty() ? sale.StoreId : price.StoreId, sale.Id, price.Amount);
    return articles;
}

std::string StandInStore::Buy(const AppStore::Buy& request) {
    const auto articles = Catalogue();
    if (std::none_of(articles.begin(), articles.end(), [&](const auto& one) { return one.Id == request.ProductId; })) return {};
    Sale sale;
    sale.Purchase = {"ORDER-" + SecureDigits(12), "com.plowmere.farm", request.ProductId, _clock.Now() * 1000, SecureDigits(32)};
    sale.Buyer = request.User.empty() ? request.Device : request.User;
    _storage.Write({{kSale, sale.Purchase.PurchaseToken, ToJson(sale)}});
    return ToJson(sale.Purchase);
}

std::vector<AppStore::Purchase> StandInStore::Pending(const AppStore::Buy& request) const {
    std::vector<AppStore::Purchase> pending;
    for (const std::string& token : _storage.Keys(kSale)) {
        Sale sale;
        FromJson(_storage.Read(kSale, token), sale);
        if (!sale.Confirmed && sale.Buyer == (request.User.empty() ? request.Device : request.User))
            pending.push_back(sale.Purchase);
    }
    return pending;
}

void StandInStore::Confirm(const AppStore::Purchase& purchase) {
    Sale sale;
    if (!FromJson(_storage.Read(kSale, purchase.PurchaseToken), sale)) return;
    sale.Confirmed = true;
    _storage.Write({{kSale, purchase.PurchaseToken, ToJson(sale)}});
}

}  // namespace Server
