#include "engine/ui/painting/UiAtlas.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstring>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb_rect_pack.h>

#include "engine/frame/Runtime.h"
#include "engine/render/pictures/Resize.h"
#include "engine/render/pictures/Texture.h"

namespace engine {

namespace {

constexpr int kPage = 2048;
constexpr int kWhite = 4;        // pixels of the white spot, in the lower left corner
constexpr size_t kMostPages = 3; // 16 MB each
// A sprite is copied in at most this many sizes. If it needs more, it is being animated, and from then on the
// graphics card scales it.
constexpr int kMostCopies = 12; // for sprites in the atlas
constexpr int kMostSizes = 8;   // for large sprites, which have their own texture
constexpr float kMostPixels = 4e6f;
constexpr int kCell = 32; // pixels

// Masks the first and the third byte of a pixel, so that one multiplication handles both.
constexpr uint32_t kPair = 0x00FF00FF;

// Returns a pixel with its colours multiplied by its opacity, rounded.
uint32_t Multiplied(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    if (alpha == 255) return pixel;
    auto divided = [](uint32_t pair) { return (pair + kPair / 255 + (pair >> 8 & kPair)) >> 8 & kPair; };
    const uint32_t half = kPair / 255 * 127;
    const uint32_t redBlue = divided((pixel & kPair) * alpha + half);
    const uint32_t green = divided((pixel >> 8 & 0xFF) * alpha + half);
    return redBlue | (green & 0xFF) << 8 | alpha << 24;
}

// Returns the sprite's part of its picture, scaled, with colours multiplied by their opacity.
Picture Scaled(const Sprite& sprite, int width, int height) {
    Picture picture(sprite.width, sprite.height);
    for (int y = 0; y < sprite.height; ++y) {
        const uint8_t* from = sprite.picture->At(sprite.x, sprite.y + y);
        uint8_t* to = picture.At(0, y);
        for (int x = 0; x < sprite.width; ++x, from += 4, to += 4) {
            uint32_t pixel;
            std::memcpy(&pixel, from, 4);
            pixel = Multiplied(pixel);
            std::memcpy(to, &pixel, 4);
        }
    }
    if (width == picture.width && height == picture.height) return picture;
    // `Resized` reads each pixel of a large picture many times, so it is halved first.
    while (picture.width >= width * 4 && picture.height >= height * 4 && picture.width % 2 == 0 &&
           picture.height % 2 == 0)
        picture = Halved(picture);
    return Resized(picture, width, height);
}

// Returns the parts of the picture that aren't fully transparent. Adjacent cells in a row are one part.
std::vector<Rect> PartsOf(const Picture& picture) {
    const Vector2 whole(picture.width, picture.height);
    std::vector<Rect> parts;
    for (int bottom = 0; bottom < picture.height; bottom += kCell) {
        const int top = std::min(bottom + kCell, picture.height);
        auto isSeen = [&](int left) {
            const int right = std::min(left + kCell, picture.width);
            for (int y = bottom; y < top; ++y)
                for (int x = left; x < right; ++x)
                    if (picture.At(x, y)[3]) return true;
            return false;
        };
        for (int x = 0; x < picture.width; x += kCell) {
            const int left = x;
            while (x < picture.width && isSeen(x)) x += kCell;
            if (x == left) continue;
            const Vector2 low(left, bottom), high(std::min(x, picture.width), top);
            parts.push_back(
                {low.x / whole.x, low.y / whole.y, (high.x - low.x) / whole.x, (high.y - low.y) / whole.y});
        }
    }
    return parts;
}

// Returns the bounds of everything that isn't opaque.
Rect OpenPartOf(const Picture& picture) {
    int left = picture.width, right = 0, bottom = picture.height, top = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            if (picture.At(x, y)[3] == 255) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            bottom = std::min(bottom, y);
            top = y + 1;
        }
    if (!top) return {};
    const Vector2 whole(picture.width, picture.height), low(left, bottom), high(right, top);
    return {low.x / whole.x, low.y / whole.y, (high.x - low.x) / whole.x, (high.y - low.y) / whole.y};
}

} // namespace

struct UiAtlas::OnePage {
    std::shared_ptr<Texture> texture;
    stbrp_context packing;
    std::vector<stbrp_node> nodes;

    OnePage() : texture(std::make_shared<Texture>(kPage, kPage)), nodes(kPage) {
        stbrp_init_target(&packing, kPage, kPage, nodes.data(), kPage);
        stbrp_rect corner{0, kWhite + 1, kWhite + 1, 0, 0, 0};
        stbrp_pack_rects(&packing, &corner, 1);
        texture->Write(0, 0, Picture(kWhite, kWhite, {1, 1, 1, 1}));
    }
};

UiAtlas::UiAtlas() = default;
UiAtlas::~UiAtlas() = default;
UiAtlas& UiAtlas::Current() {
    return Runtime::Current().Part<UiAtlas>();
}

Texture& UiAtlas::Page(int index) {
    if (pages_.empty()) pages_.push_back(std::make_unique<OnePage>());
    return *pages_[static_cast<size_t>(index)]->texture;
}

bool UiAtlas::IsOnPixels(const Matrix4& m) {
    return std::abs(m[0].x - 1) < 0.002f && std::abs(m[1].y - 1) < 0.002f && std::abs(m[0].y) < 0.0005f &&
           std::abs(m[1].x) < 0.0005f;
}

Vector2 UiAtlas::WhiteUv() {
    return Vector2(kWhite * 0.5f / kPage);
}

void UiAtlas::Tidy() {
    std::erase_if(large_, [](const auto& each) { return each.second.life.expired(); });
    // Textures are lost with the display that they were made for.
    const auto isLost = [](const auto& each) {
        return each.second.made.texture && !each.second.made.texture->IsUploaded();
    };
    const bool isFull = pages_.size() > kMostPages;
    if (!isFull && (pages_.empty() || pages_[0]->texture->IsUploaded()) &&
        std::ranges::none_of(large_, isLost))
        return;
    pages_.clear();
    entries_.clear();
    large_.clear();
    copies_.clear();
    ++generation_;
}

// Copies a picture to a page. `spreads` repeats its outermost pixels around it, so that a stretched sprite
// stays solid up to its edge.
UiAtlas::Place UiAtlas::Put(const Picture& picture, bool spreads) {
    Place place;
    place.width = picture.width;
    place.height = picture.height;
    if (picture.width <= 0 || picture.height <= 0) return place;
    stbrp_rect room{0, picture.width + 2, picture.height + 2, 0, 0, 0};
    for (size_t page = 0;; ++page) {
        if (page == pages_.size()) pages_.push_back(std::make_unique<OnePage>());
        if (!stbrp_pack_rects(&pages_[page]->packing, &room, 1)) continue;
        place.page = static_cast<int>(page);
        break;
    }
    Picture framed(picture.width + 2, picture.height + 2);
    for (int y = 0; y < framed.height; ++y) {
        int row = std::clamp(y - 1, 0, picture.height - 1);
        if (!spreads && row != y - 1) continue;
        std::memcpy(framed.At(1, y), picture.At(0, row), static_cast<size_t>(picture.width) * 4);
        if (!spreads) continue;
        std::memcpy(framed.At(0, y), picture.At(0, row), 4);
        std::memcpy(framed.At(framed.width - 1, y), picture.At(picture.width - 1, row), 4);
    }
    Page(place.page).Write(room.x, room.y, framed);
    constexpr float kUnit = 1.0f / kPage;
    place.uv = {static_cast<float>(room.x + 1) * kUnit, static_cast<float>(room.y + 1) * kUnit,
                static_cast<float>(picture.width) * kUnit, static_cast<float>(picture.height) * kUnit};
    return place;
}

const UiAtlas::Place& UiAtlas::GlyphOf(const Font& font, uint32_t index, float pixels, float outline,
                                       int quarterShift) {
    Key key{&font, uint64_t{index} << 2 | static_cast<uint64_t>(quarterShift),
            static_cast<uint64_t>(std::lround(pixels * 64)) << 32 |
                static_cast<uint64_t>(std::lround(outline * 64))};
    auto [entry, isNew] = entries_.try_emplace(key);
    Place& place = entry->second.place;
    if (isNew) {
        Font::Drawing drawing = font.Draw(index, pixels, outline, static_cast<float>(quarterShift) * 0.25f);
        place = Put(drawing.picture, false);
        place.left = drawing.left;
        place.bottom = drawing.bottom;
    }
    return place;
}

const UiAtlas::Place& UiAtlas::SpriteOf(const std::shared_ptr<Sprite>& sprite, int width, int height,
                                        bool soft) {
    if (IsLarge({width, height})) {
        static const Place kNowhere{-1, 0, 0, {0, 0, 1, 1}};
        return kNowhere;
    }
    int& copies = copies_[sprite.get()];
    if (copies >= kMostCopies) {
        // A sprite whose size keeps changing is copied at its original size, or at a half, a quarter and so
        // on, as long as that is large enough.
        int half = 0;
        while (sprite->width >> (half + 1) >= width && sprite->height >> (half + 1) >= height) ++half;
        width = std::max(sprite->width >> half, 1);
        height = std::max(sprite->height >> half, 1);
    }
    Entry& entry = entries_[{sprite.get(), soft ? 3u : 0u,
                             static_cast<uint64_t>(width) << 32 | static_cast<uint64_t>(height)}];
    if (entry.life.lock() != sprite) {
        entry.life = sprite;
        entry.place = Put(Scaled(*sprite, width, height), !soft);
        ++copies;
    }
    return entry.place;
}

UiAtlas::LargeEntry& UiAtlas::Begin(const std::shared_ptr<Sprite>& sprite, Vector2 pixels) {
    LargeEntry& entry = large_[sprite.get()];
    if (entry.life.lock() != sprite) entry = {.life = sprite};
    const bool isOwn = pixels.x * pixels.y > kMostPixels || entry.sizes >= kMostSizes;
    const int width = isOwn ? sprite->width : static_cast<int>(pixels.x),
              height = isOwn ? sprite->height : static_cast<int>(pixels.y);
    if (width == entry.width && height == entry.height) return entry;
    entry.width = width;
    entry.height = height;
    ++entry.sizes;
    entry.made = {};
    entry.making = std::async(std::launch::async, [held = sprite, width, height]() mutable {
        // Moves the sprite out of the lambda, which exists until the result is fetched. If the window is
        // closed, nothing fetches it, and the sprite would stay in memory.
        const std::shared_ptr<Sprite> used = std::move(held);
        Picture picture = Scaled(*used, width, height);
        std::vector<Rect> parts = PartsOf(picture);
        const Rect open = OpenPartOf(picture);
        return Unsent{std::move(picture), std::move(parts), open};
    });
    return entry;
}

// Sends some more rows to the graphics card, in a fraction of a frame. Returns false if all are sent.
bool UiAtlas::Send(LargeEntry& entry) {
    constexpr int kPixels = 512 * 1024;
    if (entry.making.valid()) {
        entry.unsent = entry.making.get();
        entry.made = {std::make_shared<Texture>(entry.width, entry.height), std::move(entry.unsent.parts),
                      entry.unsent.open};
    }
    int& row = entry.unsent.row;
    const Picture& picture = entry.unsent.picture;
    if (row == picture.height) return false;
    Picture some(picture.width, std::min(std::max(kPixels / picture.width, 1), picture.height - row));
    std::memcpy(some.rgba.data(), picture.At(0, row), some.rgba.size());
    entry.made.texture->Write(0, row, some);
    row += some.height;
    if (row == picture.height) entry.unsent = {};
    return !entry.unsent.picture.rgba.empty();
}

const UiAtlas::Large& UiAtlas::LargeOf(const std::shared_ptr<Sprite>& sprite, Vector2 pixels) {
    LargeEntry& entry = Begin(sprite, pixels);
    for (bool isBusy = true; isBusy;) isBusy = Send(entry);
    return entry.made;
}

bool UiAtlas::Prepare(const std::shared_ptr<Sprite>& sprite, Vector2 pixels) {
    LargeEntry& entry = Begin(sprite, pixels);
    const bool isBusy =
        entry.making.valid() && entry.making.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    return isBusy || Send(entry);
}

const UiAtlas::Place& UiAtlas::StretchedOf(const std::shared_ptr<Sprite>& sprite, int width, int height,
                                           float scale) {
    if (!sprite->IsSliced()) return SpriteOf(sprite, width, height);
    Entry& entry =
        entries_[{sprite.get(), 2, static_cast<uint64_t>(width) << 32 | static_cast<uint64_t>(height)}];
    if (entry.life.lock() == sprite) return entry.place;
    entry.life = sprite;
    Vector2 pixels = Vector2(sprite->width, sprite->height) / sprite->size; // of the sprite per canvas unit
    Picture unstretched = Scaled(*sprite, sprite->width, sprite->height), made(width, height);
    // Maps a pixel of the stretched picture to one of the sprite, along one axis.
    auto source = [](int at, int length, float low, float high, float perUnit, float scale, int from) {
        float away = (static_cast<float>(at) + 0.5f) / scale, all = static_cast<float>(length) / scale;
        float whole = static_cast<float>(from) / perUnit;
        float place = away < low ? away
                      : away > all - high
                          ? whole - (all - away)
                          : low + (away - low) / std::max(all - low - high, 0.01f) * (whole - low - high);
        return std::clamp(static_cast<int>(place * perUnit), 0, from - 1);
    };
    for (int y = 0; y < height; ++y) {
        int row = source(y, height, sprite->slice.w, sprite->slice.y, pixels.y, scale, unstretched.height);
        for (int x = 0; x < width; ++x)
            std::memcpy(made.At(x, y),
                        unstretched.At(source(x, width, sprite->slice.x, sprite->slice.z, pixels.x, scale,
                                              unstretched.width),
                                       row),
                        4);
    }
    return entry.place = Put(made, true);
}

} // namespace engine
