// Draws a line between two moving objects. Its textures are repeated, not stretched.
#pragma once

#include "engine/render/effects/LineRenderer.h"
#include "game/core/Common.h"

namespace game {

class LineRendererHelper : public Component {
  public:
    MaybeRef<Transform> startTrans, endTrans;
    float MainTextureLength = 1, NoiseTextureLength = 1; // repetitions per metre
    Vector4 Length{1}; // repetitions of both textures, along and across the line
    void SetWidth(float startWidth, float endWidth);

    void OnUpdate() override;

    REFLECT(LineRendererHelper, Component, startTrans, endTrans, MainTextureLength, NoiseTextureLength,
            Length)
};

} // namespace game
