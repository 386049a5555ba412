#include "engine/render/Relief.h"

#include <cmath>
#include <random>

namespace engine {

namespace {

constexpr int kCells = 14, kPixels = 512; // along each side

// Corners of the facets: on a lattice, shaken.
struct Corners {
    Vector3 at[kCells][kCells];

    Corners() {
        std::mt19937 dice(7);
        auto shake = [&dice] { return static_cast<float>(dice() % 1000) / 1000 - 0.5f; };
        for (auto& row : at)
            for (Vector3& corner : row) {
                corner.x = shake() * 0.75f;
                corner.y = shake() * 0.75f;
                corner.z = shake();
            }
    }
    Vector3 Of(int x, int y) const {
        auto wrapped = [](int cell) { return (cell % kCells + kCells) % kCells; };
        return at[wrapped(y)][wrapped(x)] + Vector3(x, y, 0);
    }
};

void Fill(Picture& picture, Vector3 a, Vector3 b, Vector3 c) {
    Vector3 facing = glm::normalize(glm::cross(b - a, c - a));
    float light = std::clamp(0.5f + 0.55f * glm::dot(facing, Vector3(0.62f, 0.78f, 0)), 0.0f, 1.0f);
    auto value = static_cast<uint8_t>(light * 255);
    const float scale = static_cast<float>(kPixels) / kCells;
    Vector3 low = glm::min(a, glm::min(b, c)) * scale, high = glm::max(a, glm::max(b, c)) * scale;
    auto left = [](Vector3 from, Vector3 to, Vector2 point) {
        return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x) >= 0;
    };
    for (int y = static_cast<int>(std::floor(low.y)); y <= static_cast<int>(high.y); ++y)
        for (int x = static_cast<int>(std::floor(low.x)); x <= static_cast<int>(high.x); ++x) {
            Vector2 point = (Vector2(x, y) + 0.5f) / scale;
            if (!left(a, b, point) || !left(b, c, point) || !left(c, a, point)) continue;
            uint8_t* pixel = picture.At((x + kPixels) % kPixels, (y + kPixels) % kPixels);
            pixel[0] = pixel[1] = pixel[2] = value;
        }
}

} // namespace

std::shared_ptr<Texture> Relief() {
    static const auto relief = [] {
        Picture picture(kPixels, kPixels, {0.5f, 0.5f, 0.5f, 1});
        Corners corners;
        for (int y = 0; y < kCells; ++y)
            for (int x = 0; x < kCells; ++x) {
                Vector3 a = corners.Of(x, y), b = corners.Of(x + 1, y), c = corners.Of(x + 1, y + 1),
                        d = corners.Of(x, y + 1);
                if ((x + y) % 2) {
                    Fill(picture, a, b, c);
                    Fill(picture, a, c, d);
                } else {
                    Fill(picture, a, b, d);
                    Fill(picture, b, c, d);
                }
            }
        return std::make_shared<Texture>(std::move(picture), Texture::Filter::Smooth, Texture::Wrap::Repeat);
    }();
    return relief;
}

} // namespace engine
