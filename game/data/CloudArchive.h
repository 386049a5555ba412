// The player's progress as one JSON text, for the game server and the phone's cloud. It has a member for each
// table in `ArchiveTables`, and for two rarely used tables if they have rows. A member's value is again JSON
// text: {"PlayerData":[{"ID":1,"nickName":…}]}. All characters are ASCII.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"
#include "game/data/Database.h"

namespace game {

struct PlayerData;

class CloudArchive {
  public:
    // Some readers stop at this separator, so `Write` escapes it if a player's name contains it.
    static constexpr const char* data_split = "*#*";

    // Writes the player's tables. `editPlayerRow` may change the player's row in the archive, but not in the
    // file.
    using PlayerEdit = std::function<void(PlayerData&)>;
    static std::string Write(Database& database, const PlayerEdit& editPlayerRow = {});

    // Reads all tables. Throws an exception that names the problem if a table is missing or damaged.
    explicit CloudArchive(const std::string& text);

    // Creates the tables in an empty database. Rows keep their order and get new IDs.
    void Store(Database& database) const;

    template <class T>
    std::vector<std::shared_ptr<const T>> Rows() const {
        std::vector<std::shared_ptr<const T>> rows;
        for (const Table& table : tables_)
            if (table.type == &TypeOf<T>())
                for (const auto& row : table.rows) rows.push_back(std::static_pointer_cast<const T>(row));
        return rows;
    }

    // Reads one table. `strs`: the values of an archive's members, one for each table. Returns a map with one
    // entry, from the table's name to its rows, or nothing if the table isn't in `strs`.
    template <class T>
    static std::optional<std::map<std::string, std::vector<T>>>
    GetValueFromStr(const std::vector<std::string>& strs) {
        const Type& recordType = TypeOf<T>();
        const std::string* text = FindTableText(recordType, strs);
        if (!text) return {};
        std::vector<T> rows;
        for (const auto& row : ReadRows(*text, recordType)) rows.push_back(*static_cast<const T*>(row.get()));
        return std::map<std::string, std::vector<T>>{{recordType.name, std::move(rows)}};
    }

  private:
    static const std::string* FindTableText(const Type& recordType,
                                            const std::vector<std::string>& tableTexts);
    static std::vector<std::shared_ptr<void>> ReadRows(const std::string& text, const Type& recordType);

    struct Table {
        const Type* type;
        std::vector<std::shared_ptr<void>> rows;
    };
    std::vector<Table> tables_;
};

} // namespace game
