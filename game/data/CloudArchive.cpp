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

void Quote(std::string& out, std::string_view text) {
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
            Quote(out, text);
        break;
    default: out += std::to_string(field.type->Integer(value)); break;
    }
}

void WriteRow(std::string& out, const Type& table, const void* row) {
    char before = '{';
    for (const Field& field : table.record().fields) {
        out += before;
        Quote(out, field.name);
        out += ':';
        WriteValue(out, field, row);
        before = ',';
    }
    out += '}';
}

std::string TableText(const Type& table, const std::vector<Database::KeptRow>& rows) {
    std::string text = "{\"" + table.name + "\":[";
    for (const auto& row : rows) {
        if (row != rows.front()) text += ',';
        WriteRow(text, table, row.get());
    }
    return text + "]}";
}

// Returns false if the value has the wrong type or doesn't fit the column.
bool ReadValue(const Json& value, const Field& field, void* row) {
    void* place = field.In(row);
    switch (field.type->kind) {
    case Kind::Bool:
        if (value.is_boolean()) *static_cast<bool*>(place) = value.get<bool>();
        return value.is_boolean();
    case Kind::Single:
        if (!value.is_number() || !std::isfinite(value.get<float>())) return false; // such as 1e39
        *static_cast<float*>(place) = value.get<float>();
        return true;
    case Kind::Double:
        if (value.is_number()) *static_cast<double*>(place) = value.get<double>();
        return value.is_number();
    case Kind::Text:
        if (value.is_string()) *static_cast<SqlText*>(place) = value.get<std::string>();
        return value.is_string() || value.is_null();
    default:
        if (!value.is_number_integer()) return false;
        if (value.is_number_unsigned() && !std::in_range<int64_t>(value.get<uint64_t>())) return false;
        field.type->SetInteger(place, value.get<int64_t>());
        return field.type->Integer(place) == value.get<int64_t>(); // false if it doesn't fit the column
    }
}

const Json& Member(const Json& object, const std::string& name) {
    if (!object.is_object() || !object.contains(name)) throw std::runtime_error(name + " is missing");
    return object.at(name);
}

// Ignores members without a column. Columns without a member keep their default.
std::shared_ptr<void> ReadRow(const Json& members, const Type& table) {
    if (!members.is_object()) throw std::runtime_error(table.name + " has a row that isn't an object");
    std::shared_ptr<void> row = table.make();
    for (const auto& [name, value] : members.items())
        if (const Field* field = table.record().FindField(name);
            field && !ReadValue(value, *field, row.get()))
            throw std::runtime_error(table.name + "." + name + " can't be " + value.dump());
    return row;
}

} // namespace

std::vector<std::shared_ptr<void>> CloudArchive::ReadRows(const std::string& text, const Type& table) {
    const Json inner = ParseJson(text);
    const Json& list = Member(inner, table.name);
    if (!list.is_array()) throw std::runtime_error(table.name + " has no list of rows");
    std::vector<std::shared_ptr<void>> rows;
    for (const Json& members : list) rows.push_back(ReadRow(members, table));
    return rows;
}

// Searches for the name with its quotes, because "HunterPlayerData" contains "PlayerData".
const std::string* CloudArchive::FindTableText(const Type& table, const std::vector<std::string>& strs) {
    for (const std::string& text : strs)
        if (text.find('"' + table.name + '"') != std::string::npos) {
            GameDebug::Log("写入的玩家数据" + text);
            return &text;
        }
    return nullptr;
}

std::string CloudArchive::Write(Database& player, const Stamp& stamp) {
    std::string archive;
    auto add = [&](const Type& table, const std::vector<Database::KeptRow>& rows) {
        archive += archive.empty() ? '{' : ',';
        Quote(archive, table.name);
        archive += ':';
        Quote(archive, TableText(table, rows));
    };
    ArchiveTables::ForEach([&]<class T>() {
        const auto rows = player.ReadAll(TypeOf<T>());
        if constexpr (std::is_same_v<T, PlayerData>)
            for (const auto& row : rows)
                if (stamp) stamp(*static_cast<PlayerData*>(row.get()));
        add(TypeOf<T>(), rows);
    });
    OptionalTables::ForEach([&]<class T>() {
        const Type& table = TypeOf<T>();
        if (!HasTable(player, table)) return;
        if (const auto rows = player.ReadAll(table); !rows.empty()) add(table, rows);
    });
    // Escapes the separator, which a player's name may contain.
    for (size_t at = 0; (at = archive.find(data_split, at)) != std::string::npos;)
        archive.replace(at, 1, "\\u002A");
    return archive + '}';
}

CloudArchive::CloudArchive(const std::string& text) {
    const Json archive = ParseJson(text);
    auto read = [&]<class T>() {
        const Type& table = TypeOf<T>();
        const Json& text = Member(archive, table.name);
        if (!text.is_string()) throw std::runtime_error(table.name + " isn't a text");
        tables_.push_back({&table, ReadRows(text, table)});
    };
    ArchiveTables::ForEach(read);
    OptionalTables::ForEach([&]<class T>() {
        if (archive.contains(TypeOf<T>().name)) read.template operator()<T>();
    });
}

void CloudArchive::Store(Database& player) const {
    player.Transaction([&] {
        for (const Table& table : tables_) {
            player.CreateTable(*table.type);
            player.Insert(*table.type, table.rows);
        }
    });
}

} // namespace game
