#pragma once

#include <string>

inline namespace Engine {

// What the game was asked for when it was started: "--until" is Until, and so on. `play --help` tells what each is for.
struct Options {
    bool Offscreen = false, Step = false, SkipIntro = false, Guide = false, Help = false;
    std::string Until, Shot, Start, Play;
    double Timeout = 0;  // seconds; 0: none
    double Speed = 1;
    std::string Data;           // "": the user's data folder
    std::string Date;           // "": today
    std::string Language;       // "": as the player chose
    std::string Server;         // "": the one inside the game
    int Width = 0, Height = 0;  // --size; 0: the usual

    // For development: "local" plays against a server on this machine, "port:8080", "uid:…" and "name:…" (any case).
    bool Local = false;
    std::string Port, Uid, Name;

    // What this run was started with.
    static Options& Current();
    // Reads the words after the program's name. On a mistake `error` says in one line what is wrong with which word.
    static Options Parse(int count, const char* const* words, std::string& error);
    static std::string Usage();
};

}  // namespace Engine
