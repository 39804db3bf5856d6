#pragma once

#include <string>

inline namespace Engine {

// The game's command line options: "--until" is Until, and so on. `./play --help` explains them.
struct Options {
    bool Offscreen = false, Step = false, SkipIntro = false, Guide = false, Help = false;
    std::string Until, Shot, Start, Play;
    double Timeout = 0;  // seconds; 0: none
    double Speed = 1;
    std::string Data;           // "": the user's data folder
    std::string Date;           // "": today
    std::string Language;       // "": as the player chose
    std::string Server;         // "": the one in ProjectData.json, or else the one inside the game
    int Width = 0, Height = 0;  // --size; 0: the default

    // For development, words without dashes: "local" (play on a server on this machine), "port:8080", "uid:…" and "name:…".
    bool Local = false;
    std::string Port, Uid, Name;

    // What this run was started with.
    static Options& Current();
    // `words` are those after the program's name. `error` gets one line that names the wrong word; it is empty if all is well.
    static Options Parse(int count, const char* const* words, std::string& error);
    static std::string Usage();
};

}  // namespace Engine
