// The player's progress as one text, for the game server and the phone's cloud: a JSON object with a member
// for each of the sixteen tables that travel, and for two more where they have rows. A member's value is a
// text again: {"PlayerData":[{"ID":1,"nickName":…}]}. All of it is plain ASCII.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/reflect/Type.h"
#include "game/data/Database.h"

namespace game {

struct PlayerData;

class CloudArchive {
  public:
    // Readers cut what they get here and take the first piece. No archive holds it, whatever players write.
    static constexpr const char* data_split = "*#*";

    // `stamp` changes what the archive says of the player, not the file.
    using Stamp = std::function<void(PlayerData&)>;
    static std::string Write(Database& player, const Stamp& stamp = {});

    // Reads all tables; throws, naming what is wrong, when one of them is missing or damaged.
    explicit CloudArchive(const std::string& text);

    // Makes the tables in an empty database. Rows keep their order and get new IDs.
    void Store(Database& player) const;

    template <class T>
    std::vector<std::shared_ptr<const T>> Rows() const {
        std::vector<std::shared_ptr<const T>> rows;
        for (const Table& table : tables_)
            if (table.type == &engine::TypeOf<T>())
                for (const auto& row : table.rows) rows.push_back(std::static_pointer_cast<const T>(row));
        return rows;
    }

    // Of member texts by themselves: the rows of the first one that is T's table; none when there is none.
    template <class T>
    static std::optional<std::map<std::string, std::vector<T>>>
    GetValueFromStr(const std::vector<std::string>& strs) {
        const engine::Type& table = engine::TypeOf<T>();
        const std::string* text = PieceOf(table, strs);
        if (!text) return {};
        std::vector<T> rows;
        for (const auto& row : ReadRows(*text, table)) rows.push_back(*static_cast<const T*>(row.get()));
        return std::map<std::string, std::vector<T>>{{table.name, std::move(rows)}};
    }

  private:
    static const std::string* PieceOf(const engine::Type& table, const std::vector<std::string>& strs);
    static std::vector<std::shared_ptr<void>> ReadRows(const std::string& text, const engine::Type& table);

    struct Table {
        const engine::Type* type;
        std::vector<std::shared_ptr<void>> rows;
    };
    std::vector<Table> tables_;
};

} // namespace game
