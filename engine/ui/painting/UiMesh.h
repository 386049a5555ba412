// The triangles of a graphic, in its node's coordinates.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class Texture;

struct UiVertex {
    Vector2 position, uv;
    uint32_t color; // red in the lowest byte
    // Lowest byte: how much of the picture's colour is removed. Next byte: 0xFF for straight alpha.
    uint32_t effect = 0;
};

class UiMesh {
  public:
    // Triangles that share a picture.
    struct Part {
        std::shared_ptr<Texture> texture; // null = a page of the `UiAtlas`
        int page = kAnyPage;
        uint32_t firstIndex = 0, indexCount = 0;
    };
    static constexpr int kAnyPage = -1; // for plain colours, which every page has

    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;

    float pixelsPerUnit = 1; // on the screen; pictures drawn at exactly this scale are sharp
    bool isRotated = false;  // the node is rotated, so soft edges look better
    static constexpr Rect kEverywhere{-1e6f, -1e6f, 2e6f, 2e6f};
    // The graphic is opaque everywhere outside this part. Only used if the graphic fills the screen.
    Rect seeThroughArea = kEverywhere;
    // How the mesh is aligned to pixels if its node is neither rotated nor scaled: each corner by itself, or
    // the mesh as a whole.
    enum class Snap { Corners, Whole } snap = Snap::Corners;

    void Clear();

    // Uses this texture for the triangles that follow. Pictures from files have straight alpha: their
    // colours aren't multiplied by their opacity.
    void Use(std::shared_ptr<Texture> texture, bool hasStraightAlpha = true);
    void UsePage(int page);

    // Returns the vertex's index. Without `uv`, the vertex has a plain colour.
    uint32_t Vertex(Vector2 position, Color color);
    uint32_t Vertex(Vector2 position, Color color, Vector2 uv);
    void Triangle(uint32_t a, uint32_t b, uint32_t c);
    void Quad(const Rect& rect, Color color);
    void Quad(const Rect& rect, Color color, const Rect& uv);

  private:
    void BeginPart(std::shared_ptr<Texture> texture, int page);
    uint32_t currentEffect_ = 0;
};

} // namespace engine
