#include "game/http/NetWorkHttp.h"

#include "engine/base/Utf8.h"
#include "engine/services/Web.h"
#include "game/core/GameDebug.h"

namespace game {

void NetWorkHttp::Get(const std::string& url, Answer callBack, Answer FailcallBack, int timeOut) {
    GameDebug::Log(" GetRUL:" + url);
    engine::Web::Get(url,
                     [url, callBack, FailcallBack](const engine::WebAnswer& answer) {
                         if (!answer.ok) {
                             if (FailcallBack) FailcallBack(answer.error);
                             return;
                         }
                         try {
                             if (callBack) callBack(answer.body);
                         } catch (const std::exception& error) {
                             const std::string what = engine::ForLog(error.what()); // it may quote the answer
                             if (FailcallBack) FailcallBack(what);
                             GameDebug::LogError(FormatText("Get: {0} \n回调出现错误:{1}", url, what));
                         }
                     },
                     {.timeout = static_cast<float>(timeOut)});
}

} // namespace game
