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
ServerAnswer ParseAnswer(const WebAnswer& answer) {
    ServerAnswer opened;
    opened.message = answer.error;
    if (!answer.ok) return opened;
    ordered_json json;
    try {
        json = ParseJson(answer.body);
    } catch (const std::runtime_error&) { // reported below
    }
    if (!json.is_object() || !json.contains("code")) {
        opened.message = "the server's answer can't be read";
        return opened;
    }
    const ordered_json code = json["code"], words = json.value("msg", ordered_json());
    opened.code = code.is_string() ? code.get<std::string>() : code.dump();
    opened.message = words.is_string() ? words.get<std::string>() : "";
    opened.ok = opened.code == "200";
    opened.data = json.contains("data") ? json["data"] : json;
    return opened;
}

std::string Address(const std::string& path) {
    return Settings::Text("server.address") + path;
}

WebOptions Options(const CallLimits& limits) {
    WebOptions options{.timeout = limits.seconds, .bytes = limits.bytes};
    if (limits.signedIn) options.headers = NetWorkHttp::GetServerHeader();
    return options;
}

std::string Session() {
    const Ref<GamePlay> root = GamePlay::Instance();
    return root ? root->ServerToken : "";
}

// Whether the server asks to sign in again although the player has done so since the call. The answer then
// only concerns the old session.
bool IsOfEarlierSession(const ServerAnswer& answer, const std::string& asked) {
    return (answer.code == "-1" || answer.code == "401") && asked != Session() && !Session().empty();
}

Web::Handler HandlerFor(ServerCall::Then then) {
    return [then = std::move(then), asked = Session()](const WebAnswer& answer) {
        ServerAnswer opened = ParseAnswer(answer);
        if (IsOfEarlierSession(opened, asked)) opened.code.clear();
        if (then) then(opened);
    };
}

const ordered_json& ValueIn(const ordered_json& record, const char* name) {
    static const ordered_json none;
    return record.is_object() && record.contains(name) ? record[name] : none;
}

} // namespace

int64_t NumberIn(const ordered_json& record, const char* name, int64_t most) {
    const ordered_json& value = ValueIn(record, name);
    if (value.is_string()) return std::clamp<int64_t>(Util::ToLong(value.get<std::string>()), 0, most);
    const double number = value.is_number() ? value.get<double>() : 0;
    if (number != std::floor(number)) return 0;
    return number < static_cast<double>(most) ? static_cast<int64_t>(std::max(number, 0.0)) : most;
}

std::string TextIn(const ordered_json& record, const char* name) {
    const ordered_json& value = ValueIn(record, name);
    return value.is_string() ? value.get<std::string>() : value.is_number() ? value.dump() : "";
}

void ServerCall::Get(const std::string& path, const WebFields& query, Then then, CallLimits limits) {
    Web::Get(NetWorkHttp::CombineGetUrl(Address(path), query), HandlerFor(std::move(then)), Options(limits));
}

void ServerCall::PostForm(const std::string& path, const WebFields& form, Then then, CallLimits limits) {
    Web::PostForm(Address(path), form, HandlerFor(std::move(then)), Options(limits));
}

void ServerCall::PostJson(const std::string& path, const ordered_json& body, Then then, CallLimits limits) {
    Web::PostJson(Address(path), body.dump(), HandlerFor(std::move(then)), Options(limits));
}

std::string ServerCall::PlayerId() {
    return kServerUser;
}

} // namespace game
