// Tables as people write them: the first line names the columns, cells with commas or quotes stand in quotes.
#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace game {

struct Csv {
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows; // row n stands in line n + 2

    // Throws when the file can't be read, or a row has more or fewer cells than there are columns.
    static Csv Read(const std::string& path);
};

} // namespace game
