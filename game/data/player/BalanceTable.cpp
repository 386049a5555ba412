#include "game/data/player/BalanceTable.h"

namespace game {

namespace {

// SQLite's own list of the tables in a file.
struct sqlite_master : SqlData {
    SqlText name;

    REFLECT(sqlite_master, SqlData, name)
};

} // namespace

bool HasTable(Database& database, const Type& recordType) {
    std::vector<std::unique_ptr<sqlite_master>> tables;
    database.ReadAll(TypeOf<sqlite_master>(),
                     [&]() -> void* { return tables.emplace_back(std::make_unique<sqlite_master>()).get(); });
    return std::ranges::any_of(tables, [&](const auto& table) { return table->name == recordType.name; });
}

template <>
SqlService<Balance>::SqlService(Database& database, SqlWriter findDatabase)
    : ISqlService(TypeOf<Balance>(), database, std::move(findDatabase)) {
    if (HasTable(database, recordType_)) ReadAll(database);
}

} // namespace game
