// Carries the game server over HTTP, on a thread of its own, until it is destroyed. It also has files to
// fetch:
//
//     port.Serve("build/proving");
//     port.fileOrders["Audio/wolf.ogg"] = {.breaksAt = 1000}; // so that going on can be tried
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace desktop {

class GameServer;

class LoopbackPort {
  public:
    // Only this machine reaches it, unless `host` names another address of it. Port 0 takes a free one.
    // Throws when it can't have the port.
    explicit LoopbackPort(GameServer& server, int port = 0, const std::string& host = "127.0.0.1");
    ~LoopbackPort();

    std::string Address() const { return address_; } // "http://127.0.0.1:40123"

    // From now on the files of this folder lie at "/files/NAME", whole or in part, and where games look for
    // them: below "/files/Android/Assets/1.0/" and "/files/server/Android/". Beside them there are
    // "hotFiles.txt", which lists each with its MD5, "manifest.sha256" and the version "Main", unless the
    // folder has its own.
    void Serve(const std::string& folder);

    // Spoils the transfers of a file, by its name; "" stands for all that have no order of their own. Give
    // orders while nothing is fetched.
    struct Order {
        float seconds = 0; // until it begins
        // The line breaks when it comes to this byte; who goes on behind it gets the rest.
        int64_t breaksAt = -1;
        bool silent = false, damaged = false;
        int times = -1; // how many transfers it spoils; below 0: all
    };
    std::map<std::string, Order> fileOrders;

  private:
    struct Carrier;
    std::unique_ptr<Carrier> carrier_;
    std::string address_;
};

} // namespace desktop
