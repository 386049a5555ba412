#include "game/campaign/scenery/ConeCollider.h"

#include <cmath>

#include "engine/physics/HullCollider.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/World.h"

namespace game {

REGISTER_COMPONENT(ConeCollider)

static std::shared_ptr<Mesh> MakeCone(float halfAngle, float length) {
    constexpr uint32_t kSides = 12;
    const float radius = length * std::tan(glm::radians(halfAngle));
    auto cone = std::make_shared<Mesh>();
    cone->positions = {{0, 0, 0}, {0, 0, length}};
    for (uint32_t i = 0; i < kSides; ++i) {
        const float azimuth = glm::radians(360.0f * static_cast<float>(i) / kSides);
        cone->positions.push_back({radius * std::cos(azimuth), radius * std::sin(azimuth), length});
        const uint32_t vertexIndex = 2 + i, nextVertexIndex = 2 + (i + 1) % kSides;
        cone->indices.insert(cone->indices.end(),
                             {0, vertexIndex, nextVertexIndex, 1, nextVertexIndex, vertexIndex});
    }
    cone->UpdateBounds();
    return cone;
}

static std::shared_ptr<Mesh> MakeBall() { // a metre across
    constexpr uint32_t kSides = 12, kRings = 6;
    auto ball = std::make_shared<Mesh>();
    for (uint32_t ring = 0; ring <= kRings; ++ring)
        for (uint32_t side = 0; side < kSides; ++side) {
            const float polarAngle = glm::radians(180.0f * static_cast<float>(ring) / kRings),
                        azimuth = glm::radians(360.0f * static_cast<float>(side) / kSides);
            ball->normals.emplace_back(std::sin(polarAngle) * std::cos(azimuth), std::cos(polarAngle),
                                       std::sin(polarAngle) * std::sin(azimuth));
            ball->positions.push_back(ball->normals.back() * 0.5f);
            if (ring == kRings) continue;
            const uint32_t vertexIndex = ring * kSides + side,
                           nextVertexIndex = ring * kSides + (side + 1) % kSides;
            ball->indices.insert(ball->indices.end(),
                                 {vertexIndex, nextVertexIndex, vertexIndex + kSides, nextVertexIndex,
                                  nextVertexIndex + kSides, vertexIndex + kSides});
        }
    ball->UpdateBounds();
    return ball;
}

void ConeCollider::OnCreated() {
    m_mesh = MakeCone(m_angle, m_distance);
    Ref<HullCollider> collider = object->Add<HullCollider>();
    collider->trigger = m_isTrigger;
    collider->SetMesh(m_mesh);
    if (!m_isFixScale) return;
    Vector3 parentScale(1);
    for (const Transform* parent = transform->Parent(); parent; parent = parent->Parent())
        parentScale *= parent->LocalScale();
    // Keep it hidden if a parent hides it with a scale of 0.
    if (parentScale.x != 0 && parentScale.y != 0 && parentScale.z != 0)
        transform->SetLocalScale(1.0f / parentScale);
}

Ref<SceneObject> ConeCollider::DebugObject(Vector3 pos, float scale, const std::string& name) {
    Ref<SceneObject> ball = Create(name);
    ball->transform->SetPosition(pos);
    ball->transform->SetLocalScale(Vector3(scale));
    ball->Add<SphereCollider>();
    Ref<MeshRenderer> renderer = ball->Add<MeshRenderer>();
    renderer->mesh = MakeBall();
    renderer->SetMaterial(std::make_shared<Material>());
    return ball;
}

} // namespace game
