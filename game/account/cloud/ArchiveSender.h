// Uploads the player's progress to the game server, one upload at a time. Reads and compresses the progress
// on another thread.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/Singleton.h"

namespace game {

struct SentArchive {
    std::string code;    // "200" = saved; else the server's error; empty = not sent, or no answer
    std::string message; // what went wrong, for the player
    std::string archive; // the archive that the server now has
    bool ok() const { return code == "200"; }
};

class ArchiveSender : public Singleton<ArchiveSender> {
  public:
    using Callback = std::function<void(const SentArchive&)>;
    // Uploads the progress in the player's file. All requests that arrive during an upload share a single
    // upload after it.
    void Send(Callback onSent);
    void Send(std::string archive, Callback onSent); // uploads `archive` instead

  private:
    struct Request {
        std::string archive;
        std::string playerId; // signed in at the time of the request
        Callback onSent;
    };
    Routine SendRequests();
    Routine Upload(const Request& request, SentArchive& uploadResult);

    std::vector<Request> requests_;
    bool isSending_ = false;
};

} // namespace game
