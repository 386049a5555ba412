#include "game/world/animals/SoftShade.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Physics.h"
#include "engine/render/DrawList.h"
#include "engine/render/Environment.h"
#include "engine/render/Painter.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "engine/scene/Layers.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {

REGISTER_COMPONENT(SoftShade)

namespace {

constexpr float kDarkness = 0.5f;         // opacity of the black patch in its middle
constexpr float kDarknessInMist = 0.7f;   // the same in mist, which hides part of it
constexpr float kClearSightDistance = 80; // metres; mist that begins closer hides shadows
constexpr float kMaxHeight = 1.5f;        // metres above the ground at which the patch has faded out
constexpr float kMargin = 0.2f;           // metres by which the patch is wider than the animal
constexpr float kLift = 0.04f; // metres above the ground, which is bumpy between the sampled points
constexpr int kCornersPerRing = 12;
constexpr struct {
    float radius, strength;
} kRings[] = {{0.4f, 0.9f}, {0.75f, 0.4f}, {1, 0}};

} // namespace

SoftShade::SoftShade() {
    throwsShadow = false;
    materials = {DarkMaterial()};
}

std::shared_ptr<Material> SoftShade::DarkMaterial() {
    auto material = std::make_shared<Material>("Unlit");
    material->blended = material->doubleSided = material->onSurface = true;
    return material;
}

static bool IsMisty() {
    return Environment::Current()->fogStart < kClearSightDistance;
}

void SoftShade::OnLateUpdate() {
    vertices_.clear();
    const Ref<HuntAITransform> animal = Get<HuntAITransform>();
    const bool hasShadow = Painter::Current().CurrentQuality().shadowPixels > 0 && !IsMisty();
    if (!animal || hasShadow) return;
    for (const Ref<HuntAnimalPart>& part : animal->AnimalParts)
        if (part && part->PartType == E_BodyPort::Body && part->Render && part->Render->WasSeen())
            if (auto body = part->Render->object->Get<SkinnedMeshRenderer>()) return FitPatchTo(*body);
}

// Fits the patch to the animal's joints, so that it also fits a fallen animal.
void SoftShade::FitPatchTo(const SkinnedMeshRenderer& body) {
    const Bounds bodyBounds = body.WorldBounds();
    const Vector3 forward = transform->Forward(), patchForward = Normalized({forward.x, 0, forward.z}),
                  patchRight(patchForward.z, 0, -patchForward.x);
    Vector2 minCorner(1e9f), maxCorner(-1e9f);
    for (const Ref<Transform>& joint : body.joints) {
        const Vector3 jointOffset = joint->Position() - bodyBounds.Centre();
        const Vector2 jointPoint(glm::dot(jointOffset, patchRight), glm::dot(jointOffset, patchForward));
        minCorner = glm::min(minCorner, jointPoint);
        maxCorner = glm::max(maxCorner, jointPoint);
    }
    const Vector2 halfSize = (maxCorner - minCorner) * 0.5f + kMargin,
                  centreOffset = (minCorner + maxCorner) * 0.5f;
    const Vector3 patchCentre =
        bodyBounds.Centre() + patchRight * centreOffset.x + patchForward * centreOffset.y;

    const float darkness = IsMisty() ? kDarknessInMist : kDarkness;
    auto addVertex = [&](Vector3 position, float strength) {
        auto groundHit = Physics::Ray({position.x, bodyBounds.min.y + 1, position.z}, -kUp, 1 + kMaxHeight,
                                      Layers::Mask({"Ground"}));
        if (!groundHit) return false;
        const float heightAboveGround = std::max(bodyBounds.min.y - groundHit->point.y, 0.0f);
        vertices_.emplace_back(groundHit->point + kUp * kLift, kUp,
                               Color{0, 0, 0, darkness * strength * (1 - heightAboveGround / kMaxHeight)},
                               Vector2(0));
        return true;
    };
    bool isOnGround = addVertex(patchCentre, 1);
    for (const auto& [radius, strength] : kRings)
        for (int corner = 0; isOnGround && corner < kCornersPerRing; ++corner) {
            const float angle = 6.2831853f * static_cast<float>(corner) / kCornersPerRing;
            isOnGround = addVertex(patchCentre + patchRight * (std::sin(angle) * halfSize.x * radius) +
                                       patchForward * (std::cos(angle) * halfSize.y * radius),
                                   strength);
        }
    if (!isOnGround) return vertices_.clear(); // at the edge of a drop, or too high above the ground
    bounds_ = {vertices_[0].position, vertices_[0].position};
    for (const auto& vertex : vertices_) bounds_.Add(vertex.position);
}

void SoftShade::Draw(DrawList& list) {
    if (vertices_.empty() || list.sight.ofSun) return;
    static const std::vector<uint32_t> indices = [] {
        std::vector<uint32_t> triangles;
        for (uint32_t i = 0; i < kCornersPerRing; ++i) {
            const uint32_t nextCorner = (i + 1) % kCornersPerRing;
            for (uint32_t index : {0u, 1 + i, 1 + nextCorner}) triangles.push_back(index);
            for (uint32_t ring = 1; ring < std::size(kRings); ++ring) {
                const uint32_t innerStart = 1 + (ring - 1) * kCornersPerRing,
                               outerStart = innerStart + kCornersPerRing;
                for (uint32_t index : {innerStart + i, outerStart + i, outerStart + nextCorner,
                                       innerStart + i, outerStart + nextCorner, innerStart + nextCorner})
                    triangles.push_back(index);
            }
        }
        return triangles;
    }();
    buffers_.buffer.SetVertices(vertices_.data(), vertices_.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *SharedMaterial(), Matrix4(1),
             glm::distance(bounds_.Centre(), list.sight.eye));
}

} // namespace game
