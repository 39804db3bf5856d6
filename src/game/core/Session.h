#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "base/Vector.h"
#include "game/core/LocalUser.h"

namespace Net::AuthResponse {
struct AuthResponse;
struct Player;
}  // namespace Net::AuthResponse
namespace Net::Static {
struct Static;
}

// The player's identity and records, and the state of the login. Part of Global.
struct Session {
    enum class LoginEngine { Store = 0, Facebook, GuestID };

    std::shared_ptr<Net::AuthResponse::AuthResponse> FullData;  // Player is the one whose farm is on the screen
    std::shared_ptr<const Net::Static::Static> Static;
    std::shared_ptr<Net::AuthResponse::Player> MyProfile;  // always the player's own record
    std::shared_ptr<Net::AuthResponse::Player> FriendProfile;
    std::int64_t MyProfileTime = 0;

    LocalUser localUser;
    LoginEngine EnterEngine = LoginEngine::Store;
    const std::string& UserID() const { return localUser.id; }
    const std::string& UserName() const { return localUser.username; }

    bool IsLoggedIn = false;         // the game knows with which account to log in
    bool IsAuth = false;             // the server has accepted the login
    bool IsFriendFarm = false;       // the farm on the screen is a friend's
    bool IsGoToFriendFarm = false;   // where the scene "Transit" leads: true: to a friend, false: home
    std::optional<Vec2> LeftHomeAt;  // where the camera was on the player's own farm, before the visit
    bool IsNeedReset = false;        // the game must restart; nothing is asked of the server until it does
    bool IsLoadingFinish = false;    // the farm is loaded, but the story may still be on the screen
    bool IsStoryFinish = false;
    bool IsEnteredNow = false, GPAuthConfirm = false;  // set when the player asks to sign in to the store; nothing reads them
    std::int64_t ServerRestartsAt = 0;                 // the time that the server has announced; 0: none

    // Short forms for the running game.
    static bool OnFriendFarm();
    static bool NeedsReset();
    static const std::shared_ptr<const Net::Static::Static>& Config();
    static const std::shared_ptr<Net::AuthResponse::Player>& Mine();

    const std::string& SessionID();  // ten digits; a new one after ClearSession
    // Completes the id: the server accepts it only with this secret.
    const std::string& SessionSecret() const { return _sessionSecret; }
    void ClearSession() { _sessionId.clear(); }

 private:
    std::string _sessionId, _sessionSecret;
};
