// What is made by name, so that lower rooms needn't know their upper ones:
//
//     using Guns = Registry<GunBase, Role&, WeaponInfo&>;               // in the lower room's header
//     [[maybe_unused]] const bool known = Guns::Add<RifleGun>("Rifle"); // in the upper room's .cpp
//     std::shared_ptr<GunBase> gun = Guns::Make("Rifle", role, info);
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/base/Log.h"

namespace game {

template <class Base, class... Args>
class Registry {
  public:
    // The last one added under a name is the one that is made.
    template <class T>
    static bool Add(const std::string& name) {
        Makers()[Key(name)] = [](Args... args) { return std::make_shared<T>(std::forward<Args>(args)...); };
        return true;
    }
    static bool Knows(const std::string& name) { return Makers().contains(Key(name)); }
    // Whatever the case of its letters. None, with a log line, when nobody has added it.
    static std::shared_ptr<Base> Make(const std::string& name, Args... args) {
        auto maker = Makers().find(Key(name));
        if (maker != Makers().end()) return maker->second(std::forward<Args>(args)...);
        engine::Log::Error("nothing is known by the name " + name);
        return nullptr;
    }

  private:
    using Maker = std::function<std::shared_ptr<Base>(Args...)>;
    static std::map<std::string, Maker>& Makers() { // there before any file adds to it
        static std::map<std::string, Maker> makers;
        return makers;
    }
    static std::string Key(std::string name) {
        for (char& letter : name)
            if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
        return name;
    }
};

} // namespace game
