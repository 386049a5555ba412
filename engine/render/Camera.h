// Draws the scene as seen from its object, along the object's forward axis. Cameras draw in the order of
// their `depth`, the lowest first.
//
// Screen points are in pixels, with the origin at the bottom left.
#pragma once

#include <functional>
#include <memory>

#include "engine/render/Environment.h"
#include "engine/render/pictures/RenderTexture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// What a camera clears before it draws:
//     Sky      colour and depth; then the sky is drawn
//     Solid    colour and depth; the colour becomes `background`
//     Depth    only the depth: draws over the picture of the cameras before it
//     Nothing  draws into the picture of the cameras before it, using their depth
REFLECT_ENUM(Clear, Sky, Solid, Depth, Nothing)

class Camera : public Component {
  public:
    float fieldOfView = 60; // degrees, vertical
    float nearPlane = 0.3f, farPlane = 5000;
    bool orthographic = false;
    float orthographicSize = 5; // half the height, in metres
    float depth = 0;            // lower ones draw first, so higher ones are on top
    uint32_t layerMask = Layers::kAll;
    Clear clear = Clear::Sky;
    Color background{0, 0, 0, 1};
    Vector4 viewport{0, 0, 1, 1};          // x, y, width, height as fractions of the target
    std::shared_ptr<RenderTexture> target; // null: the screen
    int samples = 0; // per pixel; 4 gives smooth edges, as a scope needs; 0 = as many as the target has
    std::shared_ptr<Environment> environment; // null: the scene's
    std::shared_ptr<Environment> Surroundings() const {
        return environment ? environment : Environment::Current();
    }

    // Raised when this camera has drawn the scene, while its target is still bound. The UI and full-screen
    // effects are drawn here.
    Event<Camera&> onDrawn;
    // Describes what `onDrawn` is going to draw over the scene. The painter calls `over` before each frame to
    // get it, and then skips hidden and unchanged cameras.
    struct Over {
        bool hidesAll = false;    // hides the cameras below, so they aren't drawn
        bool isUnchanged = false; // unchanged since the last drawn frame
        Rect open{0, 0, 1, 1};    // the part of the screen where the cameras below are visible, 0 to 1
    };
    std::function<Over(const Camera&)> over;
    // Set while the camera draws, if the target still holds this camera's last picture. Then only the changes
    // need to be drawn.
    bool continues = false;
    // The part of the screen that the cameras above leave visible, 0 to 1. The rest needn't be drawn.
    Rect visibleArea{0, 0, 1, 1};

    // Returns the active camera tagged "MainCamera". If there is none, returns the first one that draws to
    // the screen, or null.
    static Ref<Camera> Main();

    Vector2 Size() const; // of its viewport, in pixels
    float Aspect() const;
    Matrix4 View() const;
    Matrix4 Projection() const;

    Ray ScreenRay(Vector2 point) const;
    Vector3 ScreenToWorld(Vector3 point) const; // z: metres in front of the camera
    Vector3 WorldToScreen(Vector3 point) const; // z is negative behind the camera

    void Render(); // draws one picture immediately; also works while the camera is disabled

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Camera, Component, fieldOfView, nearPlane, farPlane, orthographic, orthographicSize, depth,
            layerMask, clear, background, viewport, target, samples, environment)
};

} // namespace engine
