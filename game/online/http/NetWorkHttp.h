// Requests to the game's servers.
#pragma once

#include <functional>
#include <string>

#include "game/core/Singleton.h"

namespace game {

class NetWorkHttp : public Singleton<NetWorkHttp> {
  public:
    using Answer = std::function<void(const std::string&)>;

    // Exactly one of the two is called, in a later frame: with the reply's body, or with what went wrong. A
    // failing `callBack` counts as a failed request.
    void Get(const std::string& url, Answer callBack, Answer FailcallBack, int timeOut = 0);
};

} // namespace game
