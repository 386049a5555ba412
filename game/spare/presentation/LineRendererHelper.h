// A beam between two things that move, whose picture isn't stretched by its length.
#pragma once

#include "engine/render/effects/LineRenderer.h"
#include "game/core/Common.h"

namespace game {

class LineRendererHelper : public engine::Component {
  public:
    MaybeRef<Transform> startTrans, endTrans;
    float MainTextureLength = 1, NoiseTextureLength = 1; // pictures a metre
    Vector4 Length{1};                                   // how often each is shown, along and across
    void SetWidth(float startWidth, float endWidth);

    void OnUpdate() override;

    REFLECT(LineRendererHelper, Component, startTrans, endTrans, MainTextureLength, NoiseTextureLength,
            Length)
};

} // namespace game
