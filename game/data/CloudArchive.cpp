#include "game/data/CloudArchive.h"

#include <cmath>
#include <utility>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/base/Utf8.h"
#include "engine/reflect/Json.h"
#include "game/core/GameDebug.h"
#include "game/data/player/BalanceTable.h"
#include "game/data/player/PlayerTables.h"

namespace game {

namespace {

using Json = nlohmann::json;
using Kind = Type::Kind;

// These tables are only written to the archive if they have rows. So the archives of most players are the
// same as before these tables existed.
using OptionalTables = TableList<Balance, DeliveredOrder>;

void AppendQuoted(std::string& out, std::string_view text) {
    out += '"';
    for (char32_t c : FromUtf8(text)) {
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\b': out += "\\b"; break;
        case '\f': out += "\\f"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        default:
            if (c >= 0x20 && c <= 0x7e)
                out += static_cast<char>(c);
            else if (c < 0x10000)
                out += fmt::format("\\u{:04X}", static_cast<uint32_t>(c));
            else
                out += fmt::format("\\u{:04X}\\u{:04X}", 0xd7c0 + (c >> 10), 0xdc00 + (c & 0x3ff));
        }
    }
    out += '"';
}

void WriteValue(std::string& out, const Field& field, const void* row) {
    const void* value = field.In(row);
    switch (field.type->kind) {
    case Kind::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; break;
    case Kind::Single: out += fmt::format("{}", *static_cast<const float*>(value)); break;
    case Kind::Double: {
        std::string digits = fmt::format("{}", *static_cast<const double*>(value));
        out += digits.find_first_of(".e") == std::string::npos ? digits + ".0" : digits;
        break;
    }
    case Kind::Text:
        if (const auto& text = *static_cast<const SqlText*>(value); text.IsNull())
            out += "null";
        else
            AppendQuoted(out, text);
        break;
    default: out += std::to_string(field.type->Integer(value)); break;
    }
}

void WriteRow(std::string& out, const Type& recordType, const void* row) {
    char separator = '{';
    for (const Field& field : recordType.record().fields) {
        out += separator;
        AppendQuoted(out, field.name);
        out += ':';
        WriteValue(out, field, row);
        separator = ',';
    }
    out += '}';
}

std::string TableText(const Type& recordType, const std::vector<Database::KeptRow>& rows) {
    std::string text = "{\"" + recordType.name + "\":[";
    for (const auto& row : rows) {
        if (row != rows.front()) text += ',';
        WriteRow(text, recordType, row.get());
    }
    return text + "]}";
}

// Returns false if the value has the wrong type or doesn't fit the column.
bool StoreIfValid(const Json& value, const Field& field, void* row) {
    void* target = field.In(row);
    switch (field.type->kind) {
    case Kind::Bool:
        if (value.is_boolean()) *static_cast<bool*>(target) = value.get<bool>();
        return value.is_boolean();
    case Kind::Single:
        if (!value.is_number() || !std::isfinite(value.get<float>())) return false; // such as 1e39
        *static_cast<float*>(target) = value.get<float>();
        return true;
    case Kind::Double:
        if (value.is_number()) *static_cast<double*>(target) = value.get<double>();
        return value.is_number();
    case Kind::Text:
        if (value.is_string()) *static_cast<SqlText*>(target) = value.get<std::string>();
        return value.is_string() || value.is_null();
    default:
        if (!value.is_number_integer()) return false;
        if (value.is_number_unsigned() && !std::in_range<int64_t>(value.get<uint64_t>())) return false;
        field.type->SetInteger(target, value.get<int64_t>());
        return field.type->Integer(target) == value.get<int64_t>(); // false if it doesn't fit the column
    }
}

const Json& RequiredMember(const Json& object, const std::string& name) {
    if (!object.is_object() || !object.contains(name)) throw std::runtime_error(name + " is missing");
    return object.at(name);
}

// Ignores members without a column. Columns without a member keep their default.
std::shared_ptr<void> ReadRow(const Json& rowJson, const Type& recordType) {
    if (!rowJson.is_object()) throw std::runtime_error(recordType.name + " has a row that isn't an object");
    std::shared_ptr<void> row = recordType.make();
    for (const auto& [name, value] : rowJson.items())
        if (const Field* field = recordType.record().FindField(name);
            field && !StoreIfValid(value, *field, row.get()))
            throw std::runtime_error(recordType.name + "." + name + " can't be " + value.dump());
    return row;
}

} // namespace

std::vector<std::shared_ptr<void>> CloudArchive::ReadRows(const std::string& text, const Type& recordType) {
    const Json tableJson = ParseJson(text);
    const Json& rowList = RequiredMember(tableJson, recordType.name);
    if (!rowList.is_array()) throw std::runtime_error(recordType.name + " has no list of rows");
    std::vector<std::shared_ptr<void>> rows;
    for (const Json& rowJson : rowList) rows.push_back(ReadRow(rowJson, recordType));
    return rows;
}

// Searches for the name with its quotes, because "HunterPlayerData" contains "PlayerData".
const std::string* CloudArchive::FindTableText(const Type& recordType,
                                               const std::vector<std::string>& tableTexts) {
    for (const std::string& text : tableTexts)
        if (text.find('"' + recordType.name + '"') != std::string::npos) {
            GameDebug::Log("写入的玩家数据" + text);
            return &text;
        }
    return nullptr;
}

std::string CloudArchive::Write(Database& database, const PlayerEdit& editPlayerRow) {
    std::string archive;
    auto addTable = [&](const Type& recordType, const std::vector<Database::KeptRow>& rows) {
        archive += archive.empty() ? '{' : ',';
        AppendQuoted(archive, recordType.name);
        archive += ':';
        AppendQuoted(archive, TableText(recordType, rows));
    };
    ArchiveTables::ForEach([&]<class T>() {
        const auto rows = database.ReadAll(TypeOf<T>());
        if constexpr (std::is_same_v<T, PlayerData>)
            for (const auto& row : rows)
                if (editPlayerRow) editPlayerRow(*static_cast<PlayerData*>(row.get()));
        addTable(TypeOf<T>(), rows);
    });
    OptionalTables::ForEach([&]<class T>() {
        const Type& recordType = TypeOf<T>();
        if (!HasTable(database, recordType)) return;
        if (const auto rows = database.ReadAll(recordType); !rows.empty()) addTable(recordType, rows);
    });
    // Escapes the separator, which a player's name may contain.
    for (size_t position = 0; (position = archive.find(data_split, position)) != std::string::npos;)
        archive.replace(position, 1, "\\u002A");
    return archive + '}';
}

CloudArchive::CloudArchive(const std::string& text) {
    const Json archive = ParseJson(text);
    auto readTable = [&]<class T>() {
        const Type& recordType = TypeOf<T>();
        const Json& tableText = RequiredMember(archive, recordType.name);
        if (!tableText.is_string()) throw std::runtime_error(recordType.name + " isn't a text");
        tables_.push_back({&recordType, ReadRows(tableText, recordType)});
    };
    ArchiveTables::ForEach(readTable);
    OptionalTables::ForEach([&]<class T>() {
        if (archive.contains(TypeOf<T>().name)) readTable.template operator()<T>();
    });
}

void CloudArchive::Store(Database& database) const {
    database.Transaction([&] {
        for (const Table& table : tables_) {
            database.CreateTable(*table.type);
            database.Insert(*table.type, table.rows);
        }
    });
}

} // namespace game
