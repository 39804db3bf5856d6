#include "platform/AppStoreClient.h"

#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {
std::string storeAddress;
std::string AccountFile() { return Files::Data("account.json"); }  // whom this device is signed in as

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

void AppStoreClient::SignOut() {
    Files::Remove(AccountFile());
    WriteEvent("store", "signed out");
}
