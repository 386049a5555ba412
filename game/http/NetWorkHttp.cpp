#include "game/http/NetWorkHttp.h"

#include "engine/base/Utf8.h"
#include "engine/services/Application.h"
#include "engine/services/Web.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"

namespace game {

std::string NetWorkHttp::CombineGetUrl(const std::string& url, const WebFields& args) {
    std::string fullUrl = url;
    for (char separator = '?'; const auto& [name, value] : args) {
        fullUrl += separator + Web::Escape(name) + "=" + Web::Escape(value);
        separator = '&';
    }
    return fullUrl;
}

WebFields NetWorkHttp::GetServerHeader() {
    const Ref<GamePlay> gamePlay = GamePlay::Instance();
    return gamePlay ? WebFields{{"Authorization", "Bearer " + gamePlay->ServerToken}} : WebFields();
}

bool NetWorkHttp::OpenWeb(const std::string& url) {
    return Application::OpenAddress(url);
}

void NetWorkHttp::Get(const std::string& url, Answer callBack, Answer FailcallBack, int timeOut) {
    GameDebug::Log(" GetRUL:" + url);
    Web::Get(url,
             [url, callBack, FailcallBack](const WebAnswer& answer) {
                 if (!answer.ok) {
                     if (FailcallBack) FailcallBack(answer.error);
                     return;
                 }
                 try {
                     if (callBack) callBack(answer.body);
                 } catch (const std::exception& error) {
                     const std::string message = ForLog(error.what()); // may contain text from the server
                     if (FailcallBack) FailcallBack(message);
                     GameDebug::LogError(FormatText("Get: {0} \n回调出现错误:{1}", url, message));
                 }
             },
             {.timeout = static_cast<float>(timeOut)});
}

} // namespace game
