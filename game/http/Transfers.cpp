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

std::shared_ptr<Sprite> SpriteOf(const std::string& file) {
    try {
        return Sprite::Of(Picture::Read(file));
    } catch (const AssetError& error) {
        Log::Info(std::string("a picture can't be read: ") + error.what());
        return nullptr;
    }
}

// Returns a line that doesn't occur in `body`.
std::string Boundary(const std::string& body) {
    std::string line;
    do line = "part-" + GameEncryption::GetSHA256(body + line).substr(0, 32);
    while (body.find(line) != std::string::npos);
    return line;
}

} // namespace

void NetWorkHttp::DownloadPic(const std::string& url, const WebFields& header, const std::string& id,
                              Shown callBack) {
    const std::string folder = Application::DataFolder() + "/ImageCache/",
                      kept = folder + GameEncryption::GetSHA256(url);
    if (GameUtil::ExistsFile(kept)) return LoadLocalPic(kept, id, std::move(callBack));
    Web::Get(url,
             [=](const WebAnswer& answer) {
                 std::shared_ptr<Sprite> sprite = answer.ok ? SpriteOf(answer.body) : nullptr;
                 if (sprite) {
                     GameUtil::CreateDic(folder);
                     WriteFile(kept, sprite->picture->Png());
                 }
                 if (callBack) callBack(id, sprite);
             },
             {.headers = header, .bytes = kMaxPictureSize});
}

void NetWorkHttp::LoadLocalPic(const std::string& path, const std::string& arg, Shown callBack) {
    const std::optional<std::string> file = ReadFile(path);
    if (callBack) callBack(arg, file ? SpriteOf(*file) : nullptr);
}

void NetWorkHttp::Upload(const std::string& url, const std::vector<std::string>& files, const WebFields& args,
                         const WebFields& header, bool isHidden,
                         std::function<bool(const std::string&)> read) {
    // Quotes or line breaks inside a quoted name would end it.
    auto quoted = [](std::string name) {
        std::ranges::replace_if(name, [](char c) { return c == '"' || c == '\r' || c == '\n'; }, '_');
        return '"' + name + '"';
    };
    std::vector<std::string> parts;
    for (const std::string& path : files) {
        const std::string name = quoted(path.substr(path.rfind('/') + 1));
        if (const std::optional<std::string> file = ReadFile(path))
            parts.push_back("name=" + name + "; filename=" + name +
                            "\r\nContent-Type: application/octet-stream\r\n\r\n" + *file);
        else
            GameDebug::LogError("文件不存在：" + path);
    }
    for (const auto& [name, value] : args) parts.push_back("name=" + quoted(name) + "\r\n\r\n" + value);
    std::string all;
    for (const std::string& part : parts) all += part;
    const std::string boundary = Boundary(all);
    std::string body;
    for (const std::string& part : parts)
        body += "--" + boundary + "\r\nContent-Disposition: form-data; " + part + "\r\n";
    body += "--" + boundary + "--\r\n";

    auto wait = [this, isHidden](bool waits) {
        if (!isHidden && onWaiting) onWaiting(waits);
    };
    wait(true);
    Web::Post(url, body, "multipart/form-data; boundary=" + boundary,
              [wait, read](const WebAnswer& answer) {
                  wait(false);
                  if (!read(answer.ok ? answer.body : ""))
                      Log::Error("an upload has failed: " +
                                 (answer.ok ? "its answer can't be read" : answer.error));
              },
              {.headers = header});
}

} // namespace game
