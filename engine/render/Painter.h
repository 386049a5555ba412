// Draws the frame: all active cameras in order of their depth, then the display shows the picture. It joins
// the frame with the first camera or renderer, and draws nothing while no display is open.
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

    // ---- Quality, 0 (plain, quick) to 3 (all there is) ----
    struct Quality {
        int shadowPixels;    // width and height of the shadow map; 0: no shadows
        float grassDistance; // share of their distance up to which small things are drawn
        int width;           // most pixels a row, for a card only of the scene; 0: as the display has
        int samples;         // a pixel: smooth edges
        bool softShadows;
    };
    void SetQuality(int level);
    const Quality& CurrentQuality() const;

    // In play, a machine that can't keep up gets a coarser scene. Pictures that are compared stay as they
    // are.
    void KeepPace(bool on) { keepsPace_ = on; }

    void DrawFrame();               // called by the frame
    void DrawAlone(Camera& camera); // outside the frame: what changed since throws its shadow anew
    void Draw(Camera& camera);
    RenderTexture& TargetOf(const Camera& camera) const; // where it draws now

    // ---- Before play: compiles what is there and what is to come, as seen by that camera ----
    struct Look {
        std::shared_ptr<Material> material;
        bool bends; // on a mesh that follows joints
    };
    static std::vector<Look> LooksOf(const SceneObject& thing); // and of all below it
    void Rehearse(Camera& camera, std::vector<Look> looks);

    struct Counts {
        int cameras = 0, draws = 0, triangles = 0, shadowTriangles = 0;
    };
    const Counts& LastFrame() const { return shown_; }

    // Cameras and renderers join while they are active.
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
    void Begin(const Camera& camera, RenderTexture& target, const Environment& environment);
    int SamplesOf(const Camera& camera, const RenderTexture& target) const; // a pixel
    bool KeepsPace() const;
    void Coarsen(Pace::Fineness fineness, bool smooth); // what is about to be drawn
    void Enlarge();                                     // what was drawn so, onto the screen
    // None when nothing throws any.
    ShadowMap* ShadowsFor(const Camera& camera, const Environment& environment, const Sight& sight);
    void Paint(DrawList& list, const Environment& environment, ShadowMap* shadows);

    std::vector<Camera*> cameras_;
    std::vector<Ref<Camera>> seen_; // on the screen, in the last frame that was drawn
    std::vector<Renderer*> renderers_;
    std::vector<StillWater*> waters_;
    std::map<const Camera*, std::unique_ptr<ShadowMap>> shadowMaps_;
    struct { // the last camera's, for those that draw over its picture
        const Environment* environment;
        const RenderTexture* target;
        ShadowMap* shadows;
    } below_{};
    Pace pace_, picturePace_; // of the scene on the screen; of pictures within windows
    bool keepsPace_ = false;
    Pace::Fineness fineness_;
    // The screen's scene, coarser: without smooth edges and with them.
    std::unique_ptr<RenderTexture> small_[2];
    RenderTexture* coarse_ = nullptr; // the one that is being drawn
    int samples_ = 1;                 // a pixel of what is being drawn
    int level_ = 3;
    int64_t frame_ = 0;
    Counts counting_, shown_;
};

} // namespace engine
