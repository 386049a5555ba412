#include "engine/ui/painting/UiMesh.h"

#include "engine/ui/painting/UiAtlas.h"

namespace engine {

namespace {
uint32_t PackedColor(Color color) {
    return ToByte(color.r) | ToByte(color.g) << 8 | ToByte(color.b) << 16 | ToByte(color.a) << 24;
}
constexpr uint32_t kStraightAlphaEffect = 0xFF00;
} // namespace

void UiMesh::Clear() {
    vertices.clear();
    indices.clear();
    parts.clear();
    snap = Snap::Corners;
    seeThroughArea = kEverywhere;
    currentEffect_ = 0;
}

void UiMesh::BeginPart(std::shared_ptr<Texture> texture, int page) {
    if (!parts.empty()) {
        Part& lastPart = parts.back();
        if (lastPart.texture == texture && (lastPart.page == page || lastPart.page == kAnyPage)) {
            lastPart.page = page;
            return;
        }
    }
    parts.push_back({std::move(texture), page, static_cast<uint32_t>(indices.size()), 0});
}

void UiMesh::Use(std::shared_ptr<Texture> texture, bool hasStraightAlpha) {
    BeginPart(std::move(texture), kAnyPage);
    currentEffect_ = hasStraightAlpha ? kStraightAlphaEffect : 0;
}

void UiMesh::UsePage(int page) {
    BeginPart(nullptr, page);
    currentEffect_ = 0;
}

uint32_t UiMesh::Vertex(Vector2 position, Color color) {
    return Vertex(position, color, UiAtlas::WhiteUv());
}

uint32_t UiMesh::Vertex(Vector2 position, Color color, Vector2 uv) {
    vertices.push_back({position, uv, PackedColor(color), currentEffect_});
    return static_cast<uint32_t>(vertices.size() - 1);
}

void UiMesh::Triangle(uint32_t a, uint32_t b, uint32_t c) {
    if (parts.empty()) BeginPart(nullptr, kAnyPage);
    indices.insert(indices.end(), {a, b, c});
    parts.back().indexCount += 3;
}

void UiMesh::Quad(const Rect& rect, Color color) {
    Quad(rect, color, {UiAtlas::WhiteUv().x, UiAtlas::WhiteUv().y, 0, 0});
}

void UiMesh::Quad(const Rect& rect, Color color, const Rect& uv) {
    Vector2 min = rect.Min(), max = rect.Max();
    uint32_t firstVertex = Vertex(min, color, uv.Min());
    Vertex({min.x, max.y}, color, {uv.x, uv.y + uv.height});
    Vertex(max, color, uv.Max());
    Vertex({max.x, min.y}, color, {uv.x + uv.width, uv.y});
    Triangle(firstVertex, firstVertex + 1, firstVertex + 2);
    Triangle(firstVertex, firstVertex + 2, firstVertex + 3);
}

} // namespace engine
