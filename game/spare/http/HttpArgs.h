// The arguments of a request, in the order in which they were added.
#pragma once

#include <algorithm>

#include "game/http/NetWorkHttp.h"

namespace game {

class HttpArgs {
  public:
    template <class T>
    void AddArgs(const std::string& name, const T& value) { // ignored if the name exists already
        if (FindArg(name) == args_.end()) args_.emplace_back(name, NetWorkHttp::GetJson(value));
    }
    void RemoveArgs(const std::string& name) {
        if (auto found = FindArg(name); found != args_.end()) args_.erase(found);
    }
    const WebFields& Paramaters() const { return args_; }
    size_t Length() const { return args_.size(); }

  private:
    WebFields::iterator FindArg(const std::string& name) {
        return std::ranges::find(args_, name, &WebFields::value_type::first);
    }
    WebFields args_;
};

} // namespace game
