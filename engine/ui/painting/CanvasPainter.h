// Draws a canvas. Keeps the mesh of each graphic, rebuilds only what has changed, and combines everything
// into as few draw calls as the drawing order allows.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/CanvasTree.h"
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/painting/UiMesh.h"

namespace engine {

class Canvas;
class ShaderProgram;
class VertexBuffer;

// What the painter keeps of a graphic between frames.
struct GraphicCache {
    UiMesh mesh; // as built, in the node's coordinates
    bool isBuilt = false;
    Rect rect, meshBounds; // the node's rectangle, and the bounds of the mesh
    Color color;
    uint32_t atlasGeneration = 0;

    // Counts how often cameras have drawn on the textures that the graphic shows, up to its last draw. If the
    // count has changed since, the graphic is drawn again.
    uint32_t drawingCount = 0;

    uint32_t transformVersion = 0;
    ChangeHash placementHash; // of the opacity, the masks and whatever else `vertices` depend on
    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<UiMesh::Part> parts;
    Rect bounds;
    bool hasEffects = false; // the graphic is greyed, or its texture needs the shader with effects
    // The part of the canvas where graphics behind it may be visible.
    Rect seeThroughArea = UiMesh::kEverywhere;
    bool HidesEverythingBehind() const { return seeThroughArea.width <= 0; }
};

class CanvasPainter {
  public:
    CanvasPainter();
    ~CanvasPainter();

    // Draws the canvas on the current render target, which is `pictureSize` pixels large. If `areasToDraw`
    // isn't empty, draws only these parts.
    void Draw(Canvas& canvas, Vector2 pictureSize, const std::vector<Rect>& areasToDraw = {});
    // Finds out what `Draw` will draw, for the functions below. Call it before `Draw`, in the same frame.
    void Prepare(Canvas& canvas, Vector2 pictureSize);
    bool HidesAll() const; // whether the canvas hides everything below it
    // The part of the picture, 0..1, where something below the canvas may be visible.
    Rect SeeThroughArea() const;
    // Returns whether anything has changed since the last draw, apart from pictures that cameras draw.
    bool HasChanged() const { return hasChanged_; }
    // Returns the parts of the picture that have changed since the last draw, in pixels. They may overlap.
    std::vector<Rect> ChangedAreas() const;

    struct Counts {
        int draws = 0, graphics = 0, built = 0, placed = 0; // of the last frame
    };
    const Counts& LastFrame() const { return paintCounts_; }

  private:
    struct Clip;
    struct Mask;
    struct Context;
    struct Batch;

    void GatherGraphics(Canvas& canvas);
    void UpdateContext(const CanvasNode& node, Context& context);
    void AddClip(const CanvasNode& node, Context& context);
    void AddMask(const CanvasNode& node, Context& context);
    void PlaceGraphic(GraphicCache& cache, const CanvasNode& node, const Context& context);
    bool FillsScreen(const GraphicCache& cache) const; // and has no transparent vertices
    void ClipGraphic(GraphicCache& cache, const Clip& clip);
    void AddToBatches(const GraphicCache& cache, int maskIndex);
    void UploadBatches();
    void DrawBatch(const Batch& batch, const ShaderProgram*& currentProgram, Vector2 halfCanvasSize);
    void MarkChangedAreas(const std::vector<Mask>& oldMasks);

    float pixelsPerUnit_ = 1;
    Vector2 pictureCentre_{0};          // in pixels
    std::vector<Context> nodeContexts_; // what each node passes on to its children
    std::vector<Clip> clips_;
    std::vector<Mask> masks_;
    std::vector<Batch> batches_;
    std::vector<UiVertex> vertices_;
    // The visible graphics in drawing order, each with the index of its sprite mask, or -1.
    std::vector<std::pair<GraphicCache*, int>> visibleGraphics_, lastVisibleGraphics_;
    std::vector<Rect> lastGraphicBounds_; // of the graphics in `lastVisibleGraphics_`
    std::vector<Rect> changedAreas_;      // since the last draw, in canvas units
    bool hasChanged_ = true, isPrepared_ = false;
    std::unique_ptr<VertexBuffer> vertexBuffer_;
    Counts paintCounts_;
};

} // namespace engine
