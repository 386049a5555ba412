// Draws a canvas: keeps what each graphic looks like, builds anew only what has changed, and puts all of it
// together into as few draws as the order on the canvas allows.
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

// What is kept of a graphic between frames.
struct DrawnGraphic {
    UiMesh mesh; // as built, in the node's coordinates
    bool built = false;
    Rect rect, reach; // that of the node, and what the mesh covers
    Color color;
    uint32_t generation = 0;

    uint32_t drawings = 0; // of the pictures of cameras that it shows

    uint32_t transformVersion = 0;
    Stamp placedIn; // what else its place on the canvas depends on
    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<UiMesh::Part> parts;
    Rect bounds;
    bool effects = false;                          // it was greyed, or has a picture that needs it
    Rect open = UiMesh::kEverywhere;               // what lies below it is seen only there
    bool Hides() const { return open.width <= 0; } // all of that
};

class CanvasPainter {
  public:
    CanvasPainter();
    ~CanvasPainter();

    // Into the picture that is being drawn, `size` pixels large; or only into those parts of it.
    void Draw(Canvas& canvas, Vector2 size, const std::vector<Rect>& parts = {});
    // Before that, in the same frame: finds out what it will be like.
    void Prepare(Canvas& canvas, Vector2 size);
    bool HidesAll() const; // all that lies below
    Rect Open() const;     // or only what lies outside this part of the picture, 0..1
    // Since it was last drawn; the pictures that cameras draw don't count.
    bool HasChanged() const { return changed_; }
    // The parts of the picture where it differs from what was last drawn, in pixels. They may overlap.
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
    void Place(DrawnGraphic& drawn, const CanvasNode& node, const Context& context);
    bool FillsScreen(const DrawnGraphic& drawn) const; // with nothing that shines through
    void CutOff(DrawnGraphic& drawn, const Clip& clip);
    void Join(const DrawnGraphic& drawn, int shape);
    void Send();
    void Show(const Batch& batch, const ShaderProgram*& used, Vector2 half);
    void FindChanges(const std::vector<Shape>& shapesBefore);

    float scale_ = 1;   // pixels for each canvas unit
    Vector2 middle_{0}; // of the picture, in pixels
    std::vector<Context> contexts_;
    std::vector<Clip> clips_;
    std::vector<Shape> shapes_;
    std::vector<Batch> batches_;
    std::vector<UiVertex> vertices_;
    // Graphics with the shape that masks them.
    std::vector<std::pair<DrawnGraphic*, int>> order_, lastOrder_;
    std::vector<Rect> lastBounds_; // of those in `lastOrder_`
    std::vector<Rect> stale_;      // canvas units: what changed since it was drawn
    bool changed_ = true, prepared_ = false;
    std::unique_ptr<VertexBuffer> buffer_;
    Counts counts_;
};

} // namespace engine
