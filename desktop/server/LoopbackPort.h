// Serves the game server over HTTP, on its own thread, until it is destroyed. Can also serve files:
//
//     port.Serve("build/proving");
//     port.fileFaults["Audio/wolf.ogg"] = {.breaksAt = 1000}; // to test resuming
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace desktop {

class GameServer;

class LoopbackPort {
  public:
    // Only this machine can connect, unless `host` is another of its addresses. Port 0 picks a free port.
    // Throws if the port can't be opened.
    explicit LoopbackPort(GameServer& server, int port = 0, const std::string& host = "127.0.0.1");
    ~LoopbackPort();

    std::string Address() const { return address_; } // "http://127.0.0.1:40123"

    // Serves the files of this folder at "/files/NAME", and where games look for them: below
    // "/files/Android/Assets/1.0/" and "/files/server/Android/". Supports range requests. Generates these
    // files if the folder doesn't contain them: "hotFiles.txt" (all files with their MD5), "manifest.sha256",
    // "Main" (the game's version) and "PackageVersion".
    void Serve(const std::string& folder);

    // How to disturb the download of a file, by its name; "" = all files without an entry of their own. Don't
    // change it while files are being downloaded.
    struct Fault {
        float seconds = 0; // delay before the download begins
        // The connection breaks at this byte. A download that resumes there gets the rest. -1 = never.
        int64_t breaksAt = -1;
        bool silent = false, damaged = false;
        int times = -1; // number of downloads to disturb; negative = all
    };
    std::map<std::string, Fault> fileFaults;

  private:
    struct HttpServer; // the HTTP server and its thread
    std::unique_ptr<HttpServer> httpServer_;
    std::string address_;
};

} // namespace desktop
