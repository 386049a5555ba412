#include "tools/src/pictures/Studio.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/ClipPlayer.h"
#include "engine/render/Renderer.h"
#include "engine/render/models/Model.h"

using namespace engine;

namespace pictures {

namespace {

constexpr float kEyeHeight = 1.7f;     // above the stand
constexpr float kCardFieldOfView = 14; // in degrees; narrow, so that cards have little perspective
constexpr float kMarginFactor = 1.04f; // leaves some room around the things in a picture
// How much larger pictures are drawn, and then scaled down for smoother edges.
constexpr int kSupersampling = 2;

// Scales a picture down. Averages the colours weighted by their alpha, so that things get no dark rim.
Picture ScalePictureDown(const Picture& source) {
    Picture smallPicture(source.width / kSupersampling, source.height / kSupersampling);
    for (int y = 0; y < smallPicture.height; ++y)
        for (int x = 0; x < smallPicture.width; ++x) {
            float channelSums[4] = {0, 0, 0, 0};
            for (int i = 0; i < kSupersampling * kSupersampling; ++i) {
                const uint8_t* sourcePixel = source.At(x * kSupersampling + i % kSupersampling,
                                                       y * kSupersampling + i / kSupersampling);
                // The picture was drawn over black, so its colours are multiplied by their alpha already.
                for (int channel = 0; channel < 4; ++channel) channelSums[channel] += sourcePixel[channel];
            }
            uint8_t* targetPixel = smallPicture.At(x, y);
            for (int channel = 0; channel < 3; ++channel)
                targetPixel[channel] = static_cast<uint8_t>(std::clamp(
                    channelSums[3] > 0 ? channelSums[channel] * 255 / channelSums[3] : 0.0f, 0.0f, 255.0f));
            targetPixel[3] = static_cast<uint8_t>(channelSums[3] / (kSupersampling * kSupersampling) + 0.5f);
        }
    return smallPicture;
}

// Returns the part of the picture in which something is drawn. 0 is the picture's centre, -1 and 1 are its
// edges.
Rect DrawnArea(const Picture& picture) {
    int left = picture.width, right = 0, bottom = picture.height, top = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (picture.At(x, y)[3] > 20) {
                left = std::min(left, x), right = std::max(right, x + 1);
                bottom = std::min(bottom, y), top = std::max(top, y + 1);
            }
    if (right <= left) return {-1, -1, 2, 2};
    auto halfWidth = static_cast<float>(picture.width) / 2,
         halfHeight = static_cast<float>(picture.height) / 2;
    return {static_cast<float>(left) / halfWidth - 1, static_cast<float>(bottom) / halfHeight - 1,
            static_cast<float>(right - left) / halfWidth, static_cast<float>(top - bottom) / halfHeight};
}

void BlendColorOver(Picture& picture, Color wash) {
    const float washRGB[3] = {wash.r * 255, wash.g * 255, wash.b * 255};
    for (size_t i = 0; i < picture.rgba.size(); i += 4)
        for (size_t channel = 0; channel < 3; ++channel)
            picture.rgba[i + channel] = static_cast<uint8_t>(picture.rgba[i + channel] * (1 - wash.a) +
                                                             washRGB[channel] * wash.a + 0.5f);
}

} // namespace

Studio::Studio(std::string modelFolder) : modelFolder_(std::move(modelFolder)) {
    camera_ = Create("Camera")->Add<Camera>();
    camera_->SetEnabled(false); // only `TakePicture` renders
}

Ref<SceneObject> Studio::CreateObject(const Thing& thing) {
    Ref<SceneObject> object = Instantiate(
        std::static_pointer_cast<ObjectTree>(Model::ReadFile(modelFolder_ + "/" + thing.model + ".glb")));
    object->transform->SetPosition(thing.place);
    object->transform->SetEulerAngles(thing.turn);
    object->transform->SetLocalScale(Vector3(thing.size));
    if (auto clipPlayer = object->Get<ClipPlayer>(); clipPlayer && !thing.clip.empty()) {
        clipPlayer->Play(thing.clip)->time = thing.at;
        clipPlayer->Apply();
    }
    std::vector<std::string> hiddenNodes = thing.without;
    for (const char* organ : {"Backbone", "Brain", "Heart", "Lung"}) hiddenNodes.push_back(organ);
    for (const Ref<Renderer>& renderer : object->AllBelow<Renderer>()) {
        if (std::ranges::find(hiddenNodes, renderer->object->name) != hiddenNodes.end())
            renderer->SetEnabled(false);
        for (size_t i = 0; i < renderer->SharedMaterials().size(); ++i)
            if (renderer->SharedMaterial(i)->name == "tint") renderer->OwnMaterial(i)->SetTint(thing.tint);
    }
    return object;
}

// Points the camera at the things, which fill the picture. Morning light from the viewer's upper left,
// without fog.
void Studio::SetCardCameraAndLight(const Series& series, const Bounds& bounds) {
    Vector3 toCamera = FromEuler({-series.from.y, series.from.x, 0}) * kForward;
    Vector3 centre = bounds.Centre(), halfSize = bounds.Size() * 0.5f;
    camera_->transform->SetPosition(centre + toCamera);
    camera_->transform->LookAt(centre);
    float halfWidth = glm::dot(glm::abs(camera_->transform->Right()), halfSize),
          halfHeight = glm::dot(glm::abs(camera_->transform->Up()), halfSize);
    float aspect = static_cast<float>(series.width) / static_cast<float>(series.height);
    float visibleHalfHeight = series.metres > 0 ? series.metres / aspect * 0.5f
                                                : std::max(halfHeight, halfWidth / aspect) * kMarginFactor;
    float cameraDistance = visibleHalfHeight / std::tan(glm::radians(kCardFieldOfView) / 2) +
                           (series.metres > 0 ? 0 : glm::length(halfSize));
    camera_->transform->SetPosition(centre + toCamera * cameraDistance);
    camera_->fieldOfView = kCardFieldOfView;
    camera_->nearPlane = cameraDistance * 0.1f;
    camera_->farPlane = cameraDistance * 4;
    camera_->clear = Clear::Solid;
    camera_->background = {0, 0, 0, 0};

    Environment environment;
    environment.heading = series.from.x;
    environment.sunAzimuth = 50;
    environment.sunHeight = 42;
    environment.sunStrength = 0.78f;
    environment.fog = Fog::None;
    environment.shadows = false;
    *Environment::Current() = environment;
}

void Studio::PlaceCameraForView(const Series& series) {
    camera_->transform->SetPosition({0, kEyeHeight, 0});
    camera_->transform->SetEulerAngles({-series.from.y, series.from.x, 0});
    camera_->fieldOfView = series.fieldOfView;
    camera_->nearPlane = 0.3f;
    camera_->farPlane = 6000;
    camera_->clear = Clear::Sky;
}

Picture Studio::TakePicture(const Series& series, const Shot& shot) {
    std::vector<Ref<SceneObject>> objects;
    Bounds bounds;
    bool isFirstRenderer = true;
    for (const Thing& thing : shot.things) {
        objects.push_back(CreateObject(thing));
        for (const Ref<Renderer>& renderer : objects.back()->AllBelow<Renderer>()) {
            if (!renderer->Enabled()) continue;
            if (isFirstRenderer) bounds = renderer->WorldBounds();
            bounds.Add(renderer->WorldBounds());
            isFirstRenderer = false;
        }
    }
    if (series.light.empty()) {
        SetCardCameraAndLight(series, bounds);
    } else {
        objects.push_back(CreateObject({.model = series.ground}));
        for (const Ref<Renderer>& renderer : objects.back()->AllBelow<Renderer>())
            if (renderer->object->name.starts_with("scope_")) renderer->SetEnabled(series.fieldOfView < 10);
        *Environment::Current() = {}; // a card may have switched off the shadows
        Environment::Current()->Use(objects.back(), series.light);
        PlaceCameraForView(series);
    }
    auto renderTexture =
        std::make_shared<RenderTexture>(series.width * kSupersampling, series.height * kSupersampling, 4);
    camera_->target = renderTexture;
    camera_->Render();
    if (series.light.empty()) {
        // The first picture only shows where the things are. The next one is centred on them.
        Rect drawnArea = DrawnArea(renderTexture->Read());
        float cameraDistance = glm::length(camera_->transform->Position() - bounds.Centre());
        float halfHeight = cameraDistance * std::tan(glm::radians(kCardFieldOfView) / 2),
              halfWidth = halfHeight * camera_->Aspect();
        Vector3 offsetToCentre = camera_->transform->Right() * drawnArea.Centre().x * halfWidth +
                                 camera_->transform->Up() * drawnArea.Centre().y * halfHeight;
        float distanceFactor =
            series.metres > 0 ? 1 : std::max(drawnArea.width, drawnArea.height) / 2 * kMarginFactor;
        camera_->transform->SetPosition(camera_->transform->Position() + offsetToCentre +
                                        camera_->transform->Forward() * cameraDistance *
                                            (1 - distanceFactor));
        camera_->Render();
    }
    Picture picture = ScalePictureDown(renderTexture->Read());
    BlendColorOver(picture, series.wash);
    for (const Ref<SceneObject>& object : objects) DestroyNow(object);
    return picture;
}

} // namespace pictures
