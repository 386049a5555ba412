// Requests to the game's servers.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/services/Web.h"
#include "game/core/Singleton.h"

namespace engine {
class Sprite;
}

namespace game {

class NetWorkHttp : public Singleton<NetWorkHttp> {
  public:
    using Answer = std::function<void(const std::string&)>;

    // Exactly one of the two is called, in a later frame: with the reply's body, or with what went wrong. A
    // failing `callBack` counts as a failed request.
    void Get(const std::string& url, Answer callBack, Answer FailcallBack, int timeOut = 0);

    // ---- Called by nothing ----
    // Pictures: none where there is no such picture. What was fetched once stays in the data folder.
    using Shown = std::function<void(const std::string& id, std::shared_ptr<engine::Sprite> sprite)>;
    void DownloadPic(const std::string& url, const engine::WebFields& header, const std::string& id,
                     Shown callBack);
    void LoadLocalPic(const std::string& path, const std::string& arg, Shown callBack);
};

} // namespace game
