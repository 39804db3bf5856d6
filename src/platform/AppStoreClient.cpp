#include "platform/AppStoreClient.h"

#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {
std::string storeAddress;
std::string AccountFile() { return Files::Data("account.json"); }  // whom this device is signed in as

std::string Account() {
    AppStore::Profile known;
    FromJson(Files::Read(AccountFile()).value_or("{}"), known);
    return known.Id;
}

Routine Later(std::function<void()> call) {
    co_await NextFrame();
    call();
}
}  // namespace

void AppStoreClient::SetAddress(std::string address) { storeAddress = std::move(address); }

void AppStoreClient::Send(Owner& owner, const std::string& what, std::string body, std::function<void(const std::string&)> done) {
    Http::Send(owner,
               {.Url = storeAddress + "/" + what,
                .Headers = {{"Content-Type", "application/json"}},
                .Body = std::move(body),
                .Timeout = 30},
               [done = std::move(done)](const HttpAnswer& answer) { done(answer.Status == 200 ? answer.Body : ""); });
}

void AppStoreClient::SignIn(Owner& owner, bool ask, std::function<void(bool, const AppStore::Profile&)> done) {
    AppStore::Profile known;
    FromJson(Files::Read(AccountFile()).value_or("{}"), known);
    if (known.Id.empty() && !ask) {
        WriteEvent("store", "sign-in refused: no account on this device");
        StartRoutine(owner, Later([done = std::move(done)] { done(false, {}); }));
        return;
    }
    Send(owner, "signIn", ToJson(AppStore::SignIn{Device::Id(), known.Id, known.Name}),
         [done = std::move(done)](const std::string& answer) {
             AppStore::Profile profile;
             const bool success = !answer.empty() && FromJson(answer, profile) && !profile.Id.empty();
             WriteEvent("store", success ? "signed in as " + profile.Name : "sign-in failed");
             if (success) Files::Write(AccountFile(), ToJson(profile));
             done(success, profile);
         });
}

void AppStoreClient::Buy(Owner& owner, const std::string& productId, std::string payload,
                         std::function<void(std::optional<AppStore::Purchase>)> done) {
    WriteEvent("store", "buy " + productId);
    Send(owner, "buy", ToJson(AppStore::Buy{Account(), Device::Id(), productId, std::move(payload)}),
         [productId, done = std::move(done)](const std::string& answer) {
             AppStore::Purchase purchase;
             const bool paid = !answer.empty() && FromJson(answer, purchase) && !purchase.PurchaseToken.empty();
             WriteEvent("store", (paid ? "paid " : "not paid ") + productId);
             done(paid ? std::optional(purchase) : std::nullopt);
         });
}

void AppStoreClient::Pending(Owner& owner, std::function<void(std::vector<AppStore::Purchase>)> done) {
    Send(owner, "pending", ToJson(AppStore::Buy{Account(), Device::Id(), "", ""}),
         [done = std::move(done)](const std::string& answer) {
             std::vector<AppStore::Purchase> purchases;
             if (!answer.empty() && !FromJson(answer, purchases)) purchases.clear();
             done(std::move(purchases));
         });
}

void AppStoreClient::Confirm(Owner& owner, const AppStore::Purchase& purchase) {
    WriteEvent("store", "confirmed " + purchase.ProductId);
    Send(owner, "confirm", ToJson(purchase), [](const std::string&) {});
}

void AppStoreClient::SignOut() {
    Files::Remove(AccountFile());
    WriteEvent("store", "signed out");
}
