// The frame's clocks. Scaled time stands still while the scale is 0; real time never does.
#pragma once

#include <cstdint>
#include <functional>

namespace engine {

struct Time {
    static inline float dt = 0;     // seconds of this frame in scaled time
    static inline float realDt = 0; // and in real time
    static inline double time = 0;  // since the start, as of this frame
    static inline double realTime = 0;
    static inline double missed = 0; // real seconds beside it: the machine slept, or a frame took too long
    // Since the start, also what passed in a sleep: how old something is that others may have changed.
    static double WithMissed() { return realTime + missed; }
    static inline int64_t frame = 0;

    static inline float scale = 1;         // 0 and more; a change acts from the next frame
    static inline float fixedStep = 0.02f; // seconds of a physics step

    // Sums of frame times fall a little short: what is due within it is due now.
    static constexpr double kSlack = 1e-5;

    // Frames are counted, not timed: a run by script or a test. Then nothing may take more or fewer of them
    // because the device is slow.
    static inline bool simulated = true;

    // The device's clock: seconds since 1970, UTC. In a run that is faster than real time it keeps step with
    // the game.
    static double UnixNow();
    // For tests and simulated runs; an empty function gives back the device's own clock.
    static void SetUnixClock(std::function<double()> clock);
};

} // namespace engine
