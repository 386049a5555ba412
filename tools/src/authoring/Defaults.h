// What the rows of a table say alike stands once, in content/tables/defaults.csv: for all of them or, with an
// ID, for one that differs. "{ID}" in a value is the row's own.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/src/authoring/Csv.h"

namespace game {

class Defaults {
  public:
    // Throws CsvError when the file can't be read.
    explicit Defaults(const std::string& content);

    bool Has(const std::string& table, const std::string& column) const {
        return lines_.contains({table, column, ""});
    }
    // Of a row that begins with its ID, in a file with these columns.
    std::string Of(const std::string& table, const std::string& column, const std::vector<std::string>& row,
                   const std::vector<std::string>& columns);

    const std::string file;
    std::vector<int> Unused() const; // lines that no row has asked for

  private:
    struct Place {
        std::string table, column, id;
        auto operator<=>(const Place&) const = default;
    };
    struct Line {
        int number;
        std::string value;
        bool used = false;
    };
    std::map<Place, Line> lines_;
};

} // namespace game
