// A band along a line of points that turns its broad side to whoever looks: what lines and trails are drawn
// with.
#pragma once

#include <vector>

#include "engine/render/DrawList.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class Ribbon {
  public:
    struct Point {
        Vector3 at;
        float width;
        Color color;
    };
    // In the world. The texture runs along it once.
    void Draw(DrawList& list, const std::vector<Point>& points, const Material& material);

  private:
    MeshBuffers buffers_;
};

} // namespace engine
