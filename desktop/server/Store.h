// The server's database, queried in SQL. Values are always bound, never part of a statement's text:
//
//     for (const Store::Row& row : store.Query("select user from sessions where token = ?", {token})) …
#pragma once

#include <functional>
#include <string>
#include <vector>

struct sqlite3;

namespace desktop {

class Store {
  public:
    // Makes the folder readable only by its owner. Renames a damaged file, and creates a new one.
    explicit Store(const std::string& folder);
    ~Store();
    Store(const Store&) = delete;

    using Row = std::vector<std::string>;
    std::vector<Row> Query(const char* sql, const std::vector<std::string>& values = {});
    // Returns the first value of the first row; empty if there is no row.
    std::string QueryValue(const char* sql, const std::vector<std::string>& values);
    void InTransaction(const std::function<void()>& work); // rolls back if `work` throws

  private:
    int OpenDatabase(const std::string& path); // returns SQLite's result code

    sqlite3* database_ = nullptr;
};

} // namespace desktop
