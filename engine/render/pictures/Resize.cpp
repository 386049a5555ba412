// Scales pictures like stb_image_resize, but in a quarter of the time. The player waits for this, because a
// window can't open before its pictures have been scaled.
#include "engine/render/pictures/Resize.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

// The four channels of a pixel, for SIMD instructions.
using Bytes = uint8_t __attribute__((vector_size(4)));
using Floats = float __attribute__((vector_size(16)));

// The weight of a pixel by its distance: Catmull-Rom for enlarging, Mitchell for reducing.
float CatmullRom(float away) {
    if (away < 1) return 1 - away * away * (2.5f - 1.5f * away);
    return away < 2 ? 2 - away * (4 + away * (0.5f * away - 2.5f)) : 0;
}
float Mitchell(float away) {
    if (away < 1) return (16 + away * away * (21 * away - 36)) / 18;
    return away < 2 ? (32 + away * (-60 + away * (36 - 7 * away))) / 18 : 0;
}

// The source pixels of each target pixel, and their weights, along one axis.
struct Weights {
    struct Range {
        int first, end; // source pixels
        size_t weights; // index of the first one's weight
    };
    std::vector<Range> ranges;
    std::vector<float> weights;

    Weights(int from, int to) {
        const float scale = static_cast<float>(to) / static_cast<float>(from);
        const float reach = 2 / std::min(scale, 1.0f);
        for (int i = 0; i < to; ++i) {
            const float middle = (static_cast<float>(i) + 0.5f) / scale;
            const int low = static_cast<int>(std::floor(middle - reach)),
                      high = static_cast<int>(std::ceil(middle + reach));
            const int first = std::clamp(low, 0, from - 1), end = std::clamp(high, first + 1, from);
            ranges.push_back({first, end, weights.size()});
            weights.resize(weights.size() + static_cast<size_t>(end - first));
            float* pixelWeights = weights.data() + ranges.back().weights;
            float all = 0;
            for (int pixel = low; pixel < high; ++pixel) { // beyond the edge, the last pixel is repeated
                const float away = std::abs(middle - static_cast<float>(pixel) - 0.5f);
                const float weight = scale > 1 ? CatmullRom(away) : Mitchell(away * scale);
                pixelWeights[std::clamp(pixel, first, end - 1) - first] += weight;
                all += weight;
            }
            for (int pixel = first; pixel < end; ++pixel) pixelWeights[pixel - first] /= all;
        }
    }
};

} // namespace

Picture Halved(const Picture& picture) {
    Picture half(picture.width / 2, picture.height / 2);
    const size_t row = static_cast<size_t>(picture.width) * 4;
    for (int y = 0; y < half.height; ++y) {
        const uint8_t* from = picture.At(0, y * 2);
        uint8_t* to = half.At(0, y);
        for (int x = 0; x < half.width; ++x, from += 8, to += 4) {
            // Adds up all four channels in two numbers: the first and the third, the second and the fourth.
            constexpr uint32_t kPair = 0x00FF00FF;
            uint32_t pixels[4], low = kPair / 255 * 2, high = low;
            std::memcpy(pixels, from, 8);
            std::memcpy(pixels + 2, from + row, 8);
            for (uint32_t pixel : pixels) {
                low += pixel & kPair;
                high += pixel >> 8 & kPair;
            }
            const uint32_t mean = (low >> 2 & kPair) | (high >> 2 & kPair) << 8;
            std::memcpy(to, &mean, 4);
        }
    }
    return half;
}

Picture Resized(const Picture& picture, int width, int height) {
    const Weights across(picture.width, width), up(picture.height, height);
    const auto row = static_cast<size_t>(width);
    size_t kept = 0; // the largest number of source rows for a target row
    for (const Weights::Range& range : up.ranges)
        kept = std::max(kept, static_cast<size_t>(range.end - range.first));
    std::vector<Floats> pixels(static_cast<size_t>(picture.width)), lines(kept * row), sum(row);
    // Returns the place of a source row that has been scaled to the new width.
    auto lineAt = [&](int y) { return &lines[static_cast<size_t>(y) % kept * row]; };

    Picture made(width, height);
    int read = 0;
    for (int y = 0; y < height; ++y) {
        const Weights::Range& rows = up.ranges[static_cast<size_t>(y)];
        for (read = std::max(read, rows.first); read < rows.end; ++read) {
            const uint8_t* from = picture.At(0, read);
            for (Floats& pixel : pixels) {
                Bytes bytes;
                std::memcpy(&bytes, from, 4);
                pixel = __builtin_convertvector(bytes, Floats);
                from += 4;
            }
            Floats* line = lineAt(read);
            for (const Weights::Range& range : across.ranges) {
                const float* weight = &across.weights[range.weights];
                Floats all{};
                for (int x = range.first; x < range.end; ++x)
                    all += pixels[static_cast<size_t>(x)] * *weight++;
                *line++ = all;
            }
        }
        std::fill(sum.begin(), sum.end(), Floats{0.5f, 0.5f, 0.5f, 0.5f}); // rounds
        for (int old = rows.first; old < rows.end; ++old) {
            const Floats* line = lineAt(old);
            const float weight = up.weights[rows.weights + static_cast<size_t>(old - rows.first)];
            for (size_t x = 0; x < row; ++x) sum[x] += line[x] * weight;
        }
        uint8_t* to = made.At(0, y);
        for (Floats pixel : sum) {
            constexpr Floats kNone{}, kMost{255, 255, 255, 255};
            pixel = pixel < kNone ? kNone : pixel > kMost ? kMost : pixel;
            const Bytes bytes = __builtin_convertvector(pixel, Bytes);
            std::memcpy(to, &bytes, 4);
            to += 4;
        }
    }
    return made;
}

} // namespace engine
