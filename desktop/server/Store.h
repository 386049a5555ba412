// The server's one file, asked in plain SQL. Values are always bound, never part of a statement's text.
//
//     for (const Store::Row& row : store.Ask("select user from sessions where token = ?", {token})) …
#pragma once

#include <functional>
#include <string>
#include <vector>

struct sqlite3;

namespace desktop {

class Store {
  public:
    // Only the folder's owner can read it from then on. A damaged file is put aside, and a new one begins.
    explicit Store(const std::string& folder);
    ~Store();
    Store(const Store&) = delete;

    using Row = std::vector<std::string>;
    std::vector<Row> Ask(const char* sql, const std::vector<std::string>& values = {});
    // The first row's first value; empty without one.
    std::string One(const char* sql, const std::vector<std::string>& values);
    void Together(const std::function<void()>& work); // all of it or, when it throws, nothing

  private:
    int Open(const std::string& path); // SQLite's result

    sqlite3* file_ = nullptr;
};

} // namespace desktop
