// The frame's clocks. Scaled time stands still while the scale is 0; real time never does.
#pragma once

#include <cstdint>
#include <functional>

namespace engine {

struct Time {
    static inline float dt = 0;     // seconds of this frame in scaled time
    static inline float realDt = 0; // the same in real time
    static inline double time = 0;  // scaled seconds since the start
    static inline double realTime = 0;
    // Real seconds that `realTime` lacks, because the machine slept or a frame took too long.
    static inline double missed = 0;
    // Real seconds since the start, including missed ones. Use it for the age of data from a server, which
    // may change while this machine sleeps.
    static double WithMissed() { return realTime + missed; }
    static inline int64_t frame = 0;

    static inline float scale = 1;         // not negative; a change takes effect in the next frame
    static inline float fixedStep = 0.02f; // seconds per physics step

    // In seconds. Summed frame times have rounding errors, so a wait may end this much too early.
    static constexpr double kSlack = 1e-5;

    // True in tests and in runs at a speed other than 1, where each frame has a fixed length. Nothing may
    // then take more or fewer frames because the device is slow.
    static inline bool simulated = true;

    // Returns the seconds since 1970 (UTC) by the device's clock. In a run that is faster or slower than real
    // time, this clock advances with the game.
    static double UnixNow();
    // Replaces the clock of `UnixNow` for tests and simulated runs. An empty function restores it.
    static void SetUnixClock(std::function<double()> clock);
};

} // namespace engine
