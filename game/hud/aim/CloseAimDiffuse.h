// The reticle while the scope is closed. Its pieces fly apart after a shot, and come back.
#pragma once

#include <vector>

#include "engine/base/Curve.h"
#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

class CloseAimDiffuse : public Component {
  public:
    // Speed over time in seconds: first outwards, then back.
    Curve SpeedCurve{{0, 1}, {0.08f, 0.6f}, {0.12f, -0.35f}, {0.5f, -0.35f}};
    float CurveScale = 20;
    float MaxOffset = 80;
    std::vector<Ref<Image>> _Images; // if empty, all images below this node

    void Diffuse();
    void Reset();

    void OnCreated() override;
    void OnPhysicsStep() override;
    REFLECT(CloseAimDiffuse, Component, SpeedCurve, CurveScale, MaxOffset, _Images)

  private:
    struct Piece {
        RectTransform* rect;
        Vector2 direction, restPosition;
    };
    void SetOffset(float offset);
    std::vector<Piece> crosshairParts_;
    float _CurveTime = 0; // seconds since the shot
    float _CurOffset = 0; // how far the pieces are from their places now
    bool _IsAnim = false; // the pieces are moving
};

} // namespace game
