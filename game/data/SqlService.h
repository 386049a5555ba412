// Gives access to one table: `DataMgr::Instance().GetSqlService<PlayerData>()`.
//
// All rows are read once and kept in memory, where queries find them. A change is in the file when the call
// returns. If the disk is full, the player is told, and the change is written with the next one. Rows are
// shared: a deleted row stays valid for code that still holds it.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"
#include "game/core/GameDebug.h"
#include "game/data/Database.h"
#include "game/data/SqlData.h"
#include "game/data/SqlValue.h"

namespace game {

class ISqlService;
// Returns the database to write a table's changes to, or null if nothing may be written; logs the reason.
using SqlWriter = std::function<Database*(const ISqlService& table)>;

// The part that doesn't depend on the type of the rows. It isn't a template because there are seventy tables
// to compile.
class ISqlService {
  public:
    virtual ~ISqlService() = default;
    virtual int GetTableLength() const = 0;
    void InsertDefaults(); // inserts what a new player starts with; the configuration has no default rows
    void DeleteAll();

    const std::string& tableName() const { return recordType_.name; }
    const std::string& DbName() const { return databaseFileName_; }

  protected:
    using KeptRows = std::vector<Database::KeptRow>;
    ISqlService(const Type& recordType, const Database& database, SqlWriter findDatabase);

    // Reads the table. If it is missing, creates it with its default rows, unless the database is read-only.
    void OpenTable(Database& database);
    void ReadAll(Database& database);

    virtual KeptRows DefaultRows() const = 0;
    virtual bool AppendIfValid(const Database::KeptRow& row) = 0; // returns false if the row is invalid
    virtual void ClearRows() = 0;

    // Sets the named columns in all these rows, then writes them. Throws before it changes anything.
    void AssignColumns(std::span<const Database::KeptRow> rows, std::span<const std::string> columns,
                       std::span<const SqlValue> values);
    void WriteChange(Database::Change change, std::span<const Database::KeptRow> rows) const {
        if (Database* database = findWritableDatabase_(*this)) database->Keep(recordType_, change, rows);
    }

    const Type& recordType_;

  private:
    std::string databaseFileName_;
    SqlWriter findWritableDatabase_;
};

template <class T>
class SqlService : public ISqlService {
  public:
    using Row = std::shared_ptr<T>;
    using Predicate = std::function<bool(const T&)>; // an empty one matches every row

    SqlService(Database& database, SqlWriter findDatabase)
        : ISqlService(TypeOf<T>(), database, std::move(findDatabase)) {
        OpenTable(database);
    }

    // ---- Queries ----

    // Returns the first row that matches, or null. `Where()` returns the row of a one-row table.
    Row Where(const Predicate& predicate = nullptr) const {
        for (const Row& row : rows_)
            if (!predicate || predicate(*row)) return row;
        return nullptr;
    }
    Row FirstOrDefault(const Predicate& predicate) const { return Where(predicate); }
    std::vector<Row> WhereList(const Predicate& predicate) const {
        std::vector<Row> matches;
        for (const Row& row : rows_)
            if (!predicate || predicate(*row)) matches.push_back(row);
        return matches;
    }
    // Returns the first row that matches and those after it, whether they match or not: at most `count` in
    // all.
    std::vector<Row> WhereList(const Predicate& predicate, int count) const {
        auto first = std::find(rows_.begin(), rows_.end(), Where(predicate));
        return {first, first + std::min<std::ptrdiff_t>(count, rows_.end() - first)};
    }
    // Return the table's own list. New rows may be added to it before they are passed to `InsertAll`.
    std::vector<Row>& WhereList(std::nullptr_t = nullptr) { return rows_; }
    std::vector<Row>& tableList() { return rows_; }
    int GetTableLength() const override { return static_cast<int>(rows_.size()); }

    // ---- Changes ----

    Row Insert(T value) { return Insert(std::make_shared<T>(std::move(value))); }
    Row Insert(Row row) { // sets the row's ID
        GameDebug::Log("DbName = " + DbName());
        InsertAll({row});
        return row;
    }
    void InsertAll(const std::vector<Row>& rows) {
        for (const Row& row : rows)
            if (std::find(rows_.begin(), rows_.end(), row) == rows_.end()) rows_.push_back(row);
        WriteChange(Database::Change::Insert, ToKeptRows(rows));
    }

    // Saves a row that was changed in place.
    void Update(const Row& row) { WriteChange(Database::Change::Update, ToKeptRows({row})); }
    // Sets one column of the first row that matches. If there is no such column, or the value doesn't fit its
    // type, throws and changes nothing.
    void Update(const Predicate& predicate, const std::string& column, const SqlValue& value) {
        GameDebug::Log("写入数据库");
        if (Row row = Where(predicate))
            AssignColumns(ToKeptRows({row}), {&column, 1}, {&value, 1});
        else
            GameDebug::LogError("更新表出错");
    }
    // Saves one number or text of a one-row table that was changed in place: `Store(&PlayerData::nickName)`.
    template <class V, class C>
    void Store(V C::* column) {
        const Row row = Where();
        for (const Field& field : RecordOf<T>().fields)
            if (row && field.In(row.get()) == &(row.get()->*column))
                return Update(nullptr, field.name, row.get()->*column);
        GameDebug::LogError("更新表出错");
    }
    // Sets these columns of every row that matches, in one transaction.
    void UpdateAll(const Predicate& predicate, const std::vector<std::string>& columns,
                   const std::vector<SqlValue>& values) {
        AssignColumns(ToKeptRows(WhereList(predicate)), columns, values);
    }

    void Delete(const Predicate& predicate) { // deletes the first row that matches
        if (Row row = Where(predicate)) DeleteList({row});
    }
    void DeleteList(std::vector<Row> rows) { // a copy, because it may be the table's own list
        for (const Row& row : rows) std::erase(rows_, row);
        WriteChange(Database::Change::Delete, ToKeptRows(rows));
    }

  private:
    KeptRows DefaultRows() const override {
        KeptRows rows;
        if constexpr (requires { T::DefineDefault(); })
            for (const T& row : T::DefineDefault()) rows.push_back(std::make_shared<T>(row));
        return rows;
    }
    bool AppendIfValid(const Database::KeptRow& row) override {
        const Row typedRow = std::static_pointer_cast<T>(row);
        if (typedRow->IsSound()) rows_.push_back(typedRow);
        return typedRow->IsSound();
    }
    void ClearRows() override { rows_.clear(); }
    static KeptRows ToKeptRows(const std::vector<Row>& rows) { return {rows.begin(), rows.end()}; }

    std::vector<Row> rows_;
};

} // namespace game
