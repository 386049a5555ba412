// Reads the configuration tables of content/, to check them and to write the configuration database.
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
    std::string message;
    std::string ToString() const { return file + ":" + std::to_string(line) + ": " + message; }
    auto operator<=>(const TableFault&) const = default;
};

class AuthoredTables {
  public:
    // `contentFolders` are content/, followed by folders that add rows to its tables. Adds a fault for each
    // file that can't be read, unknown column, missing column without a default, cell of the wrong type, and
    // ID that isn't higher than the one before.
    AuthoredTables(const std::vector<std::string>& contentFolders, std::vector<TableFault>& faults);

    template <class T>
    const std::vector<T>& Of() const {
        return std::get<std::vector<T>>(tables_);
    }

    // Replaces the database file. Throws if it can't be written.
    void WriteDatabase(const std::string& path, const std::string& password);

    template <class T>
    std::string FileOf() const {
        return TableFileIn<T>(contentFolder_);
    }

  private:
    template <class T>
    static std::string TableFileIn(const std::string& contentFolder) {
        return contentFolder + "/tables/" + TypeOf<T>().name + ".csv";
    }
    template <class T>
    std::vector<T>& Rows() {
        return std::get<std::vector<T>>(tables_);
    }
    void AddGeneratedRows(); // adds what `AnimalRows.h` makes, and the grounds' lists of animals

    template <class List>
    struct AllRows;
    template <class... T>
    struct AllRows<TableList<T...>> {
        using Type = std::tuple<std::vector<T>...>;
    };
    std::string contentFolder_;
    AllRows<ConfigTables>::Type tables_;
};

} // namespace game
