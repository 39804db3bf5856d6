#pragma once

#include <functional>
#include <string>

#include "base/Json.h"
#include "base/Owner.h"
#include "records/AppStore.h"

// The app store of this machine: its accounts and its purchases. Its stand-in runs beside the game server.
class AppStoreClient {
 public:
    // Where it answers: "http://127.0.0.1:8080/store".
    static void SetAddress(std::string address);

    // The account of the games service. Without `ask` only one that this device knows already is signed in; with it the player
    // gets an account when he has none yet. The answer comes in a later frame.
    static void SignIn(Owner& owner, bool ask, std::function<void(bool success, const AppStore::Profile&)> done);

    static void SignOut();  // this device forgets the account

    // Any other request; an empty answer is a refusal or no connection.
    static void Send(Owner& owner, const std::string& what, std::string body,
                     std::function<void(const std::string& answer)> done);
};
