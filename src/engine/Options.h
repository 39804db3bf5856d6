#pragma once

#include <string>

inline namespace Engine {

// What the game was asked for when it was started.
struct Options {
    bool Offscreen = false;     // --offscreen: draw into memory, no display needed, no sound
    std::string Until;          // --until NAME: end once that moment is reached
    double Timeout = 0;         // --timeout SECONDS: end with status 1 when it is not reached in time; 0: wait for ever
    std::string Shot;           // --shot FILE.png: save the picture at the end
    std::string Data;           // --data DIR: where the game keeps its files; "": the user's data folder
    double Speed = 1;           // --speed N: the clocks of game and embedded server run N times as fast
    bool Step = false;          // --step: time passes only while an action is played
    std::string Date;           // --date 2027-03-01: "": today
    std::string Language;       // --language en: "": as the player chose
    int Width = 0, Height = 0;  // --size WxH
    std::string Server;         // --server ADDRESS: "": the server inside the game
    std::string Start;          // --start NAME: how a new farm begins, see content/starts; "": at the very beginning
    std::string Play;           // --play FILE: actions to play, "-" for standard input
    bool SkipIntro = false;     // --skip-intro: straight to the farm, without logo, story, tutorial and talk
    bool Guide = false;         // --guide: with tutorial and talk all the same
    bool Help = false;          // --help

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
