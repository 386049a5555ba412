// Creates objects by name, so that a lower module can use classes of higher ones without depending on them:
//
//     using Guns = Registry<GunBase, Role&, WeaponInfo&>;               // in the lower module's header
//     [[maybe_unused]] const bool isAdded = Guns::Add<RifleGun>("Rifle"); // in the higher module's .cpp
//     std::shared_ptr<GunBase> gun = Guns::Make("Rifle", role, info);
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/base/Log.h"
#include "game/core/Common.h"

namespace game {

template <class Base, class... Args>
class Registry {
  public:
    // If a name is added twice, the last class counts.
    template <class T>
    static bool Add(const std::string& name) {
        Makers()[LowerCase(name)] = [](Args... args) {
            return std::make_shared<T>(std::forward<Args>(args)...);
        };
        return true;
    }
    static bool Knows(const std::string& name) { return Makers().contains(LowerCase(name)); }
    // Ignores the case of the name. Returns null and logs an error if the name is unknown.
    static std::shared_ptr<Base> Make(const std::string& name, Args... args) {
        auto maker = Makers().find(LowerCase(name));
        if (maker != Makers().end()) return maker->second(std::forward<Args>(args)...);
        Log::Error("nothing is registered by the name " + name);
        return nullptr;
    }

  private:
    using Maker = std::function<std::shared_ptr<Base>(Args...)>;
    // In a function, so that it exists before any file adds to it.
    static std::map<std::string, Maker>& Makers() {
        static std::map<std::string, Maker> makers;
        return makers;
    }
    static std::string LowerCase(std::string name) {
        for (char& letter : name)
            if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
        return name;
    }
};

} // namespace game
