#include "game/hud/aim/CloseAimDiffuse.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(CloseAimDiffuse)

void CloseAimDiffuse::OnCreated() {
    if (_Images.empty()) _Images = object->AllBelow<Image>(true);
    for (const Ref<Image>& each : _Images)
        crosshairParts_.push_back({each->Rectangle(), Normalized(Vector2(each->transform->LocalPosition())),
                                   each->Rectangle()->AnchoredPosition()});
}

void CloseAimDiffuse::SetOffset(float offset) {
    _CurOffset = offset;
    for (const Piece& piece : crosshairParts_)
        piece.rect->SetAnchoredPosition(piece.restPosition + piece.direction * offset);
}

void CloseAimDiffuse::Diffuse() {
    _CurveTime = 0;
    _IsAnim = true;
}

void CloseAimDiffuse::Reset() {
    _IsAnim = false;
    SetOffset(0);
}

void CloseAimDiffuse::OnPhysicsStep() {
    if (!_IsAnim) return;
    _CurveTime += Time::fixedStep;
    SetOffset(std::min(_CurOffset + SpeedCurve.At(_CurveTime) * CurveScale, MaxOffset));
    if (_CurOffset <= 0) Reset();
}

} // namespace game
