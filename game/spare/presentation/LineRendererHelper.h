// Draws a line between two moving objects. Its textures are repeated, not stretched.
#pragma once

#include "engine/render/effects/LineRenderer.h"
#include "game/core/Common.h"

namespace game {

class LineRendererHelper : public Component {
  public:
    MaybeRef<Transform> startTrans, endTrans;
    float MainTextureLength = 1, NoiseTextureLength = 1; // repetitions per metre
    // Repetitions along and across the line, of the main texture (x, y) and the noise texture (z, w). x and z
    // are calculated from the line's length.
    Vector4 Length{1};
    void SetWidth(float startWidth, float endWidth);

    void OnUpdate() override;

    REFLECT(LineRendererHelper, Component, startTrans, endTrans, MainTextureLength, NoiseTextureLength,
            Length)
};

} // namespace game
