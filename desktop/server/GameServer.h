// Stand-in for the game server: accounts, saved games, a season with rivals, and gift codes. Supports only
// the calls that the game makes. The data is in one SQLite file. Tests can make it answer badly:
//
//     GameServer server(folder);
//     server.faults["api/v1/user/archive"] = {.seconds = 12};      // answers late
//     server.faults["GET api/v1/user/archive"] = {.status = 500};  // fails, but POST still works
//     server.faults["api/v1/user/login"] = {.silent = true};       // never answers
//
// `LoopbackPort` serves it over HTTP, for play and for `tools/server`. In simulated time, pass it to
// `Web::AnswerFrom` instead: delays and seasons then pass in game time.
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "engine/services/Web.h"

namespace desktop {

class Store;

// How to answer a call badly. Set by tests and by `tools/server --fault`. The call has no effect if it gets
// an error status or an answer that isn't its own.
struct Fault {
    float seconds = 0; // delay of the answer; the call itself takes effect at once
    int status = 200;
    std::string code; // refuses the call with this code
    std::string body; // sends this instead of the answer
    size_t bytes = 0; // sends this many bytes of filler instead of the answer
    bool silent = false;
    int times = -1; // number of calls that it applies to; -1 = all
};

struct ServerSettings {
    int64_t seasonSeconds = 7 * 86400, sessionSeconds = 30 * 86400;
    int rivals = 29;
};

class GameServer {
  public:
    explicit GameServer(const std::string& folder, ServerSettings settings = {});
    ~GameServer();

    engine::WebReply Answer(const engine::WebRequest& request); // can be called from any thread
    std::map<std::string, Fault> faults; // by call ("GET PATH"), by path, or "" for all calls
    int64_t clockAhead = 0;              // in seconds; changes the server's time, which the game adopts

  private:
    Fault ConsumeFault(const std::string& methodAndPath, const std::string& path);
    std::string ExecuteCall(const std::string& methodAndPath, const std::string& query,
                            const engine::WebRequest& request);

    const std::string dataFolder_;
    const ServerSettings settings_;
    std::unique_ptr<Store> store_; // opened by the first call; calls fail while the file can't be used
    std::mutex callMutex_;
};

} // namespace desktop
