// Lowers the quality of the scene when the software renderer can't keep up: first turns off smooth edges,
// then draws the scene at a lower resolution and scales it up. The UI keeps its quality.
#pragma once

#include <array>
#include <vector>

namespace engine {

class Pace {
  public:
    struct Fineness {
        float size = 1;             // fraction of the full width and height
        bool hasSmoothEdges = true; // whether cameras may have several samples per pixel
    };
    // `smooth`: whether the view asks for smooth edges, as a scope does. Such views take much longer, so
    // their quality is chosen separately.
    Fineness Of(bool smooth) const;
    // Reports how long a frame took. The quality changes only if frames are slow or fast for a while.
    void AddFrame(bool smooth, double milliseconds);

  private:
    struct View {
        int step = 0;          // 0 is the finest
        double median = 0;     // median of the last measurement in milliseconds; 0 before the first one
        int calm = 0;          // measurements in a row that would have allowed the next finer step
        int patience = 4;      // the finer step is tried when `calm` reaches this
        bool hasRisen = false; // whether the last change was to a finer step
        std::vector<double> frames;
    };
    // First for views without smooth edges, then for views with them. Those without start at step 1, because
    // step 0 only adds smooth edges.
    std::array<View, 2> views_{View{.step = 1}, View{}};
};

} // namespace engine
