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
    // Beside the game, if it is read there: for a large picture they take as long as two frames.
    if (Display::Current()) texture->MakeCopies();
    return texture;
}

// Nobody misses a pink chequerboard.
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

Texture::~Texture() {
    if (handle_) glDeleteTextures(1, handle_.Address());
}

std::shared_ptr<Texture> Texture::White() {
    static const auto white = std::make_shared<Texture>(Picture(1, 1, {1, 1, 1, 1}), Filter::Nearest);
    return white;
}

void Texture::Write(int x, int y, const Picture& picture) {
    if (x < 0 || y < 0 || x + picture.width > image_.width || y + picture.height > image_.height)
        throw std::out_of_range("a texture is written beyond its edge");
    copies_.clear();
    for (int row = 0; row < picture.height; ++row)
        std::memcpy(image_.At(x, y + row), picture.At(0, row), static_cast<size_t>(picture.width) * 4);
    // Each part is sent by itself: all between a glyph at the top and one at the bottom would stall the
    // frame.
    if (handle_) stale_.push_back({x, y, picture.width, picture.height});
}

void Texture::MakeCopies() {
    copies_.clear();
    for (const Picture* from = &image_; from->width > 1 || from->height > 1; from = &copies_.back())
        copies_.push_back(from->width > 1 && from->height > 1
                              ? Halved(*from)
                              : Resized(*from, std::max(from->width / 2, 1), std::max(from->height / 2, 1)));
}

// Where the processor draws, the graphics library would compile shaders to make them.
void Texture::SendCopies() {
    if (copies_.empty()) MakeCopies();
    for (int level = 1; const Picture& copy : copies_)
        glTexImage2D(GL_TEXTURE_2D, level++, GL_RGBA8, copy.width, copy.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     copy.rgba.data());
    copies_ = {};
}

void Texture::SetFilter(Filter filter) {
    samplingStale_ |= filter != filter_;
    if (filter == Filter::Smooth && handle_)
        stale_.push_back({0, 0, 1, 1}); // the smaller copies have to be made
    filter_ = filter;
}

void Texture::SetWrap(Wrap wrap) {
    samplingStale_ |= wrap != wrap_;
    wrap_ = wrap;
}

// In bands, each of which is sent in a fraction of a frame.
void Texture::Begin() {
    constexpr int kPixels = 512 * 1024;
    unsigned name = 0;
    glGenTextures(1, &name);
    handle_ = name;
    samplingStale_ = true;
    glBindTexture(GL_TEXTURE_2D, name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width_, height_, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    stale_.clear();
    const int height = std::max(kPixels / width_, 1);
    for (int y = 0; y < height_; y += height) stale_.push_back({0, y, width_, std::min(height, height_ - y)});
}

void Texture::Send(size_t parts) {
    glBindTexture(GL_TEXTURE_2D, handle_);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, width_);
    for (; parts && !stale_.empty(); --parts) {
        const Part& part = stale_.back();
        glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        image_.At(part.x, part.y));
        stale_.pop_back();
    }
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    if (stale_.empty() && filter_ == Filter::Smooth) SendCopies();
}

void Texture::SendGrey() {
    unsigned name = 0;
    glGenTextures(1, &name);
    handle_ = name;
    samplingStale_ = true;
    glBindTexture(GL_TEXTURE_2D, name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    std::vector<uint8_t> reds;
    auto send = [&](int level, const Picture& from) {
        reds.resize(from.rgba.size() / 4);
        for (size_t i = 0; i < reds.size(); ++i) reds[i] = from.rgba[i * 4];
        glTexImage2D(GL_TEXTURE_2D, level, GL_R8, from.width, from.height, 0, GL_RED, GL_UNSIGNED_BYTE,
                     reds.data());
    };
    send(0, image_);
    if (filter_ == Filter::Smooth) {
        if (copies_.empty()) MakeCopies();
        for (int level = 1; const Picture& copy : copies_) send(level++, copy);
        copies_ = {};
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

unsigned Texture::Handle() {
    if (!Display::Current() || image_.rgba.empty()) return 0;
    if (grey_ && !handle_) SendGrey();
    if (!handle_) Begin();
    if (!stale_.empty()) Send(stale_.size());
    return handle_;
}

bool Texture::SendBand() {
    if (!Display::Current() || image_.rgba.empty()) return false;
    if (!handle_) Begin();
    if (!stale_.empty()) Send(1);
    return !stale_.empty();
}

void Texture::Bind(int unit) {
    glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
    unsigned name = Handle();
    glBindTexture(GL_TEXTURE_2D, name);
    if (!name || !samplingStale_) return;
    samplingStale_ = false;
    int near = filter_ == Filter::Nearest ? GL_NEAREST : GL_LINEAR;
    int edge = wrap_ == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    filter_ == Filter::Smooth ? GL_LINEAR_MIPMAP_NEAREST : near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
}

} // namespace engine
