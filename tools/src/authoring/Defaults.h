// Values of columns that a table's file leaves out, from content/tables/defaults.csv. A line there is for all
// rows of a table or, with an ID, for one row. A column's name in braces, such as "{ID}", stands for the
// row's value in that column.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/src/authoring/Csv.h"

namespace game {

class Defaults {
  public:
    // Throws CsvError if the file can't be read.
    explicit Defaults(const std::string& contentFolder);

    bool Has(const std::string& table, const std::string& column) const {
        return defaultsByKey_.contains({table, column, ""});
    }
    // Returns the value for a row. `row` has the cells of its file, the ID first; `columns` are their names.
    std::string Of(const std::string& table, const std::string& column, const std::vector<std::string>& row,
                   const std::vector<std::string>& columns);

    const std::string file;
    std::vector<int> Unused() const; // line numbers of values that no row has used

  private:
    struct Key {
        std::string table, column, id;
        auto operator<=>(const Key&) const = default;
    };
    struct Line {
        int number;
        std::string value;
        bool isUsed = false;
    };
    std::map<Key, Line> defaultsByKey_;
};

} // namespace game
