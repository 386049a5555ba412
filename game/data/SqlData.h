// Base of all records, the rows of both databases. A record is a plain struct. The fields that it lists with
// REFLECT are the columns of the table with its name, in the file and in the cloud archive.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/reflect/Type.h"
#include "game/core/DateTime.h"
#include "game/data/SqlText.h"

namespace game {

struct SqlData {
    int32_t ID = 0; // set by the database when a player's row is inserted

    // Returns whether the row's values are valid. Invalid rows are skipped when a table is read, because
    // damaged or edited files and archives may contain any value.
    bool IsSound() const { return true; }
    REFLECT(SqlData, void, ID)
};

} // namespace game
