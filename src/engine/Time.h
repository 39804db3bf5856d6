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

    static float Scale;
};

}  // namespace Engine
