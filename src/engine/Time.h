#pragma once

inline namespace Engine {

// The clocks of the current frame, in seconds since the program started. They stand still during a frame.
struct Time {
    static double Now();          // game time: slows, stops and speeds up with Scale
    static float Delta();         // game time since the last frame
    static double UnscaledNow();  // the same without Scale
    static float UnscaledDelta();
    static double RealNow();  // the time now, not that of the frame
    static int FrameCount();
    // True in every second frame at the usual 50 frames per second. Figures, particles and endless tweens on the map
    // move only in these frames, so that nothing has to be drawn in between.
    static bool IsHalfRateFrame();
    static constexpr float kHalfRateSeconds = 0.039f;  // seconds; a little less than two frames

    static float Scale;
};

}  // namespace Engine
