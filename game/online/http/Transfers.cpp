// Pictures from afar.

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/services/Application.h"
#include "engine/ui/Sprite.h"
#include "game/core/FileTools.h"
#include "game/data/GameEncryption.h"
#include "game/online/http/NetWorkHttp.h"

namespace game {

namespace {

constexpr size_t kLongest = 16 << 20; // of a picture's file

std::shared_ptr<Sprite> SpriteOf(const std::string& file) {
    try {
        return Sprite::Of(engine::Picture::Read(file));
    } catch (const engine::AssetError& error) {
        Log::Info(std::string("a picture can't be read: ") + error.what());
        return nullptr;
    }
}

} // namespace

void NetWorkHttp::DownloadPic(const std::string& url, const engine::WebFields& header, const std::string& id,
                              Shown callBack) {
    const std::string folder = engine::Application::DataFolder() + "/ImageCache/",
                      kept = folder + GameEncryption::GetSHA256(url);
    if (GameUtil::ExistsFile(kept)) return LoadLocalPic(kept, id, std::move(callBack));
    engine::Web::Get(url,
                     [=](const engine::WebAnswer& answer) {
                         std::shared_ptr<Sprite> sprite = answer.ok ? SpriteOf(answer.body) : nullptr;
                         if (sprite) {
                             GameUtil::CreateDic(folder);
                             engine::WriteFile(kept, sprite->picture->Png());
                         }
                         if (callBack) callBack(id, sprite);
                     },
                     {.headers = header, .bytes = kLongest});
}

void NetWorkHttp::LoadLocalPic(const std::string& path, const std::string& arg, Shown callBack) {
    const std::optional<std::string> file = engine::ReadFile(path);
    if (callBack) callBack(arg, file ? SpriteOf(*file) : nullptr);
}

} // namespace game
