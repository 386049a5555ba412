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
    REFLECT(SqlData, void, ID)
};

} // namespace game
