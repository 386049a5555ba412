// What every row of both databases has: its key. A record is a plain struct derived from this one; the fields
// that it lists with REFLECT are the columns of the table named like it, in the file and in the cloud
// archive.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/reflect/Type.h"
#include "game/core/DateTime.h"
#include "game/data/SqlText.h"

namespace game {

struct SqlData {
    int32_t ID = 0; // a player's rows get it from the database when they are inserted

    // Files and archives may hold what no game has written. A record with values that the game counts on says
    // so here; a row that isn't so is left out.
    bool IsSound() const { return true; }
    REFLECT(SqlData, void, ID)
};

} // namespace game
