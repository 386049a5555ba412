// Draws each frame: all active cameras in the order of their `depth`, then shows the picture on the display.
// Created with the first camera or renderer. Draws nothing while no display is open.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/render/Pace.h"

namespace engine {

class Camera;
class DrawList;
class Environment;
class Material;
class Renderer;
class RenderTexture;
class Runtime;
class SceneObject;
class ShadowMap;
class StillWater;
struct Sight;

class Painter {
  public:
    explicit Painter(Runtime& runtime);
    ~Painter();
    static Painter& Current();

    // ---- Quality, from 0 (lowest) to 3 (highest) ----
    struct Quality {
        int shadowPixels;   // width and height of the shadow map; 0 = no shadows
        float drawDistance; // factor for the distance up to which things are drawn
        int width;          // maximum in pixels; on a graphics card, only of the scene; 0 = no limit
        int samples;        // per pixel, for smooth edges
        bool softShadows;
    };
    void SetQuality(int level);
    const Quality& CurrentQuality() const;

    // Lets the quality drop when the software renderer can't keep up (see Pace.h). Off by default, so that
    // scripts and tests always get the same pictures.
    void AdaptQuality(bool isAdaptive) { isQualityAdaptive_ = isAdaptive; }

    void DrawFrame();               // called once per frame
    void DrawAlone(Camera& camera); // draws one camera outside the frame, with up-to-date shadows
    void Draw(Camera& camera);
    RenderTexture& TargetOf(const Camera& camera) const; // the texture that it draws into now

    // ---- Compiles shaders in advance, because compiling them interrupts the game ----
    struct Look {
        std::shared_ptr<Material> material;
        bool isSkinned; // whether the mesh is skinned
    };
    static std::vector<Look> LooksOf(const SceneObject& object); // includes its children
    // Prepares the camera to draw the present scene, and objects with `looks` that will appear later.
    void PrecompileShaders(Camera& camera, std::vector<Look> looks);

    struct Counts {
        int cameras = 0, draws = 0, triangles = 0, shadowTriangles = 0;
    };
    const Counts& LastFrame() const { return lastDrawCounts_; }

    // Cameras, renderers and waters are registered while they are active.
    void Add(Camera* camera) { cameras_.push_back(camera); }
    void Remove(Camera* camera) { std::erase(cameras_, camera); }
    const std::vector<Camera*>& Cameras() const { return cameras_; }
    void Add(Renderer* renderer) { renderers_.push_back(renderer); }
    void Remove(Renderer* renderer) { std::erase(renderers_, renderer); }
    const std::vector<Renderer*>& Renderers() const { return renderers_; }
    void Add(StillWater* water) { waters_.push_back(water); }
    void Remove(StillWater* water) { std::erase(waters_, water); }

  private:
    Sight SightOf(const Camera& camera) const;
    void BindAndClearTarget(const Camera& camera, RenderTexture& target, const Environment& environment);
    int SamplesOf(const Camera& camera, const RenderTexture& target) const; // per pixel
    bool MayLowerQuality() const;
    // Lowers the quality of what is drawn next.
    void LowerQuality(Pace::Fineness fineness, bool wantsSmoothEdges);
    void ScaleUpToScreen(); // copies `currentLowResTarget_` to the whole screen
    // Returns null if there are no shadows to be seen.
    ShadowMap* DrawShadowMap(const Camera& camera, const Environment& environment, const Sight& sight);
    void PaintList(DrawList& list, const Environment& environment, ShadowMap* shadows);

    std::vector<Camera*> cameras_;
    std::vector<Ref<Camera>> lastScreenCameras_; // drew to the screen in the last drawn frame
    std::vector<Renderer*> renderers_;
    std::vector<StillWater*> waters_;
    std::map<const Camera*, std::unique_ptr<ShadowMap>> shadowMaps_;
    struct { // what the last camera used; cameras that draw over its picture use the same shadows
        const Environment* environment;
        const RenderTexture* target;
        ShadowMap* shadows;
    } lastCamera_{};
    Pace sceneQuality_, pictureQuality_; // for the scene; for 3D pictures within the UI
    bool isQualityAdaptive_ = false;
    Pace::Fineness currentFineness_;
    // For the scene at a lower resolution: without smooth edges, and with them.
    std::unique_ptr<RenderTexture> lowResTargets_[2];
    RenderTexture* currentLowResTarget_ = nullptr; // the one that is being drawn into, or null
    int samplesPerPixel_ = 1;                      // of the current target
    int qualityLevel_ = 3;
    int64_t frameNumber_ = 0;
    Counts drawCounts_, lastDrawCounts_;
};

} // namespace engine
