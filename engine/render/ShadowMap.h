// What the sun sees of a box around a point. What stands still is drawn when the box or something in it has
// changed; what moves is drawn over a copy of that in each frame.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/render/DrawList.h"
#include "engine/render/RenderTexture.h"

namespace engine {

class Environment;
class Renderer;

class ShadowMap {
  public:
    using Drawing = std::function<void(DrawList&)>;

    // `still` and `moving` throw shadows. `stamp` changes when the still ones do.
    void Draw(const Environment& environment, int pixels, uint64_t stamp, const std::vector<Renderer*>& still,
              const std::vector<Renderer*>& moving, const Drawing& draw);

    RenderTexture& Picture() { return now_; }
    const Matrix4& FromWorld() const { return fromWorld_; } // to texture coordinates and depth
    int64_t usedInFrame = -1;

  private:
    struct Area {
        int left, bottom, right, top;
    };
    Area On(const Bounds& bounds) const; // of the picture
    void Copy(const Area& area);         // of what stands still

    RenderTexture still_{1, 1, 1, RenderTexture::Format::Depth}, now_{1, 1, 1, RenderTexture::Format::Depth};
    Matrix4 toClip_{0}, fromWorld_{1};
    uint64_t stamp_ = 0;
    std::vector<Area> dirty_; // where something that moves was drawn
};

} // namespace engine
