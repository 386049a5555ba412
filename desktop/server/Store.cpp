#include "desktop/server/Store.h"

#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string_view>

#include <sqlcipher/sqlite3.h>

#include "game/data/DataFiles.h"

namespace desktop {

namespace {
constexpr const char* kCreateTables = R"(
    pragma journal_mode = wal;
    pragma synchronous = full;
    create table if not exists users (id text primary key, name text, avatar text, tier integer, score integer,
        season integer);
    create table if not exists keys (user text, key text, primary key (user, key));
    create table if not exists accounts (kind text, id text, user text, primary key (kind, id), unique (user, kind));
    create table if not exists sessions (token text primary key, user text, ends integer);
    create table if not exists archives (user text primary key, content text);
    create table if not exists redeemed (user text, code text, session text, primary key (user, code));
)";
}

Store::Store(const std::string& folder) {
    namespace fs = std::filesystem;
    fs::create_directories(folder);
    fs::permissions(folder, fs::perms::owner_all);
    const std::string path = folder + "/server.db";
    game::DataFiles::MakeRoomFor(path);
    int resultCode = OpenDatabase(path);
    if (resultCode == SQLITE_CORRUPT || resultCode == SQLITE_NOTADB) {
        sqlite3_close(database_);
        game::DataFiles::PutAside(path);
        resultCode = OpenDatabase(path);
    }
    if (resultCode != SQLITE_OK) {
        sqlite3_close(database_);
        throw std::runtime_error("the game server's file " + path +
                                 " can't be used: " + sqlite3_errstr(resultCode));
    }
    sqlite3_busy_timeout(database_, 2000);
}

int Store::OpenDatabase(const std::string& path) {
    bool isIntact = false;
    auto onResult = [](void* userData, int, char** columns, char**) {
        *static_cast<bool*>(userData) = columns[0] && std::string_view(columns[0]) == "ok";
        return 0;
    };
    int resultCode = sqlite3_open(path.c_str(), &database_);
    // In exclusive mode, SQLite needs no shared memory, which some file systems don't support.
    const char* checkSql = "pragma locking_mode = exclusive; pragma quick_check(1)";
    if (resultCode == SQLITE_OK) resultCode = sqlite3_exec(database_, checkSql, onResult, &isIntact, nullptr);
    if (resultCode == SQLITE_OK && !isIntact) resultCode = SQLITE_CORRUPT;
    return resultCode == SQLITE_OK ? sqlite3_exec(database_, kCreateTables, nullptr, nullptr, nullptr)
                                   : resultCode;
}

Store::~Store() {
    sqlite3_close(database_);
}

std::vector<Store::Row> Store::Query(const char* sql, const std::vector<std::string>& values) {
    sqlite3_stmt* rawStatement = nullptr;
    int resultCode = sqlite3_prepare_v2(database_, sql, -1, &rawStatement, nullptr);
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(rawStatement,
                                                                               sqlite3_finalize);
    for (int parameterIndex = 0; const std::string& value : values)
        sqlite3_bind_text(rawStatement, ++parameterIndex, value.data(), static_cast<int>(value.size()),
                          SQLITE_STATIC);

    std::vector<Row> rows;
    while (resultCode == SQLITE_OK && (resultCode = sqlite3_step(rawStatement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int i = 0; i < sqlite3_column_count(rawStatement); ++i) {
            const void* text = sqlite3_column_text(rawStatement, i);
            row.emplace_back(text ? static_cast<const char*>(text) : "",
                             static_cast<size_t>(sqlite3_column_bytes(rawStatement, i)));
        }
        resultCode = SQLITE_OK;
    }
    if (resultCode != SQLITE_DONE)
        throw std::runtime_error(std::string(sqlite3_errmsg(database_)) + ": " + sql);
    return rows;
}

std::string Store::QueryValue(const char* sql, const std::vector<std::string>& values) {
    const std::vector<Row> rows = Query(sql, values);
    return rows.empty() ? "" : rows[0][0];
}

void Store::InTransaction(const std::function<void()>& work) {
    Query("begin immediate");
    try {
        work();
        Query("commit");
    } catch (...) {
        sqlite3_exec(database_, "rollback", nullptr, nullptr, nullptr);
        throw;
    }
}

} // namespace desktop
