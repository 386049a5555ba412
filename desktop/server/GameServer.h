// The game server that a desktop brings along: accounts, archives, a season with rivals, codes. It answers as
// a real one would, and no more than the game asks. Its data lies in one SQLite file.
//
//     GameServer server(folder);
//     server.orders["api/v1/user/archive"] = {.seconds = 12};      // slow
//     server.orders["GET api/v1/user/archive"] = {.status = 500};  // wrong, and only there
//     server.orders["api/v1/user/login"] = {.silent = true};       // no answer at all
//
// `LoopbackPort` carries it over HTTP, for play and for `tools/server`. Runs faster than real time hand it to
// `Web::AnswerFrom` instead: there its seconds are the game's, and a season passes as fast as a test runs.
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "engine/services/Web.h"

namespace desktop {

class Store;

// What a test orders for a call or a path, or the owner of the desk for all ("").
struct Order {
    float seconds = 0; // the call is done all the same, as when the answer is lost on its way
    int status = 200;  // an error: it isn't done
    std::string code;  // refuses with it
    std::string body;  // answers this instead
    size_t bytes = 0;  // or only so many letters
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

    engine::WebReply Answer(const engine::WebRequest& request); // from any thread
    std::map<std::string, Order> orders;
    int64_t clockAhead = 0; // seconds: the server's time, which the game follows

  private:
    Order TakeOrder(const std::string& call, const std::string& path);
    std::string Do(const std::string& name, const std::string& query, const engine::WebRequest& request);

    const std::string folder_;
    const ServerSettings settings_;
    std::unique_ptr<Store> store_; // from the first call on; while its file can't be used, calls fail
    std::mutex mutex_;
};

} // namespace desktop
