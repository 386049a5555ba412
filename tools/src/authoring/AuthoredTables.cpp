#include "tools/src/authoring/AuthoredTables.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <filesystem>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <type_traits>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "game/data/Database.h"
#include "tools/src/authoring/AnimalRows.h"
#include "tools/src/authoring/Csv.h"
#include "tools/src/authoring/Defaults.h"
#include "tools/src/authoring/Levels.h"

namespace game {

namespace {

using Kind = Type::Kind;

template <class N>
bool ParseNumber(const std::string& cell, N& number) {
    auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), number);
    return error == std::errc() && end == cell.data() + cell.size() && !cell.empty();
}

bool ReadCell(const std::string& cell, const Field& field, void* row) {
    void* fieldValue = field.In(row);
    switch (field.type->kind) {
    case Kind::Text:
        if (!cell.empty()) *static_cast<SqlText*>(fieldValue) = cell;
        return true;
    case Kind::Bool: *static_cast<bool*>(fieldValue) = cell == "1"; return cell == "0" || cell == "1";
    case Kind::Single: return ParseNumber(cell, *static_cast<float*>(fieldValue));
    case Kind::Written: return field.type->text->parse(fieldValue, cell);
    default:
        int64_t number = 0;
        if (!ParseNumber(cell, number)) return false;
        field.type->SetInteger(fieldValue, number);
        return field.type->Integer(fieldValue) == number;
    }
}

// Returns the index of each field's column in the table's file. -1 = no column; the field has a default.
std::vector<int> ColumnsOfFields(const std::string& tableName, const Csv& csv,
                                 const std::vector<Field>& fields, const Defaults& defaults) {
    for (const std::string& column : csv.columns)
        if (std::ranges::count(csv.columns, column) > 1 ||
            std::ranges::find(fields, column, &Field::name) == fields.end())
            throw std::runtime_error(
                fmt::format("column {} is there twice, or the game doesn't read it", column));
    std::vector<int> columnIndices;
    for (const Field& field : fields) {
        const auto found = std::ranges::find(csv.columns, field.name);
        columnIndices.push_back(found == csv.columns.end() ? -1
                                                           : static_cast<int>(found - csv.columns.begin()));
        if (columnIndices.back() < 0 && !defaults.Has(tableName, field.name))
            throw std::runtime_error(
                fmt::format("column {} is missing, and {} has no default for it", field.name, defaults.file));
    }
    if (columnIndices[0] != 0) throw std::runtime_error("the first column must be ID");
    return columnIndices;
}

// `addRow` appends a row of this type and returns it.
void ReadRows(const std::string& file, const Type& rowType, const std::function<void*()>& addRow,
              Defaults& defaults, std::vector<TableFault>& faults) {
    const auto& fields = rowType.record().fields;
    try {
        const Csv csv = Csv::Read(file);
        const std::vector<int> columnIndices = ColumnsOfFields(rowType.name, csv, fields, defaults);
        int lineNumber = 1;
        long long previousID = LLONG_MIN;
        for (const auto& cells : csv.rows) {
            ++lineNumber;
            void* row = addRow();
            for (size_t i = 0; i < fields.size(); ++i) {
                const std::string cell = columnIndices[i] < 0
                                             ? defaults.Of(rowType.name, fields[i].name, cells, csv.columns)
                                             : cells[static_cast<size_t>(columnIndices[i])];
                if (!ReadCell(cell, fields[i], row))
                    faults.push_back(
                        {file, lineNumber, fmt::format("{} can't be \"{}\"", fields[i].name, cell)});
            }
            const long long id = fields[0].type->Integer(fields[0].In(row));
            if (id <= previousID)
                faults.push_back({file, lineNumber, fmt::format("ID {} must be above the one before", id)});
            previousID = id;
        }
    } catch (const CsvError& error) {
        faults.push_back({file, error.line, error.fault});
    } catch (const std::runtime_error& error) {
        faults.push_back({file, 1, error.what()});
    }
}

template <class T>
std::vector<T> ReadTable(const std::string& file, Defaults& defaults, std::vector<TableFault>& faults) {
    std::vector<T> rows;
    ReadRows(file, TypeOf<T>(), [&] { return &rows.emplace_back(); }, defaults, faults);
    return rows;
}

void WriteTable(Database& database, const Type& rowType, const std::multimap<int, void*>& rowsByID) {
    std::vector<void*> sortedRows;
    for (const auto& [id, row] : rowsByID) sortedRows.push_back(row);
    database.CreateTable(rowType);
    database.Insert(rowType, sortedRows, true);
}

// Tables that `AnimalRows.h` makes completely. They have no file in content/.
template <class T>
constexpr bool kIsGenerated = std::is_same_v<T, HunterAnimation> || std::is_same_v<T, BotProperty>;

template <class T>
bool HasRow(const std::vector<T>& rows, int id) {
    return std::ranges::find(rows, id, &T::ID) != rows.end();
}

} // namespace

AuthoredTables::AuthoredTables(const std::vector<std::string>& contentFolders,
                               std::vector<TableFault>& faults)
    : contentFolder_(contentFolders[0]) {
    try {
        Defaults defaults(contentFolder_);
        ConfigTables::ForEach([&]<class T>() {
            if constexpr (!kIsGenerated<T>) Rows<T>() = ReadTable<T>(FileOf<T>(), defaults, faults);
        });
        for (int lineNumber : defaults.Unused())
            faults.push_back({defaults.file, lineNumber,
                              "no row uses this default: its table has the column, or no such ID"});
        AddGeneratedRows();
        for (size_t i = 1; i < contentFolders.size(); ++i)
            ConfigTables::ForEach([&]<class T>() {
                const std::string file = TableFileIn<T>(contentFolders[i]);
                if (!std::filesystem::exists(file)) return;
                for (const T& row : ReadTable<T>(file, defaults, faults))
                    if (HasRow(Of<T>(), row.ID))
                        faults.push_back(
                            {file, 0, fmt::format("ID {} is already in {}", row.ID, FileOf<T>())});
                    else
                        Rows<T>().push_back(row);
            });
    } catch (const CsvError& error) {
        faults.push_back({error.file, error.line, error.fault});
    }
}

void AuthoredTables::AddGeneratedRows() {
    std::map<int, AnimalModel> modelsByPrey;
    for (const HuntingPrey& prey : Of<HuntingPrey>()) {
        const AnimalModel& model = modelsByPrey[prey.ID] = AnimalModel::Of(contentFolder_, prey);
        std::ranges::move(ReactionsOf(prey, model), std::back_inserter(Rows<HunterAnimation>()));
        Rows<BotProperty>().push_back(BotPropertyOf(prey));
    }
    std::map<std::string, std::set<int>> preyIDsByMission;
    for (const PlannedAnimal& animal : ReadPlannedAnimals(contentFolder_)) {
        preyIDsByMission[std::to_string(animal.mission)].insert(animal.prey);
        for (int route : {animal.route, animal.otherRoute}) {
            if (route == 0 || HasRow(Of<HuntingPath>(), route)) continue;
            Rows<HuntingPath>().push_back(ZoomRangeOf(animal, modelsByPrey[animal.prey]));
            Rows<HuntingPath>().back().ID = route;
        }
    }
    for (HuntingGround& ground : Rows<HuntingGround>()) {
        std::set<int> preyIDs;
        for (std::string_view mission : Util::Split(ground.ConnectLevel, '|'))
            preyIDs.merge(std::set(preyIDsByMission[std::string(mission)]));
        ground.HuntingPrey = fmt::format("{}", fmt::join(preyIDs, "|"));
    }
}

void AuthoredTables::WriteDatabase(const std::string& path, const std::string& password) {
    std::filesystem::remove(path);
    Database database(path, password, Database::Mode::Build);
    database.Transaction([&] {
        ConfigTables::ForEach([&]<class T>() {
            std::multimap<int, void*> rows; // sorted by ID; added rows are at the end of `Rows`
            for (T& row : Rows<T>()) rows.emplace(row.ID, &row);
            WriteTable(database, TypeOf<T>(), rows);
        });
    });
}

} // namespace game
