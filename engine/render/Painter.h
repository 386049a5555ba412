// Draws the frame: all active cameras in order of their depth, then the display's picture is shown. It joins the frame
// with the first camera or renderer, and draws nothing while no display is open.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {

class Camera;
class Renderer;
class Runtime;

class Painter {
  public:
    explicit Painter(Runtime& runtime);
    ~Painter();
    static Painter& Current();

    // ---- Quality, 0 (plain, quick) to 3 (all there is) ----
    struct Quality {
        int shadowPixels;   // width and height of the shadow map; 0: no shadows
        float grassDistance; // share of the distance up to which small things are drawn
        int width;          // most pixels a row is drawn with; the display stretches them
        int samples;        // a pixel: smooth edges
    };
    void SetQuality(int level);
    int QualityLevel() const { return level_; }
    const Quality& CurrentQuality() const;

    void DrawFrame();  // what the frame calls
    void Draw(Camera& camera);

    struct Counts {
        int cameras = 0, draws = 0, triangles = 0, shadowTriangles = 0;
    };
    const Counts& LastFrame() const { return shown_; }

    void Add(Camera* camera);
    void Remove(Camera* camera);
    void Add(Renderer* renderer);
    void Remove(Renderer* renderer);

  private:
    struct Workings;
    std::unique_ptr<Workings> workings_;
    std::vector<Camera*> cameras_;
    std::vector<Renderer*> renderers_;
    int level_ = 3;
    Counts counting_, shown_;
};

} // namespace engine
