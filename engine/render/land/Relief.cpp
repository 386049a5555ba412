#include "engine/render/land/Relief.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>
#include <vector>

#include "engine/services/Hardware.h"

namespace engine {

namespace {

constexpr int kPixels = 1024; // along each side

// The corners of the facets: a grid whose points are moved at random.
class Corners {
  public:
    explicit Corners(int cells) : cells_(cells) {
        std::mt19937 dice(7);
        auto shake = [&dice] { return static_cast<float>(dice() % 1000) / 1000 - 0.5f; };
        for (int i = 0; i < cells * cells; ++i) {
            const float x = shake() * 0.75f, y = shake() * 0.75f;
            at_.emplace_back(x, y, shake());
        }
    }
    Vector3 Of(int x, int y) const {
        return at_[static_cast<size_t>(y % cells_ * cells_ + x % cells_)] + Vector3(x, y, 0);
    }

  private:
    int cells_;
    std::vector<Vector3> at_;
};

// Adds the light or shade of the facet a, b, c to the picture.
void AddFacet(Picture& picture, float scale, Vector3 a, Vector3 b, Vector3 c) {
    Vector3 facing = glm::normalize(glm::cross(b - a, c - a));
    float light = std::clamp(0.55f * glm::dot(facing, Vector3(0.62f, 0.78f, 0)), -0.5f, 0.5f);
    const Vector3 low = glm::min(a, glm::min(b, c)) * scale, high = glm::max(a, glm::max(b, c)) * scale;
    // Returns the factors for computing how much of a pixel lies left of an edge. This smooths the edges.
    // Jagged ones would be visible through a scope.
    auto edge = [scale](Vector3 from, Vector3 to) {
        const Vector2 aside = glm::normalize(Vector2(from.y - to.y, to.x - from.x));
        return Vector3(aside, 0.5f - glm::dot(aside, Vector2(from)) * scale);
    };
    const std::array edges{edge(a, b), edge(b, c), edge(c, a)};
    for (int y = static_cast<int>(std::floor(low.y)) - 1; y <= static_cast<int>(high.y) + 1; ++y) {
        float first = low.x - 1, last = high.x + 1; // the row's pixels that the facet may touch
        for (Vector3 each : edges) {
            const float meets = -(each.y * (static_cast<float>(y) + 0.5f) + each.z) / each.x;
            if (each.x > 0) first = std::max(first, meets - 1);
            if (each.x < 0) last = std::min(last, meets);
        }
        for (int x = static_cast<int>(std::floor(first)); x <= static_cast<int>(std::floor(last)); ++x) {
            const Vector3 point(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 1);
            float value = light * 127;
            for (Vector3 each : edges) value *= Clamp01(glm::dot(each, point));
            uint8_t* pixel = picture.At((x + kPixels) % kPixels, (y + kPixels) % kPixels);
            pixel[0] = pixel[1] = pixel[2] =
                static_cast<uint8_t>(static_cast<float>(pixel[0]) + value + 0.5f);
        }
    }
}

void AddFacets(Picture& picture, int cells) {
    const Corners corners(cells);
    const float scale = static_cast<float>(kPixels) / static_cast<float>(cells);
    for (int y = 0; y < cells; ++y)
        for (int x = 0; x < cells; ++x) {
            Vector3 a = corners.Of(x, y), b = corners.Of(x + 1, y), c = corners.Of(x + 1, y + 1),
                    d = corners.Of(x, y + 1);
            if ((x + y) % 2) {
                AddFacet(picture, scale, a, b, c);
                AddFacet(picture, scale, a, c, d);
            } else {
                AddFacet(picture, scale, a, b, d);
                AddFacet(picture, scale, b, c, d);
            }
        }
}

} // namespace

std::shared_ptr<Texture> Relief() {
    static const auto relief = [] {
        Picture picture(kPixels, kPixels, {0.5f, 0.5f, 0.5f, 1});
        // Even numbers, so that the diagonals of the cells also alternate where two tiles meet.
        for (int cells : {4, 18}) AddFacets(picture, cells);
        // Seen through a scope, the relief's pixels are about as large as the screen's, so it needs no
        // mipmaps. In software rendering, it isn't interpolated either, because that takes too long.
        const auto filter =
            Hardware::This().softwareRendering ? Texture::Filter::Nearest : Texture::Filter::Linear;
        auto made = std::make_shared<Texture>(std::move(picture), filter, Texture::Wrap::Repeat);
        made->SetGrey();
        return made;
    }();
    return relief;
}

} // namespace engine
