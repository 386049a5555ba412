// Balances that few players have, such as stamina and the money of other play modes. The table is created
// with its first row, so it is missing in the files and archives of all other players.
#pragma once

#include "game/core/Common.h"
#include "game/data/SqlService.h"

namespace game {

// At most one row for each balance.
struct Balance : SqlData {
    SqlText name;
    int64_t count = 0;
    int64_t since = 0; // Unix seconds at which its recovery started; 0 = not recovering

    REFLECT(Balance, SqlData, name, count, since)
};

bool HasTable(Database& database, const Type& recordType);

// Reads the table if it exists, but doesn't create it.
template <>
SqlService<Balance>::SqlService(Database& database, SqlWriter findDatabase);

} // namespace game
