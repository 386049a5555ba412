// Triangles of one graphic, in its node's own coordinates.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class Sprite;
class Texture;

struct UiVertex {
    Vector2 position;
    Vector2 uv;
    uint32_t color;      // red in the lowest byte
    uint32_t effect = 0; // lowest byte: how much of the picture's colour is taken away
};

uint32_t Packed(Color color);

class UiMesh {
  public:
    // Triangles that share a picture.
    struct Part {
        const Texture* texture; // null: a page of the UI's own atlas
        int page;
        uint32_t firstIndex, indexCount;
    };
    std::vector<UiVertex> vertices;
    std::vector<uint16_t> indices;
    std::vector<Part> parts;
    std::vector<std::shared_ptr<const void>> held; // what the pictures need while it is drawn

    void Clear();
    bool Empty() const { return indices.empty(); }

    // What follows is drawn from this texture.
    void Use(const std::shared_ptr<Texture>& texture);
    void UsePage(int page);

    // Plain colour; returns the vertex's number.
    int Vertex(Vector2 position, Color color);
    int Vertex(Vector2 position, Color color, Vector2 uv);
    void Triangle(int a, int b, int c);
    void Quad(const Rect& rect, Color color);
    // `uv` from the picture's lower left to its upper right corner.
    void Quad(const Rect& rect, Color color, const Rect& uv);

  private:
    void Begin(const Texture* texture, int page);
};

} // namespace engine
