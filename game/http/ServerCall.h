// A call to the game server. Whoever makes one sees only whether it was granted, and what it brought:
//
//     ServerCall::Get("api/v1/rank/season", {}, [this](const ServerAnswer& answer) {
//         if (answer.ok) ApplySeason(answer.data); else Retry();
//     });
//
// Address, session, escaping, time-out, the bounds of an answer and its envelope are this file's business.
// The answer comes once, in a later frame, on the game's thread.
#pragma once

#include <functional>
#include <string>

#include <nlohmann/json.hpp>

#include "engine/services/Web.h"

namespace game {

struct ServerAnswer {
    bool ok = false;
    // "200"; "-1" or "401": sign in again; else why not; empty: no answer, or one to an earlier session
    std::string code;
    std::string message;         // the server's words, or the network's
    nlohmann::ordered_json data; // "data", or the whole answer where it has none
};

// What an answer's record holds by this name, be it written as a number or as a text. 0 or empty without it.
int64_t NumberIn(const nlohmann::ordered_json& record, const char* name, int64_t most); // never below 0
std::string TextIn(const nlohmann::ordered_json& record, const char* name);

struct CallLimits {
    float seconds = 30;
    size_t bytes = 1 << 20; // of the answer, unpacked; the archive's call asks for more
    bool signedIn = true;   // sends the session's token
};

class ServerCall {
  public:
    using Then = std::function<void(const ServerAnswer&)>;
    static void Get(const std::string& path, const engine::WebFields& query, Then then,
                    CallLimits limits = {});
    static void PostForm(const std::string& path, const engine::WebFields& form, Then then,
                         CallLimits limits = {});
    static void PostJson(const std::string& path, const nlohmann::ordered_json& body, Then then,
                         CallLimits limits = {});

    static std::string PlayerId(); // as the server knows the player; empty until they have signed in once
};

} // namespace game
