#include "game/campaign/levels/Markers.h"

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "game/core/DebugDraw.h"

namespace game {

REGISTER_COMPONENT(PointItem)
REGISTER_COMPONENT(PointLine)
REGISTER_COMPONENT(EditorPointItem)

static constexpr Color kYellow{1, 235 / 255.0f, 4 / 255.0f, 1};

static Color OwnerColor(PointOwner owner, float alpha) {
    switch (owner) {
    case PointOwner::Enemy: return {1, 0, 0, alpha};
    case PointOwner::Friend: return {0, 1, 0, alpha};
    case PointOwner::Neutral: return {1, 1, 1, alpha};
    case PointOwner::Player: return {kYellow.r, kYellow.g, kYellow.b, alpha};
    case PointOwner::PlayerCamera: return {0, 1, 1, alpha};
    default: return {0, 0, 0, 1};
    }
}

void Marker::DrawBall(float radius, Color color) const {
    for (const Vector3 axis : {transform->Right(), transform->Up(), transform->Forward()})
        DebugDraw::DrawLine(transform->Position() - radius * axis, transform->Position() + radius * axis,
                            color);
}

Color PointItem::GetOwnerColor() const {
    return OwnerColor(pointOwner, 0.5f);
}

Color PointItem::GetPointColor() const {
    switch (type) {
    case PointItemType::Create: return {1, 1, 1, 1};
    case PointItemType::Attack: return {1, 0, 0, 1};
    case PointItemType::Hide: return {0, 1, 0, 1};
    case PointItemType::Flee: return {0.5f, 0.5f, 0.5f, 1};
    case PointItemType::Patrol: return kYellow;
    case PointItemType::PlayerMovePath: return {0, 1, 1, 1};
    case PointItemType::CameraMovePath: return {0, 0, 0, 1};
    }
    engine::Log::Error("请为点设置颜色！");
    return {1, 0, 1, 1};
}

Color PointLine::GetColor() const {
    return OwnerColor(pointOwner, 1);
}

void PointLine::Draw() const {
    const SceneObject* last = nullptr;
    for (const SceneObject* point : object->Children()) {
        if (last) DebugDraw::DrawLine(last->transform->Position(), point->transform->Position(), GetColor());
        if (pointOwner == PointOwner::Player)
            DebugDraw::DrawRay(point->transform->Position(), point->transform->Forward(), {0, 0, 1, 1});
        last = point;
    }
}

} // namespace game
