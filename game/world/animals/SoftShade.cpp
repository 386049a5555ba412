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

constexpr float kDarkness = 0.5f;       // opacity of the black patch in its middle
constexpr float kDarknessInMist = 0.7f; // the same in mist, which hides part of it
constexpr float kClearSight = 80;       // metres; mist that begins closer hides shadows
constexpr float kMaxHeight = 1.5f;      // metres above the ground at which the patch has faded out
constexpr float kMargin = 0.2f;         // metres by which the patch is wider than the animal
constexpr float kLift = 0.04f;          // metres above the ground, which is bumpy between the sampled points
constexpr int kAround = 12;
constexpr struct {
    float reach, strength;
} kRings[] = {{0.4f, 0.9f}, {0.75f, 0.4f}, {1, 0}};

} // namespace

SoftShade::SoftShade() {
    throwsShadow = false;
    materials = {Dark()};
}

std::shared_ptr<Material> SoftShade::Dark() {
    auto dark = std::make_shared<Material>("Unlit");
    dark->blended = dark->doubleSided = dark->onSurface = true;
    return dark;
}

static bool IsMisty() {
    return Environment::Current()->fogStart < kClearSight;
}

void SoftShade::OnLateUpdate() {
    vertices_.clear();
    const Ref<HuntAITransform> animal = Get<HuntAITransform>();
    const bool hasShadow = Painter::Current().CurrentQuality().shadowPixels > 0 && !IsMisty();
    if (!animal || hasShadow) return;
    for (const Ref<HuntAnimalPart>& part : animal->AnimalParts)
        if (part && part->PartType == E_BodyPort::Body && part->Render && part->Render->WasSeen())
            if (auto body = part->Render->object->Get<SkinnedMeshRenderer>()) return FitTo(*body);
}

// Fits the patch to the animal's joints, so that it also fits a fallen animal.
void SoftShade::FitTo(const SkinnedMeshRenderer& body) {
    const Bounds all = body.WorldBounds();
    const Vector3 ahead = transform->Forward(), along = Normalized({ahead.x, 0, ahead.z}),
                  aside(along.z, 0, -along.x);
    Vector2 least(1e9f), most(-1e9f);
    for (const Ref<Transform>& joint : body.joints) {
        const Vector3 at = joint->Position() - all.Centre();
        const Vector2 here(glm::dot(at, aside), glm::dot(at, along));
        least = glm::min(least, here);
        most = glm::max(most, here);
    }
    const Vector2 half = (most - least) * 0.5f + kMargin, centre = (least + most) * 0.5f;
    const Vector3 middle = all.Centre() + aside * centre.x + along * centre.y;

    const float dark = IsMisty() ? kDarknessInMist : kDarkness;
    auto add = [&](Vector3 at, float strength) {
        auto land = Physics::Ray({at.x, all.min.y + 1, at.z}, -kUp, 1 + kMaxHeight, Layers::Mask({"Ground"}));
        if (!land) return false;
        const float above = std::max(all.min.y - land->point.y, 0.0f);
        vertices_.emplace_back(land->point + kUp * kLift, kUp,
                               Color{0, 0, 0, dark * strength * (1 - above / kMaxHeight)}, Vector2(0));
        return true;
    };
    bool isLand = add(middle, 1);
    for (const auto& [reach, strength] : kRings)
        for (int corner = 0; isLand && corner < kAround; ++corner) {
            const float turn = 6.2831853f * static_cast<float>(corner) / kAround;
            isLand = add(middle + aside * (std::sin(turn) * half.x * reach) +
                             along * (std::cos(turn) * half.y * reach),
                         strength);
        }
    if (!isLand) return vertices_.clear(); // at the edge of a drop, or too high above the ground
    bounds_ = {vertices_[0].position, vertices_[0].position};
    for (const auto& vertex : vertices_) bounds_.Add(vertex.position);
}

void SoftShade::Draw(DrawList& list) {
    if (vertices_.empty() || list.sight.ofSun) return;
    static const std::vector<uint32_t> indices = [] {
        std::vector<uint32_t> corners;
        for (uint32_t i = 0; i < kAround; ++i) {
            const uint32_t next = (i + 1) % kAround;
            for (uint32_t corner : {0u, 1 + i, 1 + next}) corners.push_back(corner);
            for (uint32_t ring = 1; ring < std::size(kRings); ++ring) {
                const uint32_t inner = 1 + (ring - 1) * kAround, outer = inner + kAround;
                for (uint32_t corner :
                     {inner + i, outer + i, outer + next, inner + i, outer + next, inner + next})
                    corners.push_back(corner);
            }
        }
        return corners;
    }();
    buffers_.buffer.SetVertices(vertices_.data(), vertices_.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *SharedMaterial(), Matrix4(1),
             glm::distance(bounds_.Centre(), list.sight.eye));
}

} // namespace game
