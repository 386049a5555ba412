#include "Stage.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/render/Extras.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "engine/scene/World.h"
#include "engine/ui/CanvasCamera.h"

using namespace engine;

namespace viewer {

namespace {
constexpr float kEyeHeight = 1.7f;

// Returns the exact bounds. Skinned meshes are measured by their vertices, because their own bounds are only
// rough.
Bounds ExactBounds(const Ref<SceneObject>& object) {
    Bounds totalBounds;
    bool isFirstBounds = true;
    auto addBounds = [&](const Bounds& bounds) {
        if (isFirstBounds) totalBounds = bounds;
        totalBounds.Add(bounds);
        isFirstBounds = false;
    };
    for (const Ref<Renderer>& renderer : object->AllBelow<Renderer>()) {
        if (!renderer->Enabled()) continue;
        auto skinnedRenderer = renderer.As<SkinnedMeshRenderer>();
        if (!skinnedRenderer) {
            addBounds(renderer->WorldBounds());
            continue;
        }
        std::vector<Vector3> vertices;
        skinnedRenderer->Bake(vertices);
        for (Vector3 vertex : vertices) {
            Vector3 worldPosition = skinnedRenderer->transform->TransformPoint(vertex);
            addBounds({worldPosition, worldPosition});
        }
    }
    return totalBounds;
}
} // namespace

Stage::Stage() {
    camera_ = Create("Camera")->Add<Camera>();
    camera_->object->tag = "MainCamera";
    camera_->object->Add<CanvasCamera>();
}

void Stage::Show(Ref<SceneObject> object, const std::string& timeOfDay) {
    shownObject_ = object;
    timesOfDay_.clear();
    for (const Ref<Extras>& extras : object->AllBelow<Extras>(true))
        if (extras->object->name.starts_with("light_")) timesOfDay_.push_back(extras->object->name.substr(6));

    Environment& environment = *Environment::Current();
    if (!timesOfDay_.empty()) {
        currentTimeOfDay_ = timeOfDay.empty() ? timesOfDay_.front() : timeOfDay;
        if (!environment.Use(object, currentTimeOfDay_))
            throw AssetError(fmt::format("there is no light {}, only: {}", currentTimeOfDay_,
                                         fmt::join(timesOfDay_, " ")));
        // Hides what is meant only for the scope's narrow view.
        for (const Ref<Renderer>& renderer : object->AllBelow<Renderer>())
            if (renderer->object->name.starts_with("scope_") && renderer->seenUpTo == 0)
                renderer->SetEnabled(false);
        camera_->nearPlane = 0.3f;
        camera_->fieldOfView = 60;
        cameraAzimuth_ = 0;
        cameraElevation_ = -2;
        PlaceCamera();
        return;
    }

    if (!object->FirstBelow<Renderer>()) { // nothing but a window
        camera_->clear = Clear::Solid;
        camera_->background = {0.13f, 0.20f, 0.24f, 1};
        return;
    }
    Bounds bounds = ExactBounds(object);
    float objectSize = std::max(glm::length(bounds.Size()), 0.01f);
    cameraAnchor_ = bounds.Centre();
    camera_->fieldOfView = 25;
    camera_->nearPlane = objectSize * 0.05f;
    camera_->farPlane = objectSize * 500;
    cameraDistance_ = objectSize * 0.5f / std::sin(glm::radians(camera_->fieldOfView) / 2);

    environment = Environment();
    environment.sunHeight = 48;
    environment.sunStrength = 0.62f;
    environment.sun = {1, 0.96f, 0.88f, 1};
    environment.sky = {0.72f, 0.75f, 0.80f, 1};
    environment.earth = {0.47f, 0.47f, 0.44f, 1};
    environment.fog = Fog::Linear;
    environment.fogNear = environment.horizon = {0.74f, 0.80f, 0.84f, 1};
    environment.fogStart = objectSize * 4;
    environment.fogEnd = objectSize * 22;
    environment.shadowCentre = bounds.Centre();
    environment.shadowSize = objectSize * 3;
    CreateFloor(objectSize);
    if (bounds.min.y < -0.02f * objectSize) Find("Floor")->transform->SetPosition({0, bounds.min.y, 0});
    PlaceCamera();
    // The hunter's model brings a first-person camera along.
    if (object->FirstBelow<Camera>()) camera_->SetEnabled(false);
}

void Stage::CreateFloor(float objectSize) {
    auto mesh = std::make_shared<Mesh>();
    constexpr int kCellsPerSide = 24;
    for (int z = 0; z <= kCellsPerSide; ++z)
        for (int x = 0; x <= kCellsPerSide; ++x) {
            mesh->positions.push_back(Vector3(x - kCellsPerSide / 2, 0, z - kCellsPerSide / 2) * objectSize *
                                      2.5f);
            mesh->normals.push_back(kUp);
        }
    for (uint32_t z = 0; z < kCellsPerSide; ++z)
        for (uint32_t x = 0; x < kCellsPerSide; ++x) {
            uint32_t a = z * (kCellsPerSide + 1) + x, b = a + 1, c = a + kCellsPerSide + 1, d = c + 1;
            for (uint32_t corner : {a, b, d, a, d, c}) mesh->indices.push_back(corner);
        }
    mesh->UpdateBounds();
    auto floor = Create("Floor")->Add<MeshRenderer>();
    floor->mesh = mesh;
    auto material = std::make_shared<Material>();
    material->SetTint({0.47f, 0.54f, 0.36f, 1});
    material->throwsShadow = false;
    material->doubleSided = true;
    floor->SetMaterial(material);
}

bool Stage::LookFrom(const std::string& direction) {
    struct Preset {
        const char* name;
        float azimuth, elevation;
    };
    for (const Preset& preset : {Preset{"front", 0, 4},
                                 {"right", 90, 4},
                                 {"back", 180, 4},
                                 {"left", 270, 4},
                                 {"above", 0, 89},
                                 {"side", 270, 4}})
        if (direction == preset.name) {
            cameraAzimuth_ = preset.azimuth;
            cameraElevation_ = preset.elevation;
            PlaceCamera();
            return true;
        }
    float azimuth = 0, elevation = cameraElevation_;
    const char *start = direction.data(), *end = start + direction.size();
    auto [comma, error] = std::from_chars(start, end, azimuth);
    if (error != std::errc()) return false;
    if (comma != end && (*comma != ',' || std::from_chars(comma + 1, end, elevation).ptr != end))
        return false;
    cameraAzimuth_ = azimuth;
    cameraElevation_ = elevation;
    PlaceCamera();
    return true;
}

void Stage::StandAt(Vector3 position) {
    cameraAnchor_ = position - Vector3(0, kEyeHeight, 0);
    PlaceCamera();
}

void Stage::PlaceCamera() {
    if (!timesOfDay_.empty()) {
        // Lands are designed to be seen from the hunter's eye, looking forwards.
        camera_->transform->SetPosition(shownObject_->transform->TransformPoint({0, kEyeHeight, 0}) +
                                        cameraAnchor_);
        camera_->transform->SetEulerAngles({-cameraElevation_, cameraAzimuth_, 0});
        return;
    }
    Vector3 toCamera = FromEuler({-cameraElevation_, cameraAzimuth_, 0}) * kForward;
    toCamera.y = std::sin(glm::radians(cameraElevation_));
    camera_->transform->SetPosition(cameraAnchor_ + toCamera * cameraDistance_);
    camera_->transform->LookAt(cameraAnchor_);
    Environment::Current()->sunAzimuth = cameraAzimuth_ + 40; // over the viewer's left shoulder
}

void Stage::Turn(Vector2 degrees) {
    cameraAzimuth_ += degrees.x;
    cameraElevation_ = std::clamp(cameraElevation_ + degrees.y, -89.0f, 89.0f);
    PlaceCamera();
}

void Stage::Zoom(float factor) {
    if (timesOfDay_.empty())
        cameraDistance_ *= factor;
    else
        camera_->fieldOfView = std::clamp(camera_->fieldOfView * factor, 1.0f, 100.0f);
    PlaceCamera();
}

void Stage::Walk(Vector3 metres) {
    cameraAnchor_ += camera_->transform->Rotation() * metres;
    PlaceCamera();
}

const std::string& Stage::NextTimeOfDay() {
    auto current = std::ranges::find(timesOfDay_, currentTimeOfDay_);
    if (current != timesOfDay_.end()) {
        currentTimeOfDay_ = current + 1 == timesOfDay_.end() ? timesOfDay_.front() : current[1];
        Environment::Current()->Use(shownObject_, currentTimeOfDay_);
    }
    return currentTimeOfDay_;
}

} // namespace viewer
