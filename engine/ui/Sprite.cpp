#include "engine/ui/Sprite.h"

#include <algorithm>

#include "engine/frame/Runtime.h"
#include "engine/reflect/Json.h"
#include "engine/ui/painting/SpriteAtlas.h"

namespace engine {

namespace {

struct SpriteSettings { // a file beside the picture, such as "slab.sprite"
    Vector2 size{0};
    Vector4 slice{0};
    REFLECT(SpriteSettings, void, size, slice)
};

struct Entry {
    std::string name;
    Vector4 at{0}; // x, y, width and height in pixels
    Vector2 size{0};
    Vector4 slice{0};
    REFLECT(Entry, void, name, at, size, slice)
};
struct Entries {
    std::string picture;
    std::vector<Entry> sprites;
    REFLECT(Entries, void, picture, sprites)
};

std::shared_ptr<Asset> ReadSprite(const AssetSource& source) {
    auto sprite = Sprite::Of(Picture::Read(source.bytes));
    std::string settingsFile = source.location.substr(source.location.rfind('/') + 1);
    settingsFile = settingsFile.substr(0, settingsFile.rfind('.')) + ".sprite";
    if (std::string json = source.sibling(settingsFile); !json.empty()) {
        SpriteSettings settings;
        for (const std::string& error : FromJson(json, settings))
            sprite->faults.push_back(settingsFile + ": " + error);
        sprite->slice = settings.slice;
        if (settings.size != Vector2(0)) sprite->size = settings.size;
    }
    return sprite;
}

std::shared_ptr<Asset> ReadAtlas(const AssetSource& source) {
    Entries atlasSettings;
    auto atlas = std::make_shared<SpriteAtlas>();
    atlas->faults = FromJson(source.bytes, atlasSettings);
    std::string pictureBytes = source.sibling(atlasSettings.picture);
    if (pictureBytes.empty())
        throw AssetError("there is no picture \"" + atlasSettings.picture + "\" beside it");
    auto picture = std::make_shared<Picture>(Picture::Read(pictureBytes));
    for (const Entry& spriteEntry : atlasSettings.sprites) {
        auto sprite = std::make_shared<Sprite>();
        sprite->name = sprite->location = spriteEntry.name;
        sprite->picture = picture;
        sprite->x = static_cast<int>(spriteEntry.at.x);
        sprite->width = static_cast<int>(spriteEntry.at.z);
        sprite->height = static_cast<int>(spriteEntry.at.w);
        sprite->y = picture->height - static_cast<int>(spriteEntry.at.y) - sprite->height;
        if (sprite->x < 0 || sprite->y < 0 || sprite->width <= 0 || sprite->height <= 0 ||
            sprite->x + sprite->width > picture->width || sprite->y + sprite->height > picture->height)
            throw AssetError("the sprite \"" + spriteEntry.name + "\" lies outside the picture");
        sprite->size =
            spriteEntry.size != Vector2(0) ? spriteEntry.size : Vector2(sprite->width, sprite->height);
        sprite->slice = spriteEntry.slice;
        atlas->sprites.push_back(sprite);
    }
    if (!SpriteAtlas::Common()) SpriteAtlas::Common() = atlas;
    return atlas;
}

// Pink, so that missing sprites are noticed.
std::shared_ptr<Asset> MissingSprite() {
    return Sprite::Of(Picture(8, 8, {1, 0, 1, 1}));
}

REGISTER_ASSET(Sprite, "sprite", (".png", ".jpg", ".jpeg"), ReadSprite, MissingSprite)
REGISTER_ASSET(SpriteAtlas, "atlas", (".atlas", ".spriteatlas"), ReadAtlas, nullptr)

} // namespace

std::shared_ptr<Sprite> Sprite::Of(Picture picture, Vector4 slice) {
    auto sprite = std::make_shared<Sprite>();
    sprite->width = picture.width;
    sprite->height = picture.height;
    sprite->size = Vector2(picture.width, picture.height);
    sprite->slice = slice;
    sprite->picture = std::make_shared<Picture>(std::move(picture));
    return sprite;
}

float Sprite::AlphaAt(Vector2 point) const {
    if (!picture || width <= 0 || height <= 0) return 1;
    int column = std::clamp(static_cast<int>(point.x * static_cast<float>(width)), 0, width - 1);
    int row = std::clamp(static_cast<int>(point.y * static_cast<float>(height)), 0, height - 1);
    return static_cast<float>(picture->At(x + column, y + row)[3]) / 255;
}

bool Sprite::IsOpaque() const {
    if (isOpaque_) return *isOpaque_;
    bool isOpaque = picture != nullptr;
    for (int row = y; isOpaque && row < y + height; ++row) {
        const uint8_t *pixel = picture->At(x, row), *end = pixel + static_cast<size_t>(width) * 4;
        while (pixel != end && pixel[3] == 255) pixel += 4;
        isOpaque = pixel == end;
    }
    isOpaque_ = isOpaque;
    return isOpaque;
}

std::shared_ptr<SpriteAtlas>& SpriteAtlas::Common() {
    struct CommonAtlas {
        std::shared_ptr<SpriteAtlas> atlas;
    };
    return Runtime::Current().Part<CommonAtlas>().atlas;
}

std::shared_ptr<Sprite> SpriteAtlas::Find(std::string_view name) const {
    for (const auto& sprite : sprites)
        if (sprite->name == name) return sprite;
    return nullptr;
}

} // namespace engine
