// The configuration tables of content/, as rows: to write the database from, and to check.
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
    // Adds a fault for each file that can't be read, column that the record lacks or that has neither cells
    // nor a default, cell of another kind and row out of order. `contents`: content/, and folders that add
    // rows to its tables.
    AuthoredTables(const std::vector<std::string>& contents, std::vector<TableFault>& faults);

    template <class T>
    const std::vector<T>& Of() const {
        return std::get<std::vector<T>>(tables_);
    }

    // Makes the database file anew. Throws when it can't be written.
    void WriteDatabase(const std::string& path, const std::string& password);

    template <class T>
    std::string FileOf() const {
        return FileIn<T>(content_);
    }

  private:
    template <class T>
    static std::string FileIn(const std::string& content) {
        return content + "/tables/" + engine::TypeOf<T>().name + ".csv";
    }
    template <class T>
    std::vector<T>& Rows() {
        return std::get<std::vector<T>>(tables_);
    }
    void AddWhatFollows(); // rows and cells that nobody writes down, see `AnimalRows.h`

    template <class List>
    struct AllRows;
    template <class... T>
    struct AllRows<TableList<T...>> {
        using Type = std::tuple<std::vector<T>...>;
    };
    std::string content_;
    AllRows<ConfigTables>::Type tables_;
};

} // namespace game
