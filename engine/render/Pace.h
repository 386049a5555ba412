// Lowers the quality of the scene when the software renderer can't keep up: first turns off smooth edges,
// then draws the scene at a lower resolution and scales it up. The UI keeps its quality.
#pragma once

#include <array>
#include <vector>

namespace engine {

class Pace {
  public:
    struct Fineness {
        float scale = 1;            // fraction of the full width and height
        bool hasSmoothEdges = true; // whether cameras may have several samples per pixel
    };
    // `wantsSmoothEdges`: whether the view asks for smooth edges, as a scope does. Such views take much
    // longer, so their quality is chosen separately.
    Fineness FinenessOf(bool wantsSmoothEdges) const;
    // Reports how long a frame took. The quality changes only if frames are slow or fast for a while.
    void AddFrame(bool wantsSmoothEdges, double milliseconds);

  private:
    struct View {
        int qualityStep = 0;              // 0 is the finest
        double medianMilliseconds = 0;    // of the last measurement; 0 before the first one
        int fastMeasurements = 0;         // measurements in a row that would have allowed the next finer step
        int requiredFastMeasurements = 4; // the finer step is tried when `fastMeasurements` reaches this
        bool wasLastChangeFiner = false;  // whether the last change was to a finer step
        std::vector<double> frameMilliseconds;
    };
    // First for views without smooth edges, then for views with them. Those without start at step 1, because
    // step 0 only adds smooth edges.
    std::array<View, 2> viewQualities_{View{.qualityStep = 1}, View{}};
};

} // namespace engine
