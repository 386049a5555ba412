#include "engine/render/pictures/Texture.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <epoxy/gl.h>

#include "engine/render/Display.h"
#include "engine/render/pictures/Resize.h"

namespace engine {

namespace {
std::shared_ptr<Asset> ReadTexture(const AssetSource& source) {
    auto texture = std::make_shared<Texture>(Picture::Read(source.bytes), Texture::Filter::Smooth);
    // Makes the mipmaps now, maybe in a background thread: for a large picture, that takes two frames' time.
    if (Display::Current()) texture->MakeMipmaps();
    return texture;
}

// Returns a pink chequerboard, which is hard to overlook.
std::shared_ptr<Asset> MakeMissingTexture() {
    Picture image(8, 8, {1, 0, 1, 1});
    for (int y = 0; y < 8; ++y)
        for (int x = y % 2; x < 8; x += 2) std::memset(image.At(x, y), 0, 3);
    return std::make_shared<Texture>(std::move(image), Texture::Filter::Nearest, Texture::Wrap::Repeat);
}
} // namespace
REGISTER_ASSET(Texture, "texture", (".png", ".jpg", ".jpeg"), ReadTexture, MakeMissingTexture)

Texture::Texture(Picture image, Filter filter, Wrap wrap)
    : width_(image.width), height_(image.height), image_(std::move(image)), filter_(filter), wrap_(wrap) {}

Texture::Texture(int width, int height) : width_(width), height_(height) {}

Texture::~Texture() {
    if (handle_) glDeleteTextures(1, handle_.Address());
}

std::shared_ptr<Texture> Texture::White() {
    static const auto white = std::make_shared<Texture>(Picture(1, 1, {1, 1, 1, 1}), Filter::Nearest);
    return white;
}

void Texture::Write(int x, int y, const Picture& picture) {
    if (x < 0 || y < 0 || x + picture.width > width_ || y + picture.height > height_)
        throw std::out_of_range("a texture is written beyond its edge");
    if (image_.rgba.empty()) {
        if (!Handle()) return;
        glBindTexture(GL_TEXTURE_2D, handle_);
        return UploadPart(0, picture, {0, 0, picture.width, picture.height}, x, y);
    }
    pendingMipmaps_.clear();
    for (int row = 0; row < picture.height; ++row)
        std::memcpy(image_.At(x, y + row), picture.At(0, row), static_cast<size_t>(picture.width) * 4);
    // Keeps the changed parts separate. A single rectangle around two distant glyphs would be so large that
    // uploading it delays the frame.
    if (handle_) staleParts_.push_back({x, y, picture.width, picture.height});
}

void Texture::MakeMipmaps() {
    pendingMipmaps_.clear();
    for (const Picture* largerMipmap = &image_; largerMipmap->width > 1 || largerMipmap->height > 1;
         largerMipmap = &pendingMipmaps_.back())
        pendingMipmaps_.push_back(largerMipmap->width > 1 && largerMipmap->height > 1
                                      ? Halved(*largerMipmap)
                                      : Resized(*largerMipmap, std::max(largerMipmap->width / 2, 1),
                                                std::max(largerMipmap->height / 2, 1)));
}

void Texture::SetFilter(Filter filter) {
    areSamplingSettingsStale_ |= filter != filter_;
    // Marks a pixel as changed, because `Handle` only makes mipmaps after a change.
    if (filter == Filter::Smooth && handle_) staleParts_.push_back({0, 0, 1, 1});
    filter_ = filter;
}

// Uploads a part of the picture to the position x, y of a mipmap level.
void Texture::UploadPart(int mipmapLevel, const Picture& picture, const Part& part, int x, int y) {
    const void* pixels = picture.At(part.x, part.y);
    std::vector<uint8_t> redValues;
    if (isGrey_) {
        for (int row = 0; row < part.height; ++row)
            for (int i = 0; i < part.width; ++i) redValues.push_back(*picture.At(part.x + i, part.y + row));
        pixels = redValues.data();
    }
    glPixelStorei(GL_UNPACK_ROW_LENGTH, isGrey_ ? part.width : picture.width);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, mipmapLevel, x, y, part.width, part.height, isGrey_ ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void Texture::AllocateMipmapLevel(int level, int width, int height) {
    glTexImage2D(GL_TEXTURE_2D, level, isGrey_ ? GL_R8 : GL_RGBA8, width, height, 0,
                 isGrey_ ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
}

void Texture::CreateHandle() {
    unsigned textureName = 0;
    glGenTextures(1, &textureName);
    handle_ = textureName;
    areSamplingSettingsStale_ = true;
    glBindTexture(GL_TEXTURE_2D, textureName);
    AllocateMipmapLevel(0, width_, height_);
    staleParts_.clear();
    if (!image_.rgba.empty()) staleParts_.push_back({0, 0, width_, height_});
}

void Texture::UploadStaleParts() {
    glBindTexture(GL_TEXTURE_2D, handle_);
    for (const Part& part : staleParts_) UploadPart(0, image_, part, part.x, part.y);
    staleParts_.clear();
    if (filter_ != Filter::Smooth) return;
    // Makes the mipmaps on the CPU. `glGenerateMipmap` would make the software renderer compile shaders.
    if (pendingMipmaps_.empty()) MakeMipmaps();
    for (int level = 1; const Picture& mipmap : pendingMipmaps_) {
        AllocateMipmapLevel(level, mipmap.width, mipmap.height);
        UploadPart(level++, mipmap, {0, 0, mipmap.width, mipmap.height}, 0, 0);
    }
    pendingMipmaps_ = {};
}

unsigned Texture::Handle() {
    if (!Display::Current() || !width_) return 0;
    if (!handle_) CreateHandle();
    if (!staleParts_.empty()) UploadStaleParts();
    return handle_;
}

void Texture::Bind(int textureUnit) {
    glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(textureUnit));
    unsigned textureName = Handle();
    glBindTexture(GL_TEXTURE_2D, textureName);
    if (!textureName || !areSamplingSettingsStale_) return;
    areSamplingSettingsStale_ = false;
    int magnifyFilter = filter_ == Filter::Nearest ? GL_NEAREST : GL_LINEAR;
    int wrapMode = wrap_ == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magnifyFilter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    filter_ == Filter::Smooth ? GL_LINEAR_MIPMAP_NEAREST : magnifyFilter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrapMode);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrapMode);
}

} // namespace engine
