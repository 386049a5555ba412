#include "engine/render/land/Relief.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>
#include <vector>

#include "engine/services/Hardware.h"

namespace engine {

namespace {

constexpr int kReliefPixels = 1024; // along each side

// The corners of the facets: a grid whose points are moved at random.
class Corners {
  public:
    explicit Corners(int cellsPerSide) : cellsPerSide_(cellsPerSide) {
        std::mt19937 random(7);
        auto randomShift = [&random] { return static_cast<float>(random() % 1000) / 1000 - 0.5f; };
        for (int i = 0; i < cellsPerSide * cellsPerSide; ++i) {
            const float x = randomShift() * 0.75f, y = randomShift() * 0.75f;
            corners_.emplace_back(x, y, randomShift());
        }
    }
    Vector3 At(int x, int y) const {
        return corners_[static_cast<size_t>(y % cellsPerSide_ * cellsPerSide_ + x % cellsPerSide_)] +
               Vector3(x, y, 0);
    }

  private:
    int cellsPerSide_;
    std::vector<Vector3> corners_;
};

// Adds the light or shade of the facet a, b, c to the picture.
void AddFacet(Picture& picture, float pixelsPerCell, Vector3 a, Vector3 b, Vector3 c) {
    Vector3 normal = glm::normalize(glm::cross(b - a, c - a));
    float facetBrightness = std::clamp(0.55f * glm::dot(normal, Vector3(0.62f, 0.78f, 0)), -0.5f, 0.5f);
    const Vector3 minCorner = glm::min(a, glm::min(b, c)) * pixelsPerCell,
                  maxCorner = glm::max(a, glm::max(b, c)) * pixelsPerCell;
    // Returns the factors for computing how much of a pixel lies left of an edge. This smooths the edges.
    // Jagged ones would be visible through a scope.
    auto edgeFactors = [pixelsPerCell](Vector3 from, Vector3 to) {
        const Vector2 edgeNormal = glm::normalize(Vector2(from.y - to.y, to.x - from.x));
        return Vector3(edgeNormal, 0.5f - glm::dot(edgeNormal, Vector2(from)) * pixelsPerCell);
    };
    const std::array factorsByEdge{edgeFactors(a, b), edgeFactors(b, c), edgeFactors(c, a)};
    for (int y = static_cast<int>(std::floor(minCorner.y)) - 1; y <= static_cast<int>(maxCorner.y) + 1; ++y) {
        float firstX = minCorner.x - 1, lastX = maxCorner.x + 1; // the row's pixels that the facet may touch
        for (Vector3 edgeEquation : factorsByEdge) {
            const float crossingX =
                -(edgeEquation.y * (static_cast<float>(y) + 0.5f) + edgeEquation.z) / edgeEquation.x;
            if (edgeEquation.x > 0) firstX = std::max(firstX, crossingX - 1);
            if (edgeEquation.x < 0) lastX = std::min(lastX, crossingX);
        }
        for (int x = static_cast<int>(std::floor(firstX)); x <= static_cast<int>(std::floor(lastX)); ++x) {
            const Vector3 point(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 1);
            float brightnessChange = facetBrightness * 127;
            for (Vector3 edgeEquation : factorsByEdge)
                brightnessChange *= Clamp01(glm::dot(edgeEquation, point));
            uint8_t* pixel =
                picture.At((x + kReliefPixels) % kReliefPixels, (y + kReliefPixels) % kReliefPixels);
            pixel[0] = pixel[1] = pixel[2] =
                static_cast<uint8_t>(static_cast<float>(pixel[0]) + brightnessChange + 0.5f);
        }
    }
}

void AddFacets(Picture& picture, int cellsPerSide) {
    const Corners corners(cellsPerSide);
    const float pixelsPerCell = static_cast<float>(kReliefPixels) / static_cast<float>(cellsPerSide);
    for (int y = 0; y < cellsPerSide; ++y)
        for (int x = 0; x < cellsPerSide; ++x) {
            Vector3 a = corners.At(x, y), b = corners.At(x + 1, y), c = corners.At(x + 1, y + 1),
                    d = corners.At(x, y + 1);
            if ((x + y) % 2) {
                AddFacet(picture, pixelsPerCell, a, b, c);
                AddFacet(picture, pixelsPerCell, a, c, d);
            } else {
                AddFacet(picture, pixelsPerCell, a, b, d);
                AddFacet(picture, pixelsPerCell, b, c, d);
            }
        }
}

} // namespace

std::shared_ptr<Texture> Relief() {
    static const auto relief = [] {
        Picture picture(kReliefPixels, kReliefPixels, {0.5f, 0.5f, 0.5f, 1});
        // Even numbers, so that the diagonals of the cells also alternate where two tiles meet.
        for (int cellsPerSide : {4, 18}) AddFacets(picture, cellsPerSide);
        // Seen through a scope, the relief's pixels are about as large as the screen's, so it needs no
        // mipmaps. In software rendering, it isn't interpolated either, because that takes too long.
        const auto filter =
            Hardware::This().softwareRendering ? Texture::Filter::Nearest : Texture::Filter::Linear;
        auto texture = std::make_shared<Texture>(std::move(picture), filter, Texture::Wrap::Repeat);
        texture->SetGrey();
        return texture;
    }();
    return relief;
}

} // namespace engine
