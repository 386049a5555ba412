#include "tools/src/authoring/AuthoredTables.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <filesystem>

#include <fmt/format.h>

#include "game/data/Database.h"
#include "tools/src/authoring/Csv.h"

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

// Of the first column that differs; empty when all are as the game reads them.
std::string ColumnFault(const std::vector<std::string>& columns, const std::vector<engine::Field>& fields) {
    for (size_t i = 0; i < std::max(fields.size(), columns.size()); ++i) {
        std::string has = i < columns.size() ? columns[i] : "none",
                    needs = i < fields.size() ? fields[i].name : "none";
        if (has != needs) return fmt::format("column {} is {}, the game reads {}", i + 1, has, needs);
    }
    return {};
}

template <class T>
std::vector<T> ReadRows(const std::string& file, const Csv& csv, std::vector<TableFault>& faults) {
    const auto& fields = engine::RecordOf<T>().fields;
    std::vector<T> rows;
    for (const auto& cells : csv.rows) {
        int line = static_cast<int>(rows.size()) + 2, before = rows.empty() ? INT_MIN : rows.back().ID;
        T& row = rows.emplace_back();
        for (size_t i = 0; i < fields.size(); ++i)
            if (!ReadCell(cells[i], fields[i], &row))
                faults.push_back({file, line, fmt::format("{} can't be \"{}\"", fields[i].name, cells[i])});
        if (row.ID <= before) faults.push_back({file, line, fmt::format("ID {} doesn't rise", row.ID)});
    }
    return rows;
}

template <class T>
std::vector<T> ReadTable(const std::string& file, std::vector<TableFault>& faults) {
    try {
        const Csv csv = Csv::Read(file);
        std::string fault = ColumnFault(csv.columns, engine::RecordOf<T>().fields);
        if (fault.empty()) return ReadRows<T>(file, csv, faults);
        faults.push_back({file, 1, fault});
    } catch (const CsvError& error) {
        faults.push_back({file, error.line, error.fault});
    }
    return {};
}

} // namespace

AuthoredTables::AuthoredTables(const std::vector<std::string>& contents, std::vector<TableFault>& faults)
    : content_(contents[0]) {
    ConfigTables::ForEach([&]<class T>() {
        auto& rows = std::get<std::vector<T>>(tables_);
        rows = ReadTable<T>(FileOf<T>(), faults);
        for (size_t i = 1; i < contents.size(); ++i) {
            const std::string file = FileIn<T>(contents[i]);
            if (!std::filesystem::exists(file)) continue;
            for (const T& row : ReadTable<T>(file, faults)) {
                auto place = std::lower_bound(rows.begin(), rows.end(), row,
                                              [](const T& a, const T& b) { return a.ID < b.ID; });
                if (place != rows.end() && place->ID == row.ID)
                    faults.push_back({file, 0, fmt::format("ID {} is in the table below", row.ID)});
                else
                    rows.insert(place, row);
            }
        }
    });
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
