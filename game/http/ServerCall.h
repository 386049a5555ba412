// Calls the game server. The callback receives whether the call succeeded, and the data:
//
//     ServerCall::Get("api/v1/rank/season", {}, [this](const ServerAnswer& answer) {
//         if (answer.ok) ApplySeason(answer.data); else Retry();
//     });
//
// `ServerCall` takes care of the address, the session, escaping, the timeout, and the size and format of the
// answer. It calls the callback exactly once, in a later frame, on the main thread.
#pragma once

#include <functional>
#include <string>

#include <nlohmann/json.hpp>

#include "engine/services/Web.h"
#include "game/core/Common.h"

namespace game {

struct ServerAnswer {
    bool ok = false;
    // "200" = granted; "-1" or "401" = sign in again; other codes = refused. Empty = no valid answer, or the
    // call's session has expired, but the player has signed in again since.
    std::string code;
    std::string message;         // from the server, or about the network error
    nlohmann::ordered_json data; // "data", or the whole answer if it has none
};

// Return the value `name` of `record`. The value may be a number or a text. 0 or empty if it is missing.
int64_t NumberIn(const nlohmann::ordered_json& record, const char* name, int64_t max); // limited to 0…`max`
std::string TextIn(const nlohmann::ordered_json& record, const char* name);

struct CallLimits {
    float seconds = 30;
    size_t bytes = 1 << 20; // maximum size of the answer after decompression; saved games need more
    bool signedIn = true;   // sends the session's token
};

class ServerCall {
  public:
    using Then = std::function<void(const ServerAnswer&)>;
    static void Get(const std::string& path, const WebFields& query, Then onAnswer, CallLimits limits = {});
    static void PostForm(const std::string& path, const WebFields& form, Then onAnswer,
                         CallLimits limits = {});
    static void PostJson(const std::string& path, const nlohmann::ordered_json& body, Then onAnswer,
                         CallLimits limits = {});

    static std::string PlayerId(); // the player's ID on the server; empty until they have signed in once
};

} // namespace game
