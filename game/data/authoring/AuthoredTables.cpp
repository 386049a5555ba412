#include "game/data/authoring/AuthoredTables.h"

#include <charconv>
#include <filesystem>

#include "game/data/Database.h"
#include "game/data/authoring/Csv.h"

namespace game {

namespace {

using Kind = engine::Type::Kind;

template <class N>
bool Number(const std::string& cell, N& number) {
    auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), number);
    return error == std::errc() && end == cell.data() + cell.size() && !cell.empty();
}

bool ReadCell(const std::string& cell, const engine::Field& field, void* row) {
    void* place = field.In(row);
    switch (field.type->kind) {
    case Kind::Text:
        if (!cell.empty()) *static_cast<SqlText*>(place) = cell;
        return true;
    case Kind::Bool: *static_cast<bool*>(place) = cell == "1"; return cell == "0" || cell == "1";
    case Kind::Single: return Number(cell, *static_cast<float*>(place));
    case Kind::Written: return field.type->text->parse(place, cell);
    default:
        int64_t number = 0;
        if (!Number(cell, number)) return false;
        field.type->SetInteger(place, number);
        return field.type->Integer(place) == number;
    }
}

template <class T>
std::vector<T> ReadTable(const std::string& file, std::vector<TableFault>& faults) {
    std::vector<T> rows;
    Csv csv;
    try {
        csv = Csv::Read(file);
    } catch (const std::runtime_error& error) {
        faults.push_back({file, 0, error.what()});
        return rows;
    }
    const auto& fields = engine::RecordOf<T>().fields;
    for (size_t i = 0; i < std::max(fields.size(), csv.columns.size()); ++i) {
        std::string has = i < csv.columns.size() ? csv.columns[i] : "none",
                    needs = i < fields.size() ? fields[i].name : "none";
        if (has == needs) continue;
        faults.push_back(
            {file, 1, "column " + std::to_string(i + 1) + " is " + has + ", the game reads " + needs});
        return rows;
    }
    for (const auto& cells : csv.rows) {
        int line = static_cast<int>(rows.size()) + 2;
        T& row = rows.emplace_back();
        for (size_t i = 0; i < fields.size(); ++i)
            if (!ReadCell(cells[i], fields[i], &row))
                faults.push_back({file, line, fields[i].name + " can't be \"" + cells[i] + "\""});
        if (rows.size() > 1 && row.ID <= rows[rows.size() - 2].ID)
            faults.push_back({file, line, "ID " + std::to_string(row.ID) + " doesn't rise"});
    }
    return rows;
}

} // namespace

AuthoredTables::AuthoredTables(const std::string& folder, std::vector<TableFault>& faults) : folder_(folder) {
    ConfigTables::ForEach(
        [&]<class T>() { std::get<std::vector<T>>(tables_) = ReadTable<T>(FileOf<T>(), faults); });
}

void AuthoredTables::WriteDatabase(const std::string& path, const std::string& password) {
    std::filesystem::remove(path);
    Database database(path, password, Database::Mode::Build);
    database.Transaction([&] {
        ConfigTables::ForEach([&]<class T>() {
            std::vector<void*> rows;
            for (T& row : std::get<std::vector<T>>(tables_)) rows.push_back(&row);
            database.CreateTable(engine::TypeOf<T>());
            database.Insert(engine::TypeOf<T>(), rows, true);
        });
    });
}

} // namespace game
