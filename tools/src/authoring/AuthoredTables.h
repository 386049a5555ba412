// The configuration tables of content/tables, as rows: to write the database from, and to check.
#pragma once

#include <string>
#include <tuple>
#include <vector>

#include "game/data/config/ConfigTables.h"

namespace game {

// "content/tables/HuntingGround.csv:3: chestDrop: no chest 120109"
struct TableFault {
    std::string file;
    int line; // 0: the file as a whole
    std::string what;
    std::string ToString() const { return file + ":" + std::to_string(line) + ": " + what; }
    auto operator<=>(const TableFault&) const = default;
};

class AuthoredTables {
  public:
    // Adds a fault for each file that can't be read, column that the record lacks, cell of another kind and
    // row out of order.
    AuthoredTables(const std::string& folder, std::vector<TableFault>& faults);

    template <class T>
    const std::vector<T>& Of() const {
        return std::get<std::vector<T>>(tables_);
    }

    // Makes the database file anew. Throws when it can't be written.
    void WriteDatabase(const std::string& path, const std::string& password);

    template <class T>
    std::string FileOf() const {
        return folder_ + "/" + engine::TypeOf<T>().name + ".csv";
    }

  private:
    template <class List>
    struct Rows;
    template <class... T>
    struct Rows<TableList<T...>> {
        using Type = std::tuple<std::vector<T>...>;
    };
    std::string folder_;
    Rows<ConfigTables>::Type tables_;
};

} // namespace game
