// Sends the player's progress to the game server: one upload at a time, read and packed beside the game.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/Singleton.h"

namespace game {

struct SentArchive {
    std::string code;    // "200": the server has it; else why not; empty: nobody answered
    std::string message; // for the player, when something went wrong
    std::string text;    // what the server has now
    bool ok() const { return code == "200"; }
};

class ArchiveSender : public Singleton<ArchiveSender> {
  public:
    using Then = std::function<void(const SentArchive&)>;
    // What is asked for while one is under way causes one more afterwards.
    void Send(Then then);
    void Send(std::string archive, Then then); // this one, not what the file holds

  private:
    struct Wish {
        std::string archive, player; // whose progress it is: another one may sign in before its turn comes
        Then then;
    };
    Routine Work();
    Routine Upload(const Wish& wish, SentArchive& result);

    std::vector<Wish> waiting_;
    bool isWorking_ = false;
};

} // namespace game
