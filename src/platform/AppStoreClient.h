#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Json.h"
#include "base/Owner.h"
#include "records/AppStore.h"

// The app store of this machine: its accounts and its purchases. Its stand-in runs beside the game server.
class AppStoreClient {
 public:
    // Where it answers: "http://127.0.0.1:8080/store".
    static void SetAddress(std::string address);
    static bool IsThere();  // false once it turned out that there is none for this game server's players

    // The account of the games service. Without `ask` only one that this device knows already is signed in; with it the player
    // gets an account when he has none yet. The answer comes in a later frame.
    static void SignIn(Owner& owner, bool ask, std::function<void(bool success, const AppStore::Profile&)> done);

    // That account, whoever is known here.
    static void SignIn(Owner& owner, const AppStore::SignIn& who,
                       std::function<void(bool success, const AppStore::Profile&)> done);
    // What the game server asks for from an account: of the last that was signed in.
    static const std::string& Token();

    static bool IsSignedIn();  // this device has an account, even when the store cannot be reached
    static void SignOut();     // this device forgets it

    static void Catalogue(Owner& owner, std::function<void(const std::vector<AppStore::Article>&)> done);  // empty: no store
    // Asks the player to pay; nothing when he does not, or when it is not known whether he did: then Pending tells it later.
    // The payload comes back with the purchase.
    static void Buy(Owner& owner, const AppStore::Article& article, std::string payload,
                    std::function<void(std::optional<AppStore::Purchase>)> done);
    // What was paid on this device and not confirmed, because the game was closed before the goods were handed over.
    static void Pending(Owner& owner, std::function<void(std::vector<AppStore::Purchase>)> done);
    static void Confirm(Owner& owner, const AppStore::Purchase& purchase);

    // Any other request; an empty answer is a refusal or no connection.
    static void Send(Owner& owner, const std::string& what, std::string body,
                     std::function<void(const std::string& answer)> done);
};
