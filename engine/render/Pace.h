// How finely the scene is drawn where the processor draws it and can't keep up: first edges lose their extra
// samples, then the picture gets a little smaller and is enlarged. Windows and texts stay as they are.
#pragma once

#include <array>
#include <vector>

namespace engine {

class Pace {
  public:
    struct Fineness {
        float size = 1;             // share of the width and height
        bool hasSmoothEdges = true; // several samples a pixel, where a camera asks for them
    };
    // A scope's view with smooth edges takes much longer than others, and has its own.
    Fineness Of(bool smooth) const;
    // A frame of that kind was drawn in that time. Only what goes on for a while changes anything.
    void Note(bool smooth, double milliseconds);

  private:
    struct View {
        int step = 0;
        double usual = 0; // milliseconds
        int calm = 0;     // times that the next finer step seemed within reach
        int patience = 4; // such times before it is tried
        bool hasRisen = false;
        std::vector<double> frames;
    };
    // Edges that aren't smooth have nothing to lose.
    std::array<View, 2> views_{View{.step = 1}, View{}};
};

} // namespace engine
