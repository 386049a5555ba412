#include "tools/src/pictures/Studio.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/ClipPlayer.h"
#include "engine/render/Renderer.h"
#include "engine/render/models/Model.h"

using namespace engine;

namespace pictures {

namespace {

constexpr float kEyeHeight = 1.7f; // above the stand
constexpr float kLens = 14;        // field of view in degrees; narrow, so that cards have little perspective
constexpr float kMargin = 1.04f;
constexpr int kFiner = 2; // how much larger pictures are drawn, and then scaled down for smoother edges

// Scales a picture down. Averages the colours weighted by their alpha, so that things get no dark rim.
Picture Smaller(const Picture& large) {
    Picture small(large.width / kFiner, large.height / kFiner);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            float sum[4] = {0, 0, 0, 0};
            for (int i = 0; i < kFiner * kFiner; ++i) {
                const uint8_t* from = large.At(x * kFiner + i % kFiner, y * kFiner + i / kFiner);
                // The picture was drawn over black, so its colours are multiplied by their alpha already.
                for (int k = 0; k < 4; ++k) sum[k] += from[k];
            }
            uint8_t* to = small.At(x, y);
            for (int k = 0; k < 3; ++k)
                to[k] =
                    static_cast<uint8_t>(std::clamp(sum[3] > 0 ? sum[k] * 255 / sum[3] : 0.0f, 0.0f, 255.0f));
            to[3] = static_cast<uint8_t>(sum[3] / (kFiner * kFiner) + 0.5f);
        }
    return small;
}

// Returns the part of the picture in which something is drawn. 0 is the picture's centre, -1 and 1 are its
// edges.
Rect Filled(const Picture& picture) {
    int left = picture.width, right = 0, low = picture.height, high = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (picture.At(x, y)[3] > 20) {
                left = std::min(left, x), right = std::max(right, x + 1);
                low = std::min(low, y), high = std::max(high, y + 1);
            }
    if (right <= left) return {-1, -1, 2, 2};
    auto w = static_cast<float>(picture.width) / 2, h = static_cast<float>(picture.height) / 2;
    return {static_cast<float>(left) / w - 1, static_cast<float>(low) / h - 1,
            static_cast<float>(right - left) / w, static_cast<float>(high - low) / h};
}

void Wash(Picture& picture, Color wash) {
    const float over[3] = {wash.r * 255, wash.g * 255, wash.b * 255};
    for (size_t i = 0; i < picture.rgba.size(); i += 4)
        for (size_t k = 0; k < 3; ++k)
            picture.rgba[i + k] =
                static_cast<uint8_t>(picture.rgba[i + k] * (1 - wash.a) + over[k] * wash.a + 0.5f);
}

} // namespace

Studio::Studio(std::string models) : models_(std::move(models)) {
    camera_ = Create("Camera")->Add<Camera>();
    camera_->SetEnabled(false); // only `Take` renders
}

Ref<SceneObject> Studio::SetUp(const Thing& thing) {
    Ref<SceneObject> object = Instantiate(
        std::static_pointer_cast<ObjectTree>(Model::ReadFile(models_ + "/" + thing.model + ".glb")));
    object->transform->SetPosition(thing.place);
    object->transform->SetEulerAngles(thing.turn);
    object->transform->SetLocalScale(Vector3(thing.size));
    if (auto player = object->Get<ClipPlayer>(); player && !thing.clip.empty()) {
        player->Play(thing.clip)->time = thing.at;
        player->Apply();
    }
    std::vector<std::string> without = thing.without;
    for (const char* inside : {"Backbone", "Brain", "Heart", "Lung"}) without.push_back(inside);
    for (const Ref<Renderer>& renderer : object->AllBelow<Renderer>()) {
        if (std::ranges::find(without, renderer->object->name) != without.end()) renderer->SetEnabled(false);
        for (size_t i = 0; i < renderer->SharedMaterials().size(); ++i)
            if (renderer->SharedMaterial(i)->name == "tint") renderer->OwnMaterial(i)->SetTint(thing.tint);
    }
    return object;
}

// Points the camera at the things, which fill the picture. Morning light from the viewer's upper left,
// without fog.
void Studio::PlaceCard(const Series& series, const Bounds& bounds) {
    Vector3 away = FromEuler({-series.from.y, series.from.x, 0}) * kForward;
    Vector3 centre = bounds.Centre(), half = bounds.Size() * 0.5f;
    camera_->transform->SetPosition(centre + away);
    camera_->transform->LookAt(centre);
    float across = glm::dot(glm::abs(camera_->transform->Right()), half),
          up = glm::dot(glm::abs(camera_->transform->Up()), half);
    float aspect = static_cast<float>(series.width) / static_cast<float>(series.height);
    float high = series.metres > 0 ? series.metres / aspect * 0.5f : std::max(up, across / aspect) * kMargin;
    float distance = high / std::tan(glm::radians(kLens) / 2) + (series.metres > 0 ? 0 : glm::length(half));
    camera_->transform->SetPosition(centre + away * distance);
    camera_->fieldOfView = kLens;
    camera_->nearPlane = distance * 0.1f;
    camera_->farPlane = distance * 4;
    camera_->clear = Clear::Solid;
    camera_->background = {0, 0, 0, 0};

    Environment air;
    air.heading = series.from.x;
    air.sunAzimuth = 50;
    air.sunHeight = 42;
    air.sunStrength = 0.78f;
    air.fog = Fog::None;
    air.shadows = false;
    *Environment::Current() = air;
}

void Studio::PlaceView(const Series& series) {
    camera_->transform->SetPosition({0, kEyeHeight, 0});
    camera_->transform->SetEulerAngles({-series.from.y, series.from.x, 0});
    camera_->fieldOfView = series.fieldOfView;
    camera_->nearPlane = 0.3f;
    camera_->farPlane = 6000;
    camera_->clear = Clear::Sky;
}

Picture Studio::Take(const Series& series, const Shot& shot) {
    std::vector<Ref<SceneObject>> all;
    Bounds bounds;
    bool first = true;
    for (const Thing& thing : shot.things) {
        all.push_back(SetUp(thing));
        for (const Ref<Renderer>& renderer : all.back()->AllBelow<Renderer>()) {
            if (!renderer->Enabled()) continue;
            if (first) bounds = renderer->WorldBounds();
            bounds.Add(renderer->WorldBounds());
            first = false;
        }
    }
    if (series.light.empty()) {
        PlaceCard(series, bounds);
    } else {
        all.push_back(SetUp({.model = series.ground}));
        for (const Ref<Renderer>& renderer : all.back()->AllBelow<Renderer>())
            if (renderer->object->name.starts_with("scope_")) renderer->SetEnabled(series.fieldOfView < 10);
        *Environment::Current() = {}; // a card may have switched off the shadows
        Environment::Current()->Use(all.back(), series.light);
        PlaceView(series);
    }
    auto film = std::make_shared<RenderTexture>(series.width * kFiner, series.height * kFiner, 4);
    camera_->target = film;
    camera_->Render();
    if (series.light.empty()) {
        // The first picture only shows where the things are. The next one is centred on them.
        Rect filled = Filled(film->Read());
        float distance = glm::length(camera_->transform->Position() - bounds.Centre());
        float up = distance * std::tan(glm::radians(kLens) / 2), across = up * camera_->Aspect();
        Vector3 aside = camera_->transform->Right() * filled.Centre().x * across +
                        camera_->transform->Up() * filled.Centre().y * up;
        float closer = series.metres > 0 ? 1 : std::max(filled.width, filled.height) / 2 * kMargin;
        camera_->transform->SetPosition(camera_->transform->Position() + aside +
                                        camera_->transform->Forward() * distance * (1 - closer));
        camera_->Render();
    }
    Picture picture = Smaller(film->Read());
    Wash(picture, series.wash);
    for (const Ref<SceneObject>& object : all) DestroyNow(object);
    return picture;
}

} // namespace pictures
