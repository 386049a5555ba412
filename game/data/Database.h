// One encrypted database file. Reads and writes records of reflected types: each type has a table of the same
// name, with a column for each field. Values are always bound, never part of a statement's text.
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
#include "game/core/Common.h"

struct sqlite3;
struct sqlite3_stmt;

namespace game {

class Checkpointer;

class DatabaseError : public std::runtime_error {
  public:
    DatabaseError(const std::string& message, bool isUnreadable)
        : std::runtime_error(message), isUnreadable(isUnreadable) {}
    const bool isUnreadable; // the file itself is damaged, or the password is wrong
};

class Database {
  public:
    enum class Mode {
        Read,
        Write, // creates the file if there is none
        Build, // the same, but starts no write-ahead log: a new file holds all data itself
    };

    // An empty password opens an unencrypted file. Throws DatabaseError if the file can't be read with this
    // password; the file stays as it is.
    Database(const std::string& path, const std::string& password, Mode mode);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    const std::string& Path() const { return path_; }
    bool IsReadOnly() const { return mode_ == Mode::Read; }
    // Returns whether this connection locks the file, even for readers.
    bool IsExclusive() const { return mode_ == Mode::Write && !checkpointer_; }

    // Creates the table if it is missing, or else adds the columns that it lacks. Returns whether it was
    // missing.
    bool CreateTable(const Type& recordType);

    // Calls `createRow` for each row of the table and fills the record that it returns. Ignores columns
    // without a field; fields without a column keep their value.
    void ReadAll(const Type& recordType, const std::function<void*()>& createRow);
    using KeptRow = std::shared_ptr<void>;
    std::vector<KeptRow> ReadAll(const Type& recordType);
    // Each of these is one transaction. Inserted records get their `ID` from the database, unless `keepIds`
    // is set, as for authored tables, which have their own.
    void Insert(const Type& recordType, std::span<void* const> rows, bool keepIds = false);
    void Insert(const Type& recordType, std::span<const KeptRow> rows, bool keepIds = false);
    void Update(const Type& recordType, std::span<void* const> rows);
    void Delete(const Type& recordType, std::span<void* const> rows);
    void DeleteAll(const Type& recordType);

    enum class Change { Insert, Update, Delete, DeleteAll };
    // Writes changed rows, which the game keeps in memory. Within a transaction, writes them at its end.
    // Changes that can't be written stay pending, and each later change tries to write them again.
    void Keep(const Type& recordType, Change change, std::span<const KeptRow> rows);

    void Run(const std::string& sql); // `sql` must not contain any data

    bool IsIntact(); // checks the whole file; false if any part is damaged, used or not

    bool CanSave();     // tries to write; false if the disk is full, for example
    void FlushToDisk(); // flushes all changes and waits; else they are flushed within a second

    // Runs `work` and writes all its changes to the file or, if it throws, none of them.
    void Transaction(const std::function<void()>& work);

  private:
    struct PendingChange {
        const Type* table;
        Change change;
        KeptRow row;
    };
    void AddPendingChange(PendingChange newChange);
    void WritePendingChanges();
    std::set<std::string> ColumnsInFile(const Type& recordType); // empty if there is no such table
    void WriteRows(std::span<void* const> rows, const std::function<void(void*)>& writeRow);

    sqlite3_stmt* PrepareStatement(const std::string& sql); // cached
    void RunStatement(sqlite3_stmt* statement);
    void ForEachResult(sqlite3_stmt* statement, const std::function<void(sqlite3_stmt*)>& onRow);
    void CloseConnection();
    [[noreturn]] void ThrowError(const std::string& problem);

    std::string path_;
    Mode mode_;
    sqlite3* connection_ = nullptr;
    std::unique_ptr<Checkpointer> checkpointer_;
    std::unordered_map<std::string, sqlite3_stmt*> statementsBySql_;
    bool isInTransaction_ = false;
    std::vector<PendingChange> pendingChanges_; // changes that aren't in the file yet
};

} // namespace game
