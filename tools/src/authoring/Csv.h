// Reads CSV files. The first line names the columns. Cells with commas or quotes are quoted.
#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace game {

class CsvError : public std::runtime_error { // its text begins with file and line
  public:
    CsvError(const std::string& path, int line, const std::string& fault)
        : std::runtime_error(path + ":" + std::to_string(line) + ": " + fault), file(path), line(line),
          fault(fault) {}
    const std::string file;
    const int line; // 0: the file can't be read at all
    const std::string fault;
};

struct Csv {
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows; // row n is in line n + 2 of the file

    // Throws CsvError when the file can't be read, or a row has more or fewer cells than there are columns.
    static Csv Read(const std::string& path);

  private:
    void AddLine(std::vector<std::string> cells); // adds the next line
};

} // namespace game
