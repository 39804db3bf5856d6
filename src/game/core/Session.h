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

// Who plays, with which records, and how far the login has come. Part of Global.
struct Session {
    enum class LoginEngine { Store = 0, Facebook, GuestID };

    std::shared_ptr<Net::AuthResponse::AuthResponse> FullData;  // Player is the one whose farm is on the screen
    std::shared_ptr<const Net::Static::Static> Static;
    std::shared_ptr<Net::AuthResponse::Player> MyProfile;  // always the own
    std::shared_ptr<Net::AuthResponse::Player> FriendProfile;
    std::int64_t MyProfileTime = 0;

    LocalUser localUser;
    LoginEngine EnterEngine = LoginEngine::Store;
    const std::string& UserID() const { return localUser.id; }
    const std::string& UserName() const { return localUser.username; }

    bool IsLoggedIn = false;         // an identity is chosen
    bool IsAuth = false;             // the login reply is in force
    bool IsFriendFarm = false;       // the farm on the screen is a friend's
    bool IsGoToFriendFarm = false;   // where the scene "Transit" leads: there, or home
    std::optional<Vec2> LeftHomeAt;  // what the player saw last of his own farm
    bool IsNeedReset = false;        // the game must restart; nothing is asked of the server until it does
    bool IsLoadingFinish = false;    // the farm is loaded and waits behind the story
    bool IsStoryFinish = false;
    bool IsEnteredNow = false;
    bool GPAuthConfirm = false;
    std::int64_t ServerRestartsAt = 0;  // as it has told; each farm on the screen counts down to it

    // The same, of the running game: what nearly every feature asks.
    static bool OnFriendFarm();
    static bool NeedsReset();
    static const std::shared_ptr<const Net::Static::Static>& Config();
    static const std::shared_ptr<Net::AuthResponse::Player>& Mine();

    const std::string& SessionID();                                      // ten digits; made anew after ClearSession
    const std::string& SessionSecret() const { return _sessionSecret; }  // made with it: nobody could guess both
    void ClearSession() { _sessionId.clear(); }

 private:
    std::string _sessionId, _sessionSecret;
};
