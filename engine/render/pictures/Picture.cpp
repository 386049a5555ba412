#include "engine/render/pictures/Picture.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <memory>

#include <stb_image.h>
#include <stb_image_write.h>
#include <turbojpeg.h>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/render/pictures/Qoi.h"

namespace engine {

namespace {
// Called before memory is allocated, because a damaged header can claim any size.
void CheckSize(int width, int height, size_t fileSize) {
    constexpr int kMaxSide = 16384; // the limit of graphics cards
    constexpr uint64_t kMaxPixels = 1 << 26;
    constexpr uint64_t kMaxPixelsPerByte = 8 * 1032; // in a PNG of a single colour
    const uint64_t pixelCount = uint64_t(width) * uint64_t(height);
    if (width > kMaxSide || height > kMaxSide ||
        pixelCount > std::min<uint64_t>(kMaxPixels, fileSize * kMaxPixelsPerByte))
        throw AssetError("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                         " is too large");
}

void CopyRowsFlipped(uint8_t* to, const uint8_t* from, int width, int height) {
    size_t rowBytes = static_cast<size_t>(width) * 4;
    for (int y = 0; y < height; ++y)
        std::memcpy(to + rowBytes * (height - 1 - y), from + rowBytes * y, rowBytes);
}
} // namespace

Picture::Picture(int w, int h, Color fillColor) : width(w), height(h), rgba(static_cast<size_t>(w) * h * 4) {
    const uint8_t pixel[4] = {
        static_cast<uint8_t>(fillColor.r * 255 + 0.5f), static_cast<uint8_t>(fillColor.g * 255 + 0.5f),
        static_cast<uint8_t>(fillColor.b * 255 + 0.5f), static_cast<uint8_t>(fillColor.a * 255 + 0.5f)};
    if (fillColor != Color{0, 0, 0, 0}) // the bytes are 0 already
        for (size_t i = 0; i < rgba.size(); i += 4) std::memcpy(&rgba[i], pixel, 4);
}

namespace {

Picture ReadPng(std::string_view file) {
    const auto* bytes = reinterpret_cast<const stbi_uc*>(file.data());
    const int fileSize = static_cast<int>(std::min<size_t>(file.size(), 1u << 30));
    int width = 0, height = 0, channelCount = 0;
    if (!stbi_info_from_memory(bytes, fileSize, &width, &height, &channelCount))
        throw AssetError(std::string("no picture that can be read: ") + stbi_failure_reason());
    CheckSize(width, height, file.size());
    std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(bytes, fileSize, &width, &height, &channelCount, 4), stbi_image_free);
    if (!pixels) throw AssetError(std::string("damaged picture: ") + stbi_failure_reason());
    Picture image(width, height);
    CopyRowsFlipped(image.rgba.data(), pixels.get(), width, height);
    return image;
}

// Doesn't use the library that reads PNGs, because that reads outside its buffers if a JPEG's tables are
// damaged.
Picture ReadJpeg(std::string_view file) {
    const std::unique_ptr<void, int (*)(void*)> decoder(tjInitDecompress(), tjDestroy);
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    int width = 0, height = 0, subsampling = 0, colorSpace = 0;
    auto throwIfFailed = [&](int errorCode) {
        if (errorCode != 0)
            throw AssetError(std::string("damaged picture: ") + tjGetErrorStr2(decoder.get()));
    };
    throwIfFailed(
        tjDecompressHeader3(decoder.get(), bytes, file.size(), &width, &height, &subsampling, &colorSpace));
    CheckSize(width, height, file.size());
    Picture image(width, height);
    throwIfFailed(tjDecompress2(decoder.get(), bytes, file.size(), image.rgba.data(), width, 0, height,
                                TJPF_RGBA, TJFLAG_BOTTOMUP | TJFLAG_ACCURATEDCT));
    return image;
}

} // namespace

Picture Picture::Read(std::string_view file) {
    if (file.starts_with(kQoiMark)) return ReadQoi(file);
    if (file.starts_with("\x89PNG")) return ReadPng(file);
    if (file.starts_with("\xff\xd8")) return ReadJpeg(file);
    throw AssetError("this is no PNG, JPEG or QOI picture");
}

namespace {
void AppendBytes(void* output, void* data, int size) {
    static_cast<std::string*>(output)->append(static_cast<const char*>(data), static_cast<size_t>(size));
}
} // namespace

std::string Picture::Png() const {
    std::string png;
    std::vector<uint8_t> flippedPixels(rgba.size());
    CopyRowsFlipped(flippedPixels.data(), rgba.data(), width, height);
    stbi_write_png_to_func(AppendBytes, &png, width, height, 4, flippedPixels.data(), width * 4);
    return png;
}

std::string Picture::Jpeg() const {
    constexpr int kQuality = 90; // flat colours show artefacts below that
    std::string jpeg;
    std::vector<uint8_t> flippedPixels(rgba.size());
    CopyRowsFlipped(flippedPixels.data(), rgba.data(), width, height);
    stbi_write_jpg_to_func(AppendBytes, &jpeg, width, height, 4, flippedPixels.data(), kQuality);
    return jpeg;
}

std::string Picture::Qoi() const {
    return WriteQoi(*this);
}

bool Picture::Save(const std::string& path) const {
    std::string bytes = path.ends_with(".jpg") ? Jpeg() : Png();
    std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "wb"),
                                               [](FILE* f) { return f ? std::fclose(f) : 0; });
    bool isWritten = file && std::fwrite(bytes.data(), 1, bytes.size(), file.get()) == bytes.size();
    isWritten = file && std::fclose(file.release()) == 0 && isWritten;
    if (!isWritten) Log::Error("can't write the picture " + path);
    return isWritten;
}

} // namespace engine
