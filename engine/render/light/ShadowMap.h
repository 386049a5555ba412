// The shadow map of one camera. For a wide view, it covers the environment's square. For a scope, it covers a
// narrow box along the line of sight, so that the shadows stay sharp at any magnification. Each box has its
// own textures, so that opening and closing the scope doesn't draw them again.
//
// Objects that stand still have a map of their own, which is only drawn again when one of them or the box has
// changed. In each frame, the moving objects are drawn over a copy of that map.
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

    // Draws the shadows of both lists. `stillRenderersHash` must change whenever something in
    // `stillRenderers` does. Returns false if there are no shadows in the box.
    bool Draw(const Camera& camera, const Environment& environment, int mapSize, uint64_t stillRenderersHash,
              const std::vector<Renderer*>& stillRenderers, const std::vector<Renderer*>& movingRenderers,
              const Drawing& paintList);

    RenderTexture& Picture() { return currentBox_->combinedMap; }
    const Matrix4& WorldToMap() const { return worldToMap_; } // to texture coordinates and depth
    // Returns the size of a pixel in metres, at the far end.
    float PixelSize() const { return currentBox_->layout.pixelSize; }
    int64_t usedInFrame = -1;

    struct Layout { // which part of the world a map covers, and its size in pixels
        Matrix4 toClip{0};
        int width = 0, height = 0;
        float pixelSize = 0;
    };

  private:
    struct Area {
        int left, bottom, right, top;
    };
    struct Box {
        // `stillMap` has the shadows of the still objects, `combinedMap` those of all objects.
        RenderTexture stillMap{1, 1, 1, RenderTexture::Format::Depth},
            combinedMap{1, 1, 1, RenderTexture::Format::Depth};
        Layout layout;
        uint64_t stillRenderersHash = 0;
        std::vector<Area> movingAreas; // where moving objects were drawn last
    };
    Area MapAreaOf(const Bounds& bounds) const; // the part of the map that the bounds cover
    void CopyStillMap(const Area& area);        // to `combinedMap`

    Box wideBox_, scopeBox_; // for wide views, and for the view through a scope
    Box* currentBox_ = &wideBox_;
    Matrix4 worldToMap_{1};
    float lastFieldOfView_ = -1; // of the camera, at the last `Draw`; -1 = none yet
    float animalDistance_ = 0;   // metres to the nearest animal, when one was last in view
};

} // namespace engine
