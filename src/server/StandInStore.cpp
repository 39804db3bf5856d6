#include "server/StandInStore.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Json.h"
#include "records/static/Shop.h"
#include "rules/Purchases.h"
#include "server/Schema.h"

namespace Server {

namespace {

// Kinds of entries: an account's name, an account's token, and the account that was last used on a device.
constexpr std::string_view kAccount = "storeAccount", kToken = "storeToken", kDevice = "storeDevice";

// $1 is the account, $2 the device: guests keep what they have paid for when they sign in on the same device.
constexpr std::string_view kPending = "SELECT data FROM sale WHERE buyer IN ($1, $2) AND confirmed = 0 ORDER BY token";

}  // namespace

std::string StandInStore::Answer(std::string_view what, std::string_view body) {
    AppStore::SignIn signIn;
    AppStore::Buy buy;
    AppStore::Purchase purchase;
    std::string answer;
    SqlTransaction transaction(_sql);
    if (what == "signIn" && FromJson(body, signIn)) answer = ToJson(SignIn(signIn));
    if (what == "catalogue") answer = ToJson(Catalogue());
    if (what == "buy" && FromJson(body, buy)) answer = Buy(buy);
    if (what == "pending" && FromJson(body, buy)) answer = ToJson(Pending(buy));
    if (what == "confirm" && FromJson(body, purchase)) answer = Confirm(purchase);
    transaction.Commit();
    return answer;
}

AppStore::Profile StandInStore::SignIn(const AppStore::SignIn& request) {
    AppStore::Profile profile{request.Id, request.Name, {}};
    if (profile.Id.empty()) {
        profile.Id = ReadEntry(_sql, kDevice, request.Device);
        if (profile.Id.empty()) profile.Id = "a_" + SecureDigits(20);
    }
    if (profile.Name.empty()) profile.Name = ReadEntry(_sql, kAccount, profile.Id);
    if (profile.Name.empty())
        profile.Name = "Farmer " + profile.Id.substr(profile.Id.size() - std::min<std::size_t>(4, profile.Id.size()));
    WriteEntry(_sql, kDevice, request.Device, profile.Id);
    WriteEntry(_sql, kAccount, profile.Id, profile.Name);
    profile.Token = ReadEntry(_sql, kToken, profile.Id);
    if (profile.Token.empty()) WriteEntry(_sql, kToken, profile.Id, profile.Token = SecureDigits(32));
    return profile;
}

bool StandInStore::Vouches(std::string_view id, std::string_view token) const {
    return !id.empty() && !token.empty() && ReadEntry(_sql, kToken, id) == token;
}

std::vector<AppStore::Article> StandInStore::Catalogue() const {
    std::vector<AppStore::Article> articles;
    const auto add = [&articles](const auto& article, std::string_view title) {
        const std::string id = SaleUtils::GetStoreId(article);
        if (id.empty() || std::any_of(articles.begin(), articles.end(), [&](const auto& one) { return one.Id == id; })) return;
        const std::int64_t amount = std::max<std::int64_t>(Purchases::PriceOf(article)->Amount, 1);
        articles.push_back(
            {id, std::string(title), "$" + std::to_string(amount - 1) + ".99", static_cast<double>(amount) - 0.01, "USD"});
    };
    // The store has one price for each id. If everybody can buy an article, that is everybody's price.
    auto groups = _content.Groups();
    groups.insert(groups.begin(), std::string(Content::kEverybody));
    for (const std::string& group : groups) {
        const auto& config = _content.Of(group).Config();
        for (const auto& pack : config.BankDatas) add(pack, "payments." + pack.Type + "." + pack.Id);
        for (const auto& sale : config.SaleDatas) add(sale, "sales." + sale.Id);
    }
    return articles;
}

std::optional<AppStore::Purchase> StandInStore::Find(std::string_view token) const {
    AppStore::Purchase purchase;
    const auto found = _sql.Query("SELECT data FROM sale WHERE token = $1", {token});
    if (found.empty() || !FromJson(found[0].Text(0), purchase)) return {};
    return purchase;
}

std::string StandInStore::Buy(const AppStore::Buy& request) {
    // A player who has paid for this article but not received it doesn't pay again.
    for (const AppStore::Purchase& paid : Pending(request))
        if (paid.ProductId == request.ProductId) return ToJson(paid);
    const auto articles = Catalogue();
    if (std::none_of(articles.begin(), articles.end(), [&](const auto& one) { return one.Id == request.ProductId; })) return {};
    const AppStore::Purchase purchase{
        "ORDER-" + SecureDigits(12), std::string(AppStore::kPackage), request.ProductId, _clock.Now() * 1000, SecureDigits(32),
        request.DeveloperPayload};
    _sql.Do("INSERT INTO sale (token, buyer, confirmed, data) VALUES ($1, $2, 0, $3)",
            {purchase.PurchaseToken, request.User.empty() ? request.Device : request.User, ToJson(purchase)});
    return ToJson(purchase);
}

std::vector<AppStore::Purchase> StandInStore::Pending(const AppStore::Buy& request) const {
    std::vector<AppStore::Purchase> pending;
    for (const SqlRow& sale : _sql.Query(kPending, {request.User.empty() ? request.Device : request.User, request.Device}))
        FromJson(sale.Text(0), pending.emplace_back());
    return pending;
}

std::string StandInStore::Confirm(const AppStore::Purchase& purchase) {
    _sql.Do("UPDATE sale SET confirmed = 1 WHERE token = $1", {purchase.PurchaseToken});
    return "{}";
}

}  // namespace Server
