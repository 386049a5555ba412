#include "engine/render/pictures/Qoi.h"

#include <climits>
#include <cstring>

#include "engine/assets/Assets.h"

namespace {
// The library's next allocation is made in this vector, which avoids copying the result.
thread_local std::vector<uint8_t>* outputBytes;
void* AllocateOutput(size_t size) {
    outputBytes->resize(size);
    return outputBytes->data();
}
} // namespace

#define QOI_MALLOC(SIZE) AllocateOutput(static_cast<size_t>(SIZE))
#define QOI_FREE(MEMORY)
#define QOI_NO_STDIO
#define QOI_IMPLEMENTATION
#include <qoi.h>

namespace engine {

namespace {

constexpr std::string_view kEndMark{"\0\0\0\0\0\0\0\1", 8};

uint32_t ReadNumber(std::string_view file, size_t position) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i) number = number << 8 | static_cast<uint8_t>(file[position + i]);
    return number;
}

void FlipRows(Picture& picture) {
    std::vector<uint8_t> rowCopy(size_t{4} * picture.width);
    for (int lowerRow = 0, upperRow = picture.height - 1; lowerRow < upperRow; ++lowerRow, --upperRow) {
        std::memcpy(rowCopy.data(), picture.At(0, lowerRow), rowCopy.size());
        std::memcpy(picture.At(0, lowerRow), picture.At(0, upperRow), rowCopy.size());
        std::memcpy(picture.At(0, upperRow), rowCopy.data(), rowCopy.size());
    }
}

} // namespace

Picture ReadQoi(std::string_view file) {
    constexpr uint32_t kMaxSide = 16384; // width and height in pixels; the limit of graphics cards
    constexpr uint64_t kMaxPixelsPerByte = 62;
    if (file.size() < QOI_HEADER_SIZE + kEndMark.size() || file.size() > INT_MAX || !file.ends_with(kEndMark))
        throw AssetError("an incomplete picture");
    const uint32_t width = ReadNumber(file, 4), height = ReadNumber(file, 8);
    // A byte encodes at most 62 pixels. Refuses larger sizes, because a damaged header can claim any.
    if (width > kMaxSide || height > kMaxSide || uint64_t{width} * height > file.size() * kMaxPixelsPerByte)
        throw AssetError("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                         " that isn't in its file");
    Picture picture;
    outputBytes = &picture.rgba;
    qoi_desc description{};
    if (!qoi_decode(file.data(), static_cast<int>(file.size()), &description, 4))
        throw AssetError("a picture with a damaged header");
    picture.width = static_cast<int>(width);
    picture.height = static_cast<int>(height);
    FlipRows(picture);
    return picture;
}

std::string WriteQoi(const Picture& picture) {
    Picture flippedPicture = picture;
    FlipRows(flippedPicture);
    std::vector<uint8_t> bytes;
    outputBytes = &bytes;
    const qoi_desc description{static_cast<unsigned>(picture.width), static_cast<unsigned>(picture.height), 4,
                               QOI_SRGB};
    int encodedSize = 0;
    if (!qoi_encode(flippedPicture.rgba.data(), &description, &encodedSize))
        throw AssetError("a picture that can't be written");
    return {bytes.begin(), bytes.begin() + encodedSize};
}

} // namespace engine
