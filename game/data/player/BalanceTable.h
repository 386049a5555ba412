// What few players ever own: stamina, points of a season, older currencies. This table comes into being with
// its first row, so nobody else's file or archive knows of it.
#pragma once

#include "game/data/SqlService.h"

namespace game {

// At most one row a balance.
struct Balance : SqlData {
    SqlText name;
    int64_t count = 0;
    int64_t since = 0; // Unix seconds: where its recovery counts from; 0: it doesn't run

    REFLECT(Balance, SqlData, name, count, since)
};

bool HasTable(Database& database, const engine::Type& record);

// Makes no table.
template <>
SqlService<Balance>::SqlService(Database& database, SqlWriter writer);

} // namespace game
