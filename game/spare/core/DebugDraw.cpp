#include "game/spare/core/DebugDraw.h"

#include "engine/frame/Timers.h"
#include "engine/render/Material.h"
#include "engine/render/effects/LineRenderer.h"
#include "engine/scene/World.h"
#include "game/core/GameDebug.h"

namespace game {

void DebugDraw::DrawLine(Vector3 from, Vector3 to, Color color, float seconds) {
    if (!GameDebug::activeLog()) return;
    constexpr float kWidth = 0.02f;
    Ref<SceneObject> object = Create("DebugLine");
    Ref<LineRenderer> line = object->Add<LineRenderer>();
    static const auto material = std::make_shared<Material>("Unlit");
    line->SetMaterial(material);
    line->points = {from, to};
    line->startWidth = line->endWidth = kWidth;
    line->startColor = line->endColor = color;
    auto removeLine = [object] {
        if (object) Destroy(object);
    };
    if (seconds > 0)
        After(seconds, engine::Clock::Scaled, removeLine);
    else
        AfterFrames(1, removeLine);
}

} // namespace game
