#pragma once

#include <cstdint>
#include <string>

#include "base/RawJson.h"

enum class ELanguage : int;

// Start, login, application and settings.

// Asks whether there is a newer version of the game. E_AppUpdateResponse always follows.
struct E_AppUpdateCheck {};
struct E_AppUpdateResponse {};
// The game knows with which account to log in.
struct E_LoginEngineAuth {};
// The store has signed the player in.
struct E_GPGAuthOK {};
// The server has accepted the login.
struct E_ServerAuthOK {};
struct E_FullDataLoaded {};
// The configuration is loaded. Raised once per login.
struct E_StaticDataLoaded {};
// A new day has begun on the server, and its daily counters are reset.
struct E_StartNewDayOnline {};
struct E_ApplicationOnFocus {};
// A message from the server, as it arrived. ServerEventManager turns it into one of the SE_ events.
struct E_ServerEvent {
    std::string Type;
    RawJson Data;
};
struct E_CameraScreenResolutionUpdate {};
// Sound, music or vibration was switched.
struct E_ChangeOptions {};
struct E_LocalizeChange {
    ELanguage Language;
};
struct E_NameChange {};
// A custom value of the player has changed.
struct E_ChangeCustoms {
    std::string CustomId;
};
