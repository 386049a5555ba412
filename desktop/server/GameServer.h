// The game server that a desktop brings along: accounts, archives, a season with rivals, codes. It answers as
// a real one would, and no more than the game asks. Its data lies in one SQLite file.
//
//     GameServer server(folder);
//     server.orders["api/v1/user/archive"] = {.seconds = 12};      // slow
//     server.orders["api/v1/rank/season"] = {.status = 500};       // wrong
//     server.orders["api/v1/user/login"] = {.silent = true};       // no answer at all
//
// `LoopbackPort` carries it over HTTP, for play and for `tools/server`. Tests hand it to `Web::AnswerFrom`
// instead: there its seconds are the game's, and a season passes as fast as a test runs.
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "engine/services/Web.h"

namespace desktop {

struct Request {
    std::string method, path, bearer;
    std::map<std::string, std::string> fields; // of the query or the form
    std::string body;
};

struct Reply {
    int status = 200;
    std::string body;
    float seconds = 0; // until it is sent
    bool silent = false;
};

// What a test orders for a path, or the owner of the desk for all ("").
struct Order {
    float seconds = 0;
    int status = 200;
    std::string code; // refuses with it
    std::string body; // answers this instead
    bool silent = false;
    int times = -1; // then it is forgotten; -1: stays
};

struct ServerSettings {
    int64_t seasonSeconds = 7 * 86400, sessionSeconds = 30 * 86400;
    int rivals = 29;
};

class GameServer {
  public:
    explicit GameServer(const std::string& folder, ServerSettings settings = {});
    ~GameServer();

    Reply Answer(const Request& request); // from any thread
    std::map<std::string, Order> orders;
    int64_t clockAhead = 0; // seconds: the server's time, which the game follows

  private:
    struct Tables;
    std::unique_ptr<Tables> tables_;
    std::mutex mutex_;
    const ServerSettings settings_;
};

} // namespace desktop
