// Looks at the scene from where its object stands, along its forward axis. Cameras draw in order of their
// depth.
//
// Screen points are pixels from the bottom left.
#pragma once

#include <functional>
#include <memory>

#include "engine/render/Environment.h"
#include "engine/render/pictures/RenderTexture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// What a camera finds in its picture before it draws: everything cleared and the sky drawn, everything
// cleared to one colour, the picture of earlier cameras without their depth, or with it.
REFLECT_ENUM(Clear, Sky, Solid, Depth, Nothing)

class Camera : public Component {
  public:
    float fieldOfView = 60; // degrees, vertical
    float nearPlane = 0.3f, farPlane = 5000;
    bool orthographic = false;
    float orthographicSize = 5; // half the height, in metres
    float depth = 0;            // lower ones draw first
    uint32_t layerMask = Layers::kAll;
    Clear clear = Clear::Sky;
    Color background{0, 0, 0, 1};
    Vector4 viewport{0, 0, 1, 1};          // x, y, width, height as shares of the picture
    std::shared_ptr<RenderTexture> target; // none: the screen
    int samples = 0;                       // a pixel: 4 smooth the edges, as a scope needs; 0: as everywhere
    std::shared_ptr<Environment> environment; // none: the scene's
    std::shared_ptr<Environment> Surroundings() const {
        return environment ? environment : Environment::Current();
    }

    // Runs after this camera drew the scene, with its picture still bound: the place for windows and other
    // flat things.
    Event<Camera&> onDrawn;
    // What is known of it beforehand, in each frame.
    struct Over {
        bool hidesAll = false;   // then cameras below needn't draw theirs
        bool isAsBefore = false; // as in the last frame that was drawn
        Rect open{0, 0, 1, 1};   // of the screen: only there cameras below are seen
    };
    std::function<Over(const Camera&)> over;
    // While it draws: its last picture is still there, and nothing else. Only what differs needs to be drawn.
    bool continues = false;
    // And what is left open of the screen by those above it: nobody sees the rest.
    Rect open{0, 0, 1, 1};

    // The first active camera with this tag or, without one, the first that draws to the screen.
    static Ref<Camera> Main();

    Vector2 Size() const; // of its picture, pixels
    float Aspect() const;
    Matrix4 View() const;
    Matrix4 Projection() const;

    Ray ScreenRay(Vector2 point) const;
    Vector3 ScreenToWorld(Vector3 point) const; // z: metres in front of the camera
    Vector3 WorldToScreen(Vector3 world) const; // z is negative behind the camera

    void Render(); // once, now; works on a disabled camera too

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Camera, Component, fieldOfView, nearPlane, farPlane, orthographic, orthographicSize, depth,
            layerMask, clear, background, viewport, target, samples, environment)
};

} // namespace engine
