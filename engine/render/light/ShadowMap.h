// What the sun sees of the place that a camera looks at: a wide view gets the environment's box, a scope a
// narrow one along its line, in which the shadows are as fine as it magnifies. What stands still is drawn
// when the box or something in it has changed; what moves is drawn over a copy of that in each frame. Both
// boxes have a picture of their own, so that opening and closing a scope costs no drawing of what was there
// already.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/render/DrawList.h"
#include "engine/render/pictures/RenderTexture.h"

namespace engine {

class Camera;
class Environment;
class Renderer;

class ShadowMap {
  public:
    using Drawing = std::function<void(DrawList&)>;

    // `still` and `moving` throw shadows. `stamp` changes when the still ones do. False when there is no
    // shadow at all.
    bool Draw(const Camera& camera, const Environment& environment, int pixels, uint64_t stamp,
              const std::vector<Renderer*>& still, const std::vector<Renderer*>& moving, const Drawing& draw);

    RenderTexture& Picture() { return box_->now; }
    const Matrix4& FromWorld() const { return fromWorld_; } // to texture coordinates and depth
    float Grain() const { return box_->plan.grain; }        // metres that a pixel stands for, at the far end
    int64_t usedInFrame = -1;

    struct Plan {
        Matrix4 toClip{0};
        int width = 0, height = 0;
        float grain = 0;
    };

  private:
    struct Area {
        int left, bottom, right, top;
    };
    struct Box {
        RenderTexture still{1, 1, 1, RenderTexture::Format::Depth},
            now{1, 1, 1, RenderTexture::Format::Depth};
        Plan plan;
        uint64_t stamp = 0;
        std::vector<Area> dirty; // where something that moves was drawn
    };
    Area On(const Bounds& bounds) const; // of the picture
    void Copy(const Area& area);         // of what stands still

    Box wide_, scope_;
    Box* box_ = &wide_; // the one that is looked at
    Matrix4 fromWorld_{1};
    float fieldOfView_ = -1; // of the last frame
    float nearest_ = 0;      // metres to the animal that was seen last
};

} // namespace engine
