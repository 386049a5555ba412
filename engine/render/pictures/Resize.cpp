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
float CatmullRomWeight(float distance) {
    if (distance < 1) return 1 - distance * distance * (2.5f - 1.5f * distance);
    return distance < 2 ? 2 - distance * (4 + distance * (0.5f * distance - 2.5f)) : 0;
}
float MitchellWeight(float distance) {
    if (distance < 1) return (16 + distance * distance * (21 * distance - 36)) / 18;
    return distance < 2 ? (32 + distance * (-60 + distance * (36 - 7 * distance))) / 18 : 0;
}

// The source pixels of each target pixel, and their weights, along one axis.
struct Weights {
    struct Range {
        int first, end;     // source pixels
        size_t firstWeight; // index of the first one's weight
    };
    std::vector<Range> ranges;
    std::vector<float> weights;

    Weights(int sourceSize, int targetSize) {
        const float scale = static_cast<float>(targetSize) / static_cast<float>(sourceSize);
        const float radius = 2 / std::min(scale, 1.0f);
        for (int i = 0; i < targetSize; ++i) {
            const float centre = (static_cast<float>(i) + 0.5f) / scale;
            const int unclampedFirst = static_cast<int>(std::floor(centre - radius)),
                      unclampedEnd = static_cast<int>(std::ceil(centre + radius));
            const int first = std::clamp(unclampedFirst, 0, sourceSize - 1),
                      end = std::clamp(unclampedEnd, first + 1, sourceSize);
            ranges.push_back({first, end, weights.size()});
            weights.resize(weights.size() + static_cast<size_t>(end - first));
            float* pixelWeights = weights.data() + ranges.back().firstWeight;
            float weightSum = 0;
            // Beyond the edge, the last pixel is repeated.
            for (int pixel = unclampedFirst; pixel < unclampedEnd; ++pixel) {
                const float distance = std::abs(centre - static_cast<float>(pixel) - 0.5f);
                const float weight =
                    scale > 1 ? CatmullRomWeight(distance) : MitchellWeight(distance * scale);
                pixelWeights[std::clamp(pixel, first, end - 1) - first] += weight;
                weightSum += weight;
            }
            for (int pixel = first; pixel < end; ++pixel) pixelWeights[pixel - first] /= weightSum;
        }
    }
};

} // namespace

Picture Halved(const Picture& picture) {
    Picture halvedPicture(picture.width / 2, picture.height / 2);
    const size_t rowBytes = static_cast<size_t>(picture.width) * 4;
    for (int y = 0; y < halvedPicture.height; ++y) {
        const uint8_t* sourceBytes = picture.At(0, y * 2);
        uint8_t* targetBytes = halvedPicture.At(0, y);
        for (int x = 0; x < halvedPicture.width; ++x, sourceBytes += 8, targetBytes += 4) {
            // Adds up all four channels in two numbers: the first and the third, the second and the fourth.
            constexpr uint32_t kChannelPair = 0x00FF00FF;
            uint32_t pixels[4], evenChannels = kChannelPair / 255 * 2, oddChannels = evenChannels;
            std::memcpy(pixels, sourceBytes, 8);
            std::memcpy(pixels + 2, sourceBytes + rowBytes, 8);
            for (uint32_t pixel : pixels) {
                evenChannels += pixel & kChannelPair;
                oddChannels += pixel >> 8 & kChannelPair;
            }
            const uint32_t mean = (evenChannels >> 2 & kChannelPair) | (oddChannels >> 2 & kChannelPair) << 8;
            std::memcpy(targetBytes, &mean, 4);
        }
    }
    return halvedPicture;
}

Picture Resized(const Picture& picture, int width, int height) {
    const Weights columnWeights(picture.width, width), rowWeights(picture.height, height);
    const auto lineLength = static_cast<size_t>(width);
    size_t maxSourceRows = 0; // the largest number of source rows for a target row
    for (const Weights::Range& range : rowWeights.ranges)
        maxSourceRows = std::max(maxSourceRows, static_cast<size_t>(range.end - range.first));
    std::vector<Floats> sourcePixels(static_cast<size_t>(picture.width)),
        scaledLines(maxSourceRows * lineLength), targetLine(lineLength);
    // Returns a source row that has been scaled to the new width.
    auto scaledLineOf = [&](int y) {
        return &scaledLines[static_cast<size_t>(y) % maxSourceRows * lineLength];
    };

    Picture resizedPicture(width, height);
    int sourceRow = 0;
    for (int y = 0; y < height; ++y) {
        const Weights::Range& sourceRows = rowWeights.ranges[static_cast<size_t>(y)];
        for (sourceRow = std::max(sourceRow, sourceRows.first); sourceRow < sourceRows.end; ++sourceRow) {
            const uint8_t* sourceBytes = picture.At(0, sourceRow);
            for (Floats& pixel : sourcePixels) {
                Bytes bytes;
                std::memcpy(&bytes, sourceBytes, 4);
                pixel = __builtin_convertvector(bytes, Floats);
                sourceBytes += 4;
            }
            Floats* linePixel = scaledLineOf(sourceRow);
            for (const Weights::Range& range : columnWeights.ranges) {
                const float* weight = &columnWeights.weights[range.firstWeight];
                Floats weightedSum{};
                for (int x = range.first; x < range.end; ++x)
                    weightedSum += sourcePixels[static_cast<size_t>(x)] * *weight++;
                *linePixel++ = weightedSum;
            }
        }
        std::fill(targetLine.begin(), targetLine.end(), Floats{0.5f, 0.5f, 0.5f, 0.5f}); // rounds
        for (int row = sourceRows.first; row < sourceRows.end; ++row) {
            const Floats* line = scaledLineOf(row);
            const float weight =
                rowWeights.weights[sourceRows.firstWeight + static_cast<size_t>(row - sourceRows.first)];
            for (size_t x = 0; x < lineLength; ++x) targetLine[x] += line[x] * weight;
        }
        uint8_t* targetBytes = resizedPicture.At(0, y);
        for (Floats pixel : targetLine) {
            constexpr Floats kMin{}, kMax{255, 255, 255, 255};
            pixel = pixel < kMin ? kMin : pixel > kMax ? kMax : pixel;
            const Bytes bytes = __builtin_convertvector(pixel, Bytes);
            std::memcpy(targetBytes, &bytes, 4);
            targetBytes += 4;
        }
    }
    return resizedPicture;
}

} // namespace engine
