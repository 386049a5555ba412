#include "game/campaign/levels/Markers.h"

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "game/core/Util.h"
#include "game/spare/core/DebugDraw.h"

namespace game {

REGISTER_COMPONENT(PointItem)
REGISTER_COMPONENT(PointLine)
REGISTER_COMPONENT(EditorPointItem)
REGISTER_COMPONENT(MapPoint)
REGISTER_COMPONENT(MapProps)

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

// Draws an octahedron, which is enough to tell it from a cube.
void Marker::DrawBall(float radius, Color color, float heightOffset) const {
    const Vector3 middle = transform->Position() + heightOffset * kUp;
    const Vector3 axes[] = {radius * transform->Right(), radius * transform->Up(),
                            radius * transform->Forward()};
    for (size_t axis = 0; axis < 3; ++axis)
        for (const float fromSign : {-1.0f, 1.0f})
            for (const float toSign : {-1.0f, 1.0f})
                DebugDraw::DrawLine(middle + fromSign * axes[axis], middle + toSign * axes[(axis + 1) % 3],
                                    color);
}

void Marker::DrawCube(float edgeLength, Color color) const {
    const Vector3 axes[] = {transform->Right(), transform->Up(), transform->Forward()};
    for (int axis = 0; axis < 3; ++axis)
        for (const Vector2 corner : {Vector2(-1, -1), {-1, 1}, {1, -1}, {1, 1}}) {
            const Vector3 edgeMiddle =
                transform->Position() +
                edgeLength / 2 * (corner.x * axes[(axis + 1) % 3] + corner.y * axes[(axis + 2) % 3]);
            DebugDraw::DrawLine(edgeMiddle - edgeLength / 2 * axes[axis],
                                edgeMiddle + edgeLength / 2 * axes[axis], color);
        }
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
    Log::Error("请为点设置颜色！");
    return {1, 0, 1, 1};
}

Color PointLine::GetColor() const {
    return OwnerColor(pointOwner, 1);
}

void PointLine::Draw() const {
    const SceneObject* previousPoint = nullptr;
    for (const SceneObject* point : object->Children()) {
        if (previousPoint)
            DebugDraw::DrawLine(previousPoint->transform->Position(), point->transform->Position(),
                                GetColor());
        if (pointOwner == PointOwner::Player)
            DebugDraw::DrawRay(point->transform->Position(), point->transform->Forward(), {0, 0, 1, 1});
        previousPoint = point;
    }
}

// ---- For older levels ----

MapPointFunction::MapPointFunction(const std::string& functionName, std::string firstArgument,
                                   std::string secondArgument)
    : function(Util::ToEnum<PointFunctionName>(functionName)), arg1(std::move(firstArgument)),
      arg2(std::move(secondArgument)) {}

Color MapPoint::ColorOfOwner() const {
    if (isPlayer) return PointType == MapPointType::Born ? Color{1, 0, 0, 1} : Color{1, 0, 1, 1};
    return AiType == game::AIType::Neutral ? kYellow
           : AiType == game::AIType::Enemy ? Color{1, 0, 0, 1}
                                           : Color{0, 1, 0, 1};
}

void MapPoint::Draw() const {
    if (!showLabel) return;
    const Color color = ColorOfOwner();
    if (isPlayer) return DrawBall(0.5f, color);
    switch (PointType) {
    case MapPointType::Attack: return DrawCube(0.5f, color);
    case MapPointType::Hide: DrawCube(0.5f, color); return DrawBall(0.25f, color);
    case MapPointType::Retreat: DrawCube(0.5f, color); return DrawBall(0.25f, color, 0.25f);
    case MapPointType::Patro: DrawBall(0.3f, color); return DrawBall(0.3f, color, 0.3f);
    case MapPointType::Creat: return DrawBall(0.3f, color);
    default: return;
    }
}

void MapProps::Draw() const {
    if (showLabel) DrawBall(0.3f, lineColor);
    if (target) DebugDraw::DrawLine(transform->Position(), target->transform->Position(), target->lineColor);
}

} // namespace game
