// Triangles of one graphic, in its node's own coordinates.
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
    // Lowest byte: share of the picture's colour that is taken away; next: see `UiMesh::Use`.
    uint32_t effect = 0;
};

class UiMesh {
  public:
    // Triangles that share a picture.
    struct Part {
        std::shared_ptr<Texture> texture; // none: a page of the UI's own
        int page = kAnyPage;
        uint32_t firstIndex = 0, indexCount = 0;
    };
    static constexpr int kAnyPage = -1; // plain colours are on every one

    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;

    float pixelsPerUnit = 1; // on the screen: what is drawn at its own size is sharp
    bool turned = false;     // its edges run across pixels: what has soft ones looks better
    // Where it isn't opaque, or may not be; looked at only when it fills the screen.
    static constexpr Rect kEverywhere{-1e6f, -1e6f, 2e6f, 2e6f};
    Rect open = kEverywhere;
    // On a node that is neither turned nor scaled, corners come to lie between pixels; or the whole mesh
    // does.
    enum class Snap { Corners, Whole } snap = Snap::Corners;

    void Clear();

    // What follows is drawn from this texture. Pictures from files are `straight`: their colours are not
    // multiplied by their opacity.
    void Use(std::shared_ptr<Texture> texture, bool straight = true);
    void UsePage(int page);

    // Returns the vertex's number. Without a place in the picture it has a plain colour.
    uint32_t Vertex(Vector2 position, Color color);
    uint32_t Vertex(Vector2 position, Color color, Vector2 uv);
    void Triangle(uint32_t a, uint32_t b, uint32_t c);
    void Quad(const Rect& rect, Color color);
    void Quad(const Rect& rect, Color color, const Rect& uv);

  private:
    void Begin(std::shared_ptr<Texture> texture, int page);
    uint32_t effect_ = 0;
};

} // namespace engine
