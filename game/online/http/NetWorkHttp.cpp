#include "game/online/http/NetWorkHttp.h"

#include "engine/services/Web.h"
#include "game/core/GameDebug.h"

namespace game {

void NetWorkHttp::Get(const std::string& url, Answer callBack, Answer FailcallBack, int timeOut) {
    GameDebug::Log(" GetRUL:" + url);
    engine::Web::Get(
        url,
        [url, callBack, FailcallBack](const engine::WebAnswer& answer) {
            if (!answer.ok) {
                if (FailcallBack) FailcallBack(answer.error);
                return;
            }
            try {
                if (callBack) callBack(answer.body);
            } catch (const std::exception& error) {
                if (FailcallBack) FailcallBack(error.what());
                GameDebug::LogError(FormatText("Get: {0} \n回调出现错误:{1}", url, error.what()));
            }
        },
        {.timeout = static_cast<float>(timeOut)});
}

} // namespace game
