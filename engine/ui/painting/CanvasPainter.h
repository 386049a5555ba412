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
struct DrawnGraphic {
    UiMesh mesh; // as built, in the node's coordinates
    bool built = false;
    Rect rect, reach; // the node's rectangle, and the bounds of the mesh
    Color color;
    uint32_t generation = 0;

    // Counts how often cameras have drawn on the textures that the graphic shows, up to its last draw. If the
    // count has changed since, the graphic is drawn again.
    uint32_t drawings = 0;

    uint32_t transformVersion = 0;
    Stamp placedIn; // a hash of the opacity, the masks and whatever else `vertices` depend on
    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<UiMesh::Part> parts;
    Rect bounds;
    bool effects = false;            // the graphic is greyed, or its texture needs the shader with effects
    Rect open = UiMesh::kEverywhere; // the part of the canvas where graphics behind it may be visible
    bool Hides() const { return open.width <= 0; } // hides everything behind it
};

class CanvasPainter {
  public:
    CanvasPainter();
    ~CanvasPainter();

    // Draws the canvas on the current render target, which is `size` pixels large. If `parts` isn't empty,
    // draws only these parts.
    void Draw(Canvas& canvas, Vector2 size, const std::vector<Rect>& parts = {});
    // Finds out what `Draw` will draw, for the functions below. Call it before `Draw`, in the same frame.
    void Prepare(Canvas& canvas, Vector2 size);
    bool HidesAll() const; // whether the canvas hides everything below it
    // The part of the picture, 0..1, where something below the canvas may be visible.
    Rect Open() const;
    // Returns whether anything has changed since the last draw, apart from pictures that cameras draw.
    bool HasChanged() const { return changed_; }
    // Returns the parts of the picture that have changed since the last draw, in pixels. They may overlap.
    std::vector<Rect> ChangedParts() const;

    struct Counts {
        int draws = 0, graphics = 0, built = 0, placed = 0; // of the last frame
    };
    const Counts& LastFrame() const { return counts_; }

  private:
    struct Clip;
    struct Shape;
    struct Context;
    struct Batch;

    void Gather(Canvas& canvas);
    void Enter(const CanvasNode& node, Context& context);
    void AddClip(const CanvasNode& node, Context& context);
    void AddShape(const CanvasNode& node, Context& context);
    void Place(DrawnGraphic& drawn, const CanvasNode& node, const Context& context);
    bool FillsScreen(const DrawnGraphic& drawn) const; // and has no transparent vertices
    void CutOff(DrawnGraphic& drawn, const Clip& clip);
    void Join(const DrawnGraphic& drawn, int shape);
    void Send();
    void Show(const Batch& batch, const ShaderProgram*& used, Vector2 half);
    void FindChanges(const std::vector<Shape>& shapesBefore);

    float scale_ = 1;   // pixels per canvas unit
    Vector2 middle_{0}; // of the picture, in pixels
    std::vector<Context> contexts_;
    std::vector<Clip> clips_;
    std::vector<Shape> shapes_;
    std::vector<Batch> batches_;
    std::vector<UiVertex> vertices_;
    // The visible graphics in drawing order, each with the index of its sprite mask, or -1.
    std::vector<std::pair<DrawnGraphic*, int>> order_, lastOrder_;
    std::vector<Rect> lastBounds_; // of the graphics in `lastOrder_`
    std::vector<Rect> stale_;      // areas that changed since the last draw, in canvas units
    bool changed_ = true, prepared_ = false;
    std::unique_ptr<VertexBuffer> buffer_;
    Counts counts_;
};

} // namespace engine
