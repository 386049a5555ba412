#include "game/http/ServerCall.h"

#include <algorithm>
#include <cmath>

#include "engine/reflect/Json.h"
#include "engine/services/Settings.h"
#include "game/core/ConstKey.h"
#include "game/core/GamePlay.h"
#include "game/core/Kept.h"
#include "game/core/Util.h"
#include "game/http/NetWorkHttp.h"

namespace game {

namespace {

using nlohmann::ordered_json;

// Reads an answer such as {"code": "200", "msg": "", "data": {…}}. The code may also be a number.
ServerAnswer ParseAnswer(const WebAnswer& webAnswer) {
    ServerAnswer serverAnswer;
    serverAnswer.message = webAnswer.error;
    if (!webAnswer.ok) return serverAnswer;
    ordered_json answerJson;
    try {
        answerJson = ParseJson(webAnswer.body);
    } catch (const std::runtime_error&) { // reported below
    }
    if (!answerJson.is_object() || !answerJson.contains("code")) {
        serverAnswer.message = "the server's answer can't be read";
        return serverAnswer;
    }
    const ordered_json code = answerJson["code"], message = answerJson.value("msg", ordered_json());
    serverAnswer.code = code.is_string() ? code.get<std::string>() : code.dump();
    serverAnswer.message = message.is_string() ? message.get<std::string>() : "";
    serverAnswer.ok = serverAnswer.code == "200";
    serverAnswer.data = answerJson.contains("data") ? answerJson["data"] : answerJson;
    return serverAnswer;
}

std::string ServerAddress(const std::string& path) {
    return Settings::Text("server.address") + path;
}

WebOptions RequestOptions(const CallLimits& limits) {
    WebOptions options{.timeout = limits.seconds, .bytes = limits.bytes};
    if (limits.signedIn) options.headers = NetWorkHttp::GetServerHeader();
    return options;
}

std::string SessionToken() {
    const Ref<GamePlay> gamePlay = GamePlay::Instance();
    return gamePlay ? gamePlay->ServerToken : "";
}

// Whether the server asks to sign in again although the player has done so since the call. The answer then
// only concerns the old session.
bool IsOfEarlierSession(const ServerAnswer& answer, const std::string& sessionAtCall) {
    return (answer.code == "-1" || answer.code == "401") && sessionAtCall != SessionToken() &&
           !SessionToken().empty();
}

Web::Handler HandlerFor(ServerCall::Then onAnswer) {
    return [onAnswer = std::move(onAnswer), sessionAtCall = SessionToken()](const WebAnswer& webAnswer) {
        ServerAnswer serverAnswer = ParseAnswer(webAnswer);
        if (IsOfEarlierSession(serverAnswer, sessionAtCall)) serverAnswer.code.clear();
        if (onAnswer) onAnswer(serverAnswer);
    };
}

const ordered_json& ValueIn(const ordered_json& record, const char* name) {
    static const ordered_json nullValue;
    return record.is_object() && record.contains(name) ? record[name] : nullValue;
}

} // namespace

int64_t NumberIn(const ordered_json& record, const char* name, int64_t max) {
    const ordered_json& value = ValueIn(record, name);
    if (value.is_string()) return std::clamp<int64_t>(Util::ToLong(value.get<std::string>()), 0, max);
    const double number = value.is_number() ? value.get<double>() : 0;
    if (number != std::floor(number)) return 0;
    return number < static_cast<double>(max) ? static_cast<int64_t>(std::max(number, 0.0)) : max;
}

std::string TextIn(const ordered_json& record, const char* name) {
    const ordered_json& value = ValueIn(record, name);
    return value.is_string() ? value.get<std::string>() : value.is_number() ? value.dump() : "";
}

void ServerCall::Get(const std::string& path, const WebFields& query, Then onAnswer, CallLimits limits) {
    Web::Get(NetWorkHttp::CombineGetUrl(ServerAddress(path), query), HandlerFor(std::move(onAnswer)),
             RequestOptions(limits));
}

void ServerCall::PostForm(const std::string& path, const WebFields& form, Then onAnswer, CallLimits limits) {
    Web::PostForm(ServerAddress(path), form, HandlerFor(std::move(onAnswer)), RequestOptions(limits));
}

void ServerCall::PostJson(const std::string& path, const ordered_json& body, Then onAnswer,
                          CallLimits limits) {
    Web::PostJson(ServerAddress(path), body.dump(), HandlerFor(std::move(onAnswer)), RequestOptions(limits));
}

std::string ServerCall::PlayerId() {
    return kServerUser;
}

} // namespace game
