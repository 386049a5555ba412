#include "game/data/SqlService.h"

#include <filesystem>
#include <stdexcept>

#include "engine/base/Log.h"

namespace game {

ISqlService::ISqlService(const Type& recordType, const Database& database, SqlWriter findDatabase)
    : recordType_(recordType), databaseFileName_(std::filesystem::path(database.Path()).filename()),
      findWritableDatabase_(std::move(findDatabase)) {}

void ISqlService::OpenTable(Database& database) {
    if (!database.IsReadOnly())
        database.Transaction([&] {
            if (database.CreateTable(recordType_)) database.Insert(recordType_, DefaultRows());
        });
    ReadAll(database);
}

void ISqlService::ReadAll(Database& database) {
    for (const Database::KeptRow& row : database.ReadAll(recordType_))
        if (!AppendIfValid(row))
            Log::Error(tableName() + " has an invalid row, which is skipped: " +
                       std::to_string(static_cast<const SqlData*>(row.get())->ID));
}

void ISqlService::InsertDefaults() {
    const KeptRows rows = DefaultRows();
    for (const Database::KeptRow& row : rows) AppendIfValid(row);
    WriteChange(Database::Change::Insert, rows);
}

void ISqlService::DeleteAll() {
    ClearRows();
    const Database::KeptRow emptyRow;
    WriteChange(Database::Change::DeleteAll, {&emptyRow, 1});
}

void ISqlService::AssignColumns(std::span<const Database::KeptRow> rows, std::span<const std::string> columns,
                                std::span<const SqlValue> values) {
    if (columns.size() != values.size())
        throw std::invalid_argument(tableName() + ": the numbers of columns and values differ");
    std::vector<const Field*> fields;
    std::shared_ptr<void> testRow = recordType_.make(); // tries all values before any row is changed
    for (size_t i = 0; i < columns.size(); ++i) {
        const Field* field = recordType_.record().FindField(columns[i]);
        if (!field) throw std::invalid_argument(tableName() + " has no column " + columns[i]);
        if (!values[i].StoreIn(*field->type, field->In(testRow.get())))
            throw std::invalid_argument(tableName() + "." + columns[i] + " is a " + field->type->name +
                                        " and can't take this value");
        fields.push_back(field);
    }
    for (const Database::KeptRow& row : rows)
        for (size_t i = 0; i < fields.size(); ++i)
            values[i].StoreIn(*fields[i]->type, fields[i]->In(row.get()));
    WriteChange(Database::Change::Update, rows);
}

} // namespace game
