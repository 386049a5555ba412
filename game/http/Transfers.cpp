// Downloads pictures, and uploads files.
#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/services/Application.h"
#include "engine/ui/Sprite.h"
#include "game/core/FileTools.h"
#include "game/core/GameDebug.h"
#include "game/data/GameEncryption.h"
#include "game/http/NetWorkHttp.h"

namespace game {

namespace {

constexpr size_t kMaxPictureSize = 16 << 20; // bytes

std::shared_ptr<Sprite> SpriteOf(const std::string& imageContent) {
    try {
        return Sprite::Of(Picture::Read(imageContent));
    } catch (const AssetError& error) {
        Log::Info(std::string("a picture can't be read: ") + error.what());
        return nullptr;
    }
}

// Returns a line that separates the parts of a form and doesn't occur in `body`.
std::string FormBoundary(const std::string& body) {
    std::string boundary;
    do boundary = "part-" + GameEncryption::GetSHA256(body + boundary).substr(0, 32);
    while (body.find(boundary) != std::string::npos);
    return boundary;
}

} // namespace

void NetWorkHttp::DownloadPic(const std::string& url, const WebFields& header, const std::string& pictureId,
                              PictureCallback callBack) {
    const std::string cacheFolder = Application::DataFolder() + "/ImageCache/",
                      cachePath = cacheFolder + GameEncryption::GetSHA256(url);
    if (GameUtil::ExistsFile(cachePath)) return LoadLocalPic(cachePath, pictureId, std::move(callBack));
    Web::Get(url,
             [=](const WebAnswer& answer) {
                 std::shared_ptr<Sprite> sprite = answer.ok ? SpriteOf(answer.body) : nullptr;
                 if (sprite) {
                     GameUtil::CreateDic(cacheFolder);
                     WriteFile(cachePath, sprite->picture->Png());
                 }
                 if (callBack) callBack(pictureId, sprite);
             },
             {.headers = header, .bytes = kMaxPictureSize});
}

void NetWorkHttp::LoadLocalPic(const std::string& path, const std::string& pictureId,
                               PictureCallback callBack) {
    const std::optional<std::string> content = ReadFile(path);
    if (callBack) callBack(pictureId, content ? SpriteOf(*content) : nullptr);
}

void NetWorkHttp::Upload(const std::string& url, const std::vector<std::string>& filePaths,
                         const WebFields& args, const WebFields& header, bool isInBackground,
                         std::function<bool(const std::string&)> readReply) {
    // Quotes or line breaks inside a quoted name would end it.
    auto quote = [](std::string name) {
        std::ranges::replace_if(name, [](char c) { return c == '"' || c == '\r' || c == '\n'; }, '_');
        return '"' + name + '"';
    };
    std::vector<std::string> formParts;
    for (const std::string& path : filePaths) {
        const std::string quotedName = quote(path.substr(path.rfind('/') + 1));
        if (const std::optional<std::string> content = ReadFile(path))
            formParts.push_back("name=" + quotedName + "; filename=" + quotedName +
                                "\r\nContent-Type: application/octet-stream\r\n\r\n" + *content);
        else
            GameDebug::LogError("文件不存在：" + path);
    }
    for (const auto& [name, value] : args) formParts.push_back("name=" + quote(name) + "\r\n\r\n" + value);
    std::string joinedParts;
    for (const std::string& part : formParts) joinedParts += part;
    const std::string boundary = FormBoundary(joinedParts);
    std::string body;
    for (const std::string& part : formParts)
        body += "--" + boundary + "\r\nContent-Disposition: form-data; " + part + "\r\n";
    body += "--" + boundary + "--\r\n";

    auto showWaiting = [this, isInBackground](bool isWaiting) {
        if (!isInBackground && onWaiting) onWaiting(isWaiting);
    };
    showWaiting(true);
    Web::Post(url, body, "multipart/form-data; boundary=" + boundary,
              [showWaiting, readReply](const WebAnswer& answer) {
                  showWaiting(false);
                  if (!readReply(answer.ok ? answer.body : ""))
                      Log::Error("an upload has failed: " +
                                 (answer.ok ? "its answer can't be read" : answer.error));
              },
              {.headers = header});
}

} // namespace game
