#include "game/data/SqlService.h"

#include <filesystem>
#include <stdexcept>

#include "engine/base/Log.h"

namespace game {

ISqlService::ISqlService(const Type& type, const Database& database, SqlWriter writer)
    : type_(type), file_(std::filesystem::path(database.Path()).filename()), writer_(std::move(writer)) {}

void ISqlService::Open(Database& database) {
    if (!database.IsReadOnly())
        database.Transaction([&] {
            if (database.CreateTable(type_)) database.Insert(type_, DefaultRows());
        });
    ReadAll(database);
}

void ISqlService::ReadAll(Database& database) {
    for (const Database::KeptRow& row : database.ReadAll(type_))
        if (!Take(row))
            Log::Error(tableName() + " has an invalid row, which is skipped: " +
                       std::to_string(static_cast<const SqlData*>(row.get())->ID));
}

void ISqlService::InsertDefaults() {
    const KeptRows rows = DefaultRows();
    for (const Database::KeptRow& row : rows) Take(row);
    Write(Database::Change::Insert, rows);
}

void ISqlService::DeleteAll() {
    Clear();
    const Database::KeptRow none;
    Write(Database::Change::DeleteAll, {&none, 1});
}

void ISqlService::Assign(std::span<const Database::KeptRow> rows, std::span<const std::string> columns,
                         std::span<const SqlValue> values) {
    if (columns.size() != values.size())
        throw std::invalid_argument(tableName() + ": the numbers of columns and values differ");
    std::vector<const Field*> fields;
    std::shared_ptr<void> trial = type_.make(); // tries all values before any row is changed
    for (size_t i = 0; i < columns.size(); ++i) {
        const Field* field = type_.record().FindField(columns[i]);
        if (!field) throw std::invalid_argument(tableName() + " has no column " + columns[i]);
        if (!values[i].StoreIn(*field->type, field->In(trial.get())))
            throw std::invalid_argument(tableName() + "." + columns[i] + " is a " + field->type->name +
                                        " and can't take this value");
        fields.push_back(field);
    }
    for (const Database::KeptRow& row : rows)
        for (size_t i = 0; i < fields.size(); ++i)
            values[i].StoreIn(*fields[i]->type, fields[i]->In(row.get()));
    Write(Database::Change::Update, rows);
}

} // namespace game
