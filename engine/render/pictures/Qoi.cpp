#include "engine/render/pictures/Qoi.h"

#include <climits>
#include <cstring>

#include "engine/assets/Assets.h"

namespace {
// The library's next allocation is made in this vector, which avoids copying the result.
thread_local std::vector<uint8_t>* output;
void* Output(size_t size) {
    output->resize(size);
    return output->data();
}
} // namespace

#define QOI_MALLOC(SIZE) Output(static_cast<size_t>(SIZE))
#define QOI_FREE(MEMORY)
#define QOI_NO_STDIO
#define QOI_IMPLEMENTATION
#include <qoi.h>

namespace engine {

namespace {

constexpr std::string_view kEnd{"\0\0\0\0\0\0\0\1", 8};

uint32_t NumberAt(std::string_view file, size_t at) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i) number = number << 8 | static_cast<uint8_t>(file[at + i]);
    return number;
}

void FlipRows(Picture& picture) {
    std::vector<uint8_t> row(size_t{4} * picture.width);
    for (int below = 0, above = picture.height - 1; below < above; ++below, --above) {
        std::memcpy(row.data(), picture.At(0, below), row.size());
        std::memcpy(picture.At(0, below), picture.At(0, above), row.size());
        std::memcpy(picture.At(0, above), row.data(), row.size());
    }
}

} // namespace

Picture ReadQoi(std::string_view file) {
    constexpr uint32_t kMost = 16384; // width and height in pixels; the limit of graphics cards
    constexpr uint64_t kLongestRun = 62;
    if (file.size() < QOI_HEADER_SIZE + kEnd.size() || file.size() > INT_MAX || !file.ends_with(kEnd))
        throw AssetError("an incomplete picture");
    const uint32_t width = NumberAt(file, 4), height = NumberAt(file, 8);
    // A byte encodes at most 62 pixels. Refuses larger sizes, because a damaged header can claim any.
    if (width > kMost || height > kMost || uint64_t{width} * height > file.size() * kLongestRun)
        throw AssetError("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                         " that isn't in its file");
    Picture picture;
    output = &picture.rgba;
    qoi_desc form{};
    if (!qoi_decode(file.data(), static_cast<int>(file.size()), &form, 4))
        throw AssetError("a picture with a damaged header");
    picture.width = static_cast<int>(width);
    picture.height = static_cast<int>(height);
    FlipRows(picture);
    return picture;
}

std::string WriteQoi(const Picture& picture) {
    Picture upright = picture;
    FlipRows(upright);
    std::vector<uint8_t> file;
    output = &file;
    const qoi_desc form{static_cast<unsigned>(picture.width), static_cast<unsigned>(picture.height), 4,
                        QOI_SRGB};
    int size = 0;
    if (!qoi_encode(upright.rgba.data(), &form, &size)) throw AssetError("a picture that can't be written");
    return {file.begin(), file.begin() + size};
}

} // namespace engine
