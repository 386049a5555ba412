// One encrypted database file. Reads and writes records of reflected types: a table is named like its type
// and has one column for each field; values are always bound, never part of a statement's text.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/reflect/Type.h"

struct sqlite3;
struct sqlite3_stmt;

namespace game {

class SavingBeside;

class DatabaseError : public std::runtime_error {
  public:
    DatabaseError(const std::string& what, bool unreadable)
        : std::runtime_error(what), unreadable(unreadable) {}
    const bool unreadable; // the file itself is damaged, or the password is wrong
};

class Database {
  public:
    enum class Mode {
        Read,
        Write, // creates the file when there is none
        Build, // the same, for a file that will only be read: all of it is in the one file once it is closed
    };

    // An empty password opens a plain file. Throws DatabaseError, naming the file, when the file can't be
    // read with this password; the file is left as it is.
    Database(const std::string& path, const std::string& password, Mode mode);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    const std::string& Path() const { return path_; }
    bool IsReadOnly() const { return mode_ == Mode::Read; }
    bool IsAlone() const { return mode_ == Mode::Write && !saving_; } // nobody else can read the file

    // True when the table was missing. One of an older version gets the columns that it lacks.
    bool CreateTable(const engine::Type& record);

    // Calls `newRow` for each row of the table and fills what it returns. Columns that the record lacks are
    // skipped; fields without a column keep their value.
    void ReadAll(const engine::Type& record, const std::function<void*()>& newRow);
    using KeptRow = std::shared_ptr<void>;
    std::vector<KeptRow> ReadAll(const engine::Type& record);
    // Each of these is one transaction. Inserted records get the `ID` that the database gives them, unless
    // `keepIds` is set: authored tables bring their own.
    void Insert(const engine::Type& record, std::span<void* const> rows, bool keepIds = false);
    void Insert(const engine::Type& record, std::span<const KeptRow> rows, bool keepIds = false);
    void Update(const engine::Type& record, std::span<void* const> rows);
    void Delete(const engine::Type& record, std::span<void* const> rows);
    void DeleteAll(const engine::Type& record);

    // For rows that the game keeps: in the file when the call returns or, within a transaction, at its end.
    // What can't be written waits, and every later change takes it along.
    enum class Change { Insert, Update, Delete, DeleteAll };
    void Keep(const engine::Type& record, Change change, std::span<const KeptRow> rows);

    void Run(const std::string& sql); // a fixed statement

    bool IsWhole(); // false: some of it is damaged, perhaps only where the next rows would go

    bool TakesChanges(); // false on a full disk, say; it is not waited for
    void BringToDisk();  // all that was changed, and waits for it: it comes there by itself within a second

    // Everything that `work` writes is in the file together or, when it throws, not at all.
    void Transaction(const std::function<void()>& work);

  private:
    struct Waiting {
        const engine::Type* table;
        Change change;
        KeptRow row;
    };
    void Await(Waiting next);
    void WriteWaiting();
    std::set<std::string> ColumnsInFile(const engine::Type& record); // none of a missing table
    void ForEach(std::span<void* const> rows, const std::function<void(void*)>& work);

    sqlite3_stmt* Prepared(const std::string& sql); // kept for the next time
    void Step(sqlite3_stmt* statement);
    void ForEachResult(sqlite3_stmt* statement, const std::function<void(sqlite3_stmt*)>& work);
    void Close();
    [[noreturn]] void Fail(const std::string& what);

    std::string path_;
    Mode mode_;
    sqlite3* handle_ = nullptr;
    std::unique_ptr<SavingBeside> saving_;
    std::unordered_map<std::string, sqlite3_stmt*> statements_;
    bool inTransaction_ = false;
    std::vector<Waiting> waiting_; // what the kept rows have and the file lacks
};

} // namespace game
