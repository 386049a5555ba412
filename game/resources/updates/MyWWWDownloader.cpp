#include "game/resources/updates/MyWWWDownloader.h"

#include "engine/services/Web.h"
#include "game/core/GameDebug.h"
#include "game/resources/HConstant.h"

namespace game {

AsyncLoadProcess MyWWWDownloader::StartDownLoad(const std::string& address) {
    AsyncLoadProcess process;
    Web::Get(address,
             [process](const WebAnswer& answer) mutable {
                 if (answer.ok) {
                     GameDebug::Log("游戏最新版本获取完毕：" + answer.body);
                     HConstant::SERVIER_GAME_VERSION = answer.body;
                 } else {
                     GameDebug::Log("下载异常：" + answer.error);
                 }
                 process.SetComplete();
             },
             {.bytes = 1000, .safely = true});
    return process;
}

} // namespace game
