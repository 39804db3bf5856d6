#include "platform/AppStoreClient.h"

#include <algorithm>

#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Routine.h"
#include "platform/EventFile.h"
#include "platform/PaymentSheet.h"

namespace {
std::string storeAddress, token;
bool isThere = true;
std::string AccountFile() { return Files::Data("account.json"); }  // the account that this device is signed in with

std::string Account() {
    AppStore::Profile known;
    FromJson(Files::Read(AccountFile()).value_or("{}"), known);
    return known.Id;
}

Routine Later(std::function<void()> call) {
    co_await NextFrame();
    call();
}

void Ask(Owner& owner, const std::string& what, std::string body, std::function<void(const HttpAnswer&)> done) {
    Http::Send(owner,
               {.Url = storeAddress + "/" + what,
                .Headers = {{"Content-Type", "application/json"}},
                .Body = std::move(body),
                .Timeout = 30},
               [done = std::move(done)](const HttpAnswer& answer) {
                   if (answer.Status > 0 && answer.Status < 500) isThere = answer.Status != 404;
                   done(answer);
               });
}
std::string TextOf(const HttpAnswer& answer) { return answer.Status == 200 ? answer.Body : ""; }

constexpr int kForEver = -1;  // as a number of tries

// Repeats a request until it is answered. For requests about money: the store does nothing twice if one is repeated.
Routine SendUntilAnswered(Owner& owner, std::string what, std::string body, int tries,
                          std::function<void(const std::string&)> done) {
    constexpr float kPause = 1, kLongestPause = 300;  // seconds
    std::optional<HttpAnswer> answer;
    for (float pause = kPause;; pause = std::min(pause * 2, kLongestPause)) {
        answer.reset();
        Ask(owner, what, body, [&answer](const HttpAnswer& one) { answer = one; });
        co_await Until([&answer] { return answer.has_value(); });
        const bool isLost = answer->NoAnswer() || answer->Status >= 500;
        if (!isLost || --tries == 0) break;
        co_await Seconds(pause);
    }
    done(TextOf(*answer));
}
}  // namespace

void AppStoreClient::SetAddress(std::string address) {
    if (address != storeAddress) isThere = true;  // until this server answers otherwise
    storeAddress = std::move(address);
}

bool AppStoreClient::IsThere() { return isThere; }

void AppStoreClient::Send(Owner& owner, const std::string& what, std::string body, std::function<void(const std::string&)> done) {
    Ask(owner, what, std::move(body), [done = std::move(done)](const HttpAnswer& answer) { done(TextOf(answer)); });
}

void AppStoreClient::SignIn(Owner& owner, bool ask, std::function<void(bool, const AppStore::Profile&)> done) {
    AppStore::Profile known;
    FromJson(Files::Read(AccountFile()).value_or("{}"), known);
    if (known.Id.empty() && !ask) {
        WriteEvent("store", "sign-in refused: no account on this device");
        StartRoutine(owner, Later([done = std::move(done)] { done(false, {}); }));
        return;
    }
    token = known.Token;  // used as long as the store has not answered
    SignIn(owner, {Device::Id(), known.Id, known.Name}, [done = std::move(done)](bool success, const AppStore::Profile& profile) {
        WriteEvent("store", success ? "signed in as " + profile.Name : "sign-in failed");
        if (success) Files::Write(AccountFile(), ToJson(profile));
        done(success, profile);
    });
}

void AppStoreClient::SignIn(Owner& owner, const AppStore::SignIn& who, std::function<void(bool, const AppStore::Profile&)> done) {
    Send(owner, "signIn", ToJson(who), [done = std::move(done)](const std::string& answer) {
        AppStore::Profile profile;
        const bool success = !answer.empty() && FromJson(answer, profile) && !profile.Id.empty();
        if (success) token = profile.Token;
        done(success, profile);
    });
}

const std::string& AppStoreClient::Token() { return token; }

void AppStoreClient::Catalogue(Owner& owner, std::function<void(const std::vector<AppStore::Article>&)> done) {
    Send(owner, "catalogue", "{}", [done = std::move(done)](const std::string& answer) {
        std::vector<AppStore::Article> articles;
        if (!answer.empty() && !FromJson(answer, articles)) articles.clear();
        done(articles);
    });
}

void AppStoreClient::Buy(Owner& owner, const AppStore::Article& article, std::string payload,
                         std::function<void(std::optional<AppStore::Purchase>)> done) {
    const std::string id = article.Id;
    const auto pay = [owner = Ref(&owner), id, payload = std::move(payload), done = std::move(done)](bool pays) {
        if (!owner) return;
        WriteEvent("store", (pays ? "buy " : "cancelled ") + id);
        if (!pays) return done({});
        const auto answered = [id, done](const std::string& answer) {
            AppStore::Purchase purchase;
            const bool paid = !answer.empty() && FromJson(answer, purchase) && !purchase.PurchaseToken.empty();
            WriteEvent("store", (paid ? "paid " : "not paid ") + id);
            done(paid ? std::optional(purchase) : std::nullopt);
        };
        constexpr int kTries = 2;  // not for ever, because the player waits for it
        StartRoutine(*owner, SendUntilAnswered(*owner, "buy", ToJson(AppStore::Buy{Account(), Device::Id(), id, payload}), kTries,
                                               answered));
    };
    StartRoutine(owner, Later([article, pay] { AskToPay(article, pay); }));
}

void AppStoreClient::Pending(Owner& owner, std::function<void(std::vector<AppStore::Purchase>)> done) {
    const auto answered = [done = std::move(done)](const std::string& answer) {
        std::vector<AppStore::Purchase> purchases;
        if (!answer.empty() && !FromJson(answer, purchases)) purchases.clear();
        done(std::move(purchases));
    };
    StartRoutine(owner,
                 SendUntilAnswered(owner, "pending", ToJson(AppStore::Buy{Account(), Device::Id(), "", ""}), kForEver, answered));
}

void AppStoreClient::Confirm(Owner& owner, const AppStore::Purchase& purchase) {
    WriteEvent("store", "confirmed " + purchase.ProductId);
    StartRoutine(owner, SendUntilAnswered(owner, "confirm", ToJson(purchase), kForEver, [](const std::string&) {}));
}

bool AppStoreClient::IsSignedIn() { return !Account().empty(); }

void AppStoreClient::SignOut() {
    Files::Remove(AccountFile());
    token.clear();
    WriteEvent("store", "signed out");
}
