#include "desktop/server/GameServer.h"

#include <charconv>

#include <strings.h>

#include "desktop/DeskAccount.h"
#include "desktop/server/Calls.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"

namespace desktop {

namespace {

struct Call {
    Reply (*execute)(const Request&);
    bool isPublic = false;            // needs no session
    const char* noSessionCode = "-1"; // the code for a missing or expired session
};

const std::map<std::string, Call> kCalls = {
    {"POST api/v1/user/login", {Login, true}},
    {"POST api/v1/user/bind", {Bind}},
    {"GET api/v1/user/bind", {GetBound}},
    {"POST api/v1/user/archive", {StoreArchive}},
    {"GET api/v1/user/archive", {GetArchive}},
    {"GET api/v1/user/unbind", {DeleteUser}},
    {"POST api/v1/user/info", {SetPlayer, false, "401"}},
    {"GET api/v1/rank/season", {GetSeason}},
    {"POST api/v1/rank/update", {SetScore}},
    {"GET api/v1/rank/current", {GetLeaderboard}},
    {"GET api/v1/activity/config", {GetSwitch}},
    {"GET api/v1/activity/redeem", {Redeem}},
    {"GET ServerTime/", {GetTime, true}},
};

std::string Unescape(std::string_view text) {
    std::string unescapedText;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char decodedByte = 0;
        const char* hexDigits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(hexDigits, hexDigits + 2, decodedByte, 16).ptr == hexDigits + 2) {
            unescapedText += static_cast<char>(decodedByte);
            i += 2;
        } else {
            unescapedText += text[i] == '+' ? ' ' : text[i];
        }
    }
    return unescapedText;
}

// "a=1&b=2"
void ReadQueryString(std::string_view text, std::map<std::string, std::string>& arguments) {
    while (!text.empty()) {
        const std::string_view pair = text.substr(0, text.find('&'));
        text.remove_prefix(std::min(text.size(), pair.size() + 1));
        const size_t equalsSign = std::min(pair.find('='), pair.size());
        arguments[Unescape(pair.substr(0, equalsSign))] =
            Unescape(pair.substr(std::min(pair.size(), equalsSign + 1)));
    }
}

void ReadBody(const engine::WebRequest& request, std::map<std::string, std::string>& arguments) {
    if (!request.body.starts_with("{")) return ReadQueryString(request.body, arguments);
    const Reply json = engine::ParseJson(request.body);
    for (const auto& [name, value] : json.items())
        arguments[name] = value.is_string() ? value.get<std::string>() : value.dump();
}

std::string TokenOf(const engine::WebRequest& request) {
    constexpr std::string_view kBearer = "Bearer ";
    for (const auto& [name, value] : request.headers)
        if (strcasecmp(name.c_str(), "Authorization") == 0 && value.starts_with(kBearer))
            return value.substr(kBearer.size());
    return {};
}

std::string ReplyText(Reply reply, const std::string& code, const std::string& message) {
    reply["code"] = code;
    reply["msg"] = message;
    return reply.dump(-1, ' ', false, Reply::error_handler_t::replace);
}

} // namespace

int64_t Request::Number(const std::string& name) const {
    const std::string text = (*this)[name];
    int64_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

GameServer::GameServer(const std::string& folder, ServerSettings settings)
    : dataFolder_(folder), settings_(settings) {}
GameServer::~GameServer() = default;

engine::WebReply GameServer::Answer(const engine::WebRequest& request) {
    const size_t questionMark = std::min(request.path.find('?'), request.path.size());
    const std::string path =
        request.path.substr(request.path.starts_with("/"), questionMark - request.path.starts_with("/"));
    const std::string query = request.path.substr(std::min(questionMark + 1, request.path.size()));
    const std::string methodAndPath = (request.isPost ? "POST " : "GET ") + path;

    std::lock_guard lock(callMutex_);
    const Fault fault = ConsumeFault(methodAndPath, path);
    engine::WebReply reply{.status = fault.status, .seconds = fault.seconds, .silent = fault.silent};
    if (fault.bytes > 0)
        reply.body.assign(fault.bytes, 'x');
    else if (!fault.body.empty())
        reply.body = fault.body;
    else if (!fault.code.empty())
        reply.body = ReplyText(Reply::object(), fault.code, "simulated fault");
    else if (fault.status < 400)
        try {
            reply.body = ExecuteCall(methodAndPath, query, request);
        } catch (const Refusal& refusal) {
            reply.body = ReplyText(Reply::object(), refusal.code, refusal.what());
        } catch (const std::exception& error) {
            engine::Log::Error("the game server can't answer " + methodAndPath + ": " + error.what());
            reply.status = 500;
        }
    return reply;
}

Fault GameServer::ConsumeFault(const std::string& methodAndPath, const std::string& path) {
    auto faultEntry = faults.end();
    for (const std::string& faultKey : {methodAndPath, path, std::string()})
        if (faultEntry == faults.end()) faultEntry = faults.find(faultKey);
    if (faultEntry == faults.end()) return {};
    const Fault fault = faultEntry->second;
    if (fault.times > 0 && --faultEntry->second.times == 0) faults.erase(faultEntry);
    return fault;
}

std::string GameServer::ExecuteCall(const std::string& methodAndPath, const std::string& query,
                                    const engine::WebRequest& request) {
    if (!store_) store_ = std::make_unique<Store>(dataFolder_);
    const auto call = kCalls.find(methodAndPath);
    if (call == kCalls.end()) throw Refusal("404", "unknown call");
    Request parsedRequest{*store_, settings_, static_cast<int64_t>(engine::Time::UnixNow()) + clockAhead};
    if (!call->second.isPublic) {
        parsedRequest.session = Digest(TokenOf(request));
        parsedRequest.user = UserOf(*store_, parsedRequest.session, parsedRequest.now);
        if (parsedRequest.user.empty()) throw Refusal(call->second.noSessionCode, "sign in again");
    }
    ReadQueryString(query, parsedRequest.arguments);
    ReadBody(request, parsedRequest.arguments);
    for (const char* idArgument : {"id", "playerId"}) // players may only use their own data
        if (!call->second.isPublic && parsedRequest.arguments.contains(idArgument) &&
            parsedRequest[idArgument] != parsedRequest.user)
            throw Refusal("403", "the ID belongs to another player");
    Reply reply;
    store_->InTransaction([&] { reply = call->second.execute(parsedRequest); });
    return ReplyText(std::move(reply), "200", "");
}

} // namespace desktop
