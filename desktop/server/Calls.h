// The server's thirteen calls. Each function returns the reply without "code" and "msg", or throws a Refusal.
#pragma once

#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>

#include <nlohmann/json.hpp>

#include "desktop/server/GameServer.h"
#include "desktop/server/Store.h"

namespace desktop {

using Reply = nlohmann::ordered_json;

struct Refusal : std::runtime_error {
    Refusal(std::string code, const std::string& message)
        : std::runtime_error(message), code(std::move(code)) {}
    const std::string code;
};

struct Request {
    Store& store;
    const ServerSettings& settings;
    int64_t now = 0;                                // Unix seconds
    std::string session{};                          // the token's digest, as stored
    std::string user{};                             // ID of the session's player
    std::map<std::string, std::string> arguments{}; // from the query, the form or the JSON object

    std::string operator[](const std::string& name) const { // empty if it wasn't sent
        auto found = arguments.find(name);
        return found == arguments.end() ? "" : found->second;
    }
    int64_t Number(const std::string& name) const; // 0 if it isn't a number
};

// ---- Accounts.cpp ----
Reply Login(const Request&), Bind(const Request&), GetBound(const Request&), DeleteUser(const Request&);
Reply StoreArchive(const Request&), GetArchive(const Request&);
// Returns the session's player; empty if the session has expired.
std::string UserOf(Store& store, const std::string& session, int64_t now);

// ---- Ranks.cpp ----
Reply SetPlayer(const Request&), GetSeason(const Request&), SetScore(const Request&),
    GetLeaderboard(const Request&);

// ---- Activities.cpp ----
Reply GetSwitch(const Request&), Redeem(const Request&), GetTime(const Request&);

} // namespace desktop
