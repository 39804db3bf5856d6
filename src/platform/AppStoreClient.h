#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Json.h"
#include "base/Owner.h"
#include "records/AppStore.h"

// The app store of this device: accounts and purchases. Its stand-in is a part of the game server (server/StandInStore.h).
class AppStoreClient {
 public:
    // The address of the store: "http://127.0.0.1:8080/store".
    static void SetAddress(std::string address);
    static bool IsThere();  // false once the game server has answered that players have no store there

    // Signs in with the account that this device knows. If there is none, it creates one if `ask` is true, and fails otherwise.
    // `done` is called after this function has returned.
    static void SignIn(Owner& owner, bool ask, std::function<void(bool success, const AppStore::Profile&)> done);

    // Signs in as `who`, even if this device knows another account.
    static void SignIn(Owner& owner, const AppStore::SignIn& who,
                       std::function<void(bool success, const AppStore::Profile&)> done);
    // The proof of the last sign-in, which the game server asks for.
    static const std::string& Token();

    static bool IsSignedIn();  // this device has an account, even if the store cannot be reached
    static void SignOut();     // this device forgets the account

    // The list is empty if there is no store.
    static void Catalogue(Owner& owner, std::function<void(const std::vector<AppStore::Article>&)> done);
    // Asks the player to pay. `done` gets nothing if the player doesn't pay, or if the reply got lost: then Pending finds the
    // purchase later. `payload` comes back with the purchase.
    static void Buy(Owner& owner, const AppStore::Article& article, std::string payload,
                    std::function<void(std::optional<AppStore::Purchase>)> done);
    // Purchases on this device that were paid but not confirmed, because the game was closed before it delivered the goods.
    static void Pending(Owner& owner, std::function<void(std::vector<AppStore::Purchase>)> done);
    static void Confirm(Owner& owner, const AppStore::Purchase& purchase);

    // Any other request. The answer is empty if it was refused or there is no connection.
    static void Send(Owner& owner, const std::string& what, std::string body,
                     std::function<void(const std::string& answer)> done);
};
