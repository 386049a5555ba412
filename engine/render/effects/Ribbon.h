// A band along a line of points that always faces the camera. Lines and trails are drawn with it.
#pragma once

#include <vector>

#include "engine/render/DrawList.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class Ribbon {
  public:
    struct Point {
        Vector3 position;
        float width;
        Color color;
    };
    // The points are in the world. The texture is stretched over the whole length.
    void Draw(DrawList& list, const std::vector<Point>& points, const Material& material);

  private:
    MeshBuffers buffers_;
};

} // namespace engine
