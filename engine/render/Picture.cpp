#include "engine/render/Picture.h"

#include <cstdio>
#include <cstring>
#include <memory>

#include <stb_image.h>
#include <stb_image_write.h>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/render/Qoi.h"

namespace engine {

namespace {
constexpr int kMostPixelsARow = 16384; // what graphics cards take

void TurnOver(uint8_t* to, const uint8_t* from, int width, int height) {
    size_t row = static_cast<size_t>(width) * 4;
    for (int y = 0; y < height; ++y) std::memcpy(to + row * (height - 1 - y), from + row * y, row);
}
} // namespace

Picture::Picture(int w, int h, Color fill) : width(w), height(h), rgba(static_cast<size_t>(w) * h * 4) {
    const uint8_t pixel[4] = {
        static_cast<uint8_t>(fill.r * 255 + 0.5f), static_cast<uint8_t>(fill.g * 255 + 0.5f),
        static_cast<uint8_t>(fill.b * 255 + 0.5f), static_cast<uint8_t>(fill.a * 255 + 0.5f)};
    if (fill != Color{0, 0, 0, 0}) // as it is by now
        for (size_t i = 0; i < rgba.size(); i += 4) std::memcpy(&rgba[i], pixel, 4);
}

Picture Picture::Read(std::string_view file) {
    if (file.starts_with(kQoiMark)) return ReadQoi(file);
    const auto* bytes = reinterpret_cast<const stbi_uc*>(file.data());
    int size = static_cast<int>(std::min<size_t>(file.size(), 1u << 30)), width = 0, height = 0, channels = 0;
    // The header first: a damaged one may ask for more memory than there is.
    if (!stbi_info_from_memory(bytes, size, &width, &height, &channels))
        throw AssetError(std::string("no picture that can be read: ") + stbi_failure_reason());
    if (width > kMostPixelsARow || height > kMostPixelsARow)
        throw AssetError("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                         " is too large");
    std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(bytes, size, &width, &height, &channels, 4), stbi_image_free);
    if (!pixels) throw AssetError(std::string("damaged picture: ") + stbi_failure_reason());
    Picture image;
    image.width = width;
    image.height = height;
    image.rgba.resize(static_cast<size_t>(width) * height * 4);
    TurnOver(image.rgba.data(), pixels.get(), width, height);
    return image;
}

namespace {
void Append(void* to, void* data, int size) {
    static_cast<std::string*>(to)->append(static_cast<const char*>(data), static_cast<size_t>(size));
}
} // namespace

std::string Picture::Png() const {
    std::string png;
    std::vector<uint8_t> turned(rgba.size());
    TurnOver(turned.data(), rgba.data(), width, height);
    stbi_write_png_to_func(Append, &png, width, height, 4, turned.data(), width * 4);
    return png;
}

std::string Picture::Jpeg() const {
    constexpr int kQuality = 90; // flat colours show faults early
    std::string jpeg;
    std::vector<uint8_t> turned(rgba.size());
    TurnOver(turned.data(), rgba.data(), width, height);
    stbi_write_jpg_to_func(Append, &jpeg, width, height, 4, turned.data(), kQuality);
    return jpeg;
}

std::string Picture::Qoi() const {
    return WriteQoi(*this);
}

bool Picture::Save(const std::string& path) const {
    std::string bytes = path.ends_with(".jpg") ? Jpeg() : Png();
    std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "wb"),
                                               [](FILE* f) { return f ? std::fclose(f) : 0; });
    bool written = file && std::fwrite(bytes.data(), 1, bytes.size(), file.get()) == bytes.size();
    written = file && std::fclose(file.release()) == 0 && written;
    if (!written) Log::Error("can't write the picture " + path);
    return written;
}

} // namespace engine
