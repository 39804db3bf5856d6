#pragma once

inline namespace Engine {

// The clocks of the current frame, in seconds since the program started. They stand still during a frame.
struct Time {
    static double Now();          // game time: slows, stops and speeds up with Scale
    static float Delta();         // game time since the last frame
    static double UnscaledNow();  // the same without Scale
    static float UnscaledDelta();
    static double RealNow();  // read anew at every call
    static int FrameCount();
    // What moves on the map does so in every other frame: nobody sees the difference. As all of it moves in the same frames,
    // those between need no drawing.
    static bool IsBeat();
    static constexpr float kBeat = 0.039f;  // seconds; two frames are hardly ever shorter

    static float Scale;
};

}  // namespace Engine
