#pragma once

#include <cstdint>
#include <string>

#include "base/RawJson.h"

enum class ELanguage : int;

// Start, login, application and settings.
// Asks whether a newer game is there; E_AppUpdateResponse follows in every case.
struct E_AppUpdateCheck {};
struct E_AppUpdateResponse {};
// An identity to log in with is chosen.
struct E_LoginEngineAuth {};
// The store has signed the player in.
struct E_GPGAuthOK {};
// The login reply is in force.
struct E_ServerAuthOK {};
struct E_FullDataLoaded {};
// A configuration is held; once a login.
struct E_StaticDataLoaded {};
// The server's day has turned and its counters are reset.
struct E_StartNewDayOnline {};
struct E_ApplicationOnFocus {};
// As the server pushed it; ServerEventManager makes the SE_ events of it.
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
