// The player's progress as one text, for the game server and the phone's cloud: a JSON object with a member
// for each of the sixteen tables that travel. A member's value is a text again:
// {"PlayerData":[{"ID":1,"nickName":…}]}. All of it is plain ASCII.
#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/reflect/Type.h"
#include "game/data/Database.h"
#include "game/data/player/ProfileTables.h"

namespace game {

class CloudArchive {
  public:
    static std::string Write(Database& player);

    // Reads all tables; throws, naming what is wrong, when one of them is missing or damaged.
    explicit CloudArchive(const std::string& text);

    // Makes the tables in an empty database. Rows keep their order and get new IDs.
    void Store(Database& player) const;
    const PlayerData* Profile() const; // none when the archive has no such row

  private:
    struct Table {
        const engine::Type* type;
        std::vector<std::shared_ptr<void>> rows;
    };
    std::vector<Table> tables_;
};

} // namespace game
