#include "game/data/generated/Table.h"

#include <cmath>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace game::Config {

using Json = nlohmann::ordered_json;
using Kind = Type::Kind;

int32_t TypeId(const Type& rowType) {
    uint32_t id = 0;
    for (char letter : rowType.name) id = id * 31 + static_cast<unsigned char>(letter);
    return static_cast<int32_t>(id);
}

std::string RowText(const Type& type, const void* row) {
    std::string text = "{ ";
    for (const Field& field : type.record().fields) {
        const void* value = field.In(row);
        text += field.name + ":";
        if (field.type->kind == Kind::Int32)
            text += std::to_string(field.type->Integer(value));
        else if (field.type->kind == Kind::Text)
            text += *static_cast<const std::string*>(value);
        else
            text += fmt::format("[{}]", fmt::join(*static_cast<const std::vector<std::string>*>(value), ","));
        text += ',';
    }
    return text + '}';
}

std::vector<const Json*> Rows(const Json& fileJson) {
    std::vector<const Json*> rows;
    if (fileJson.is_structured())
        for (const Json& row : fileJson) rows.push_back(&row);
    return rows;
}

namespace {

// Stores the value. Returns what is wrong with it, or an empty string if it was stored.
std::string StoreValue(const Json& value, const Type& type, void* target) {
    switch (type.kind) {
    case Kind::Int32: {
        if (!value.is_number()) return "isn't a number";
        double number = value.get<double>();
        if (!(std::abs(number) < 2147483648.0)) return "is out of range";
        type.SetInteger(target, static_cast<int32_t>(number));
        return {};
    }
    case Kind::Text:
        if (!value.is_string()) return "isn't a text";
        *static_cast<std::string*>(target) = value.get<std::string>();
        return {};
    case Kind::List:
        if (!value.is_array()) return "isn't a list";
        for (const Json& element : value) {
            if (!element.is_string()) return "contains something other than texts";
            static_cast<std::vector<std::string>*>(target)->push_back(element.get<std::string>());
        }
        return {};
    default: throw std::logic_error("generated tables only contain numbers, texts and lists of texts");
    }
}

} // namespace

void ReadRow(const Json& rowJson, const RecordType& type, void* row) {
    for (const Field& field : type.fields) {
        bool isPresent = rowJson.is_object() && rowJson.contains(field.name);
        std::string error =
            isPresent ? StoreValue(rowJson[field.name], *field.type, field.In(row)) : "is missing";
        if (error.empty()) continue;
        std::string rowSuffix =
            rowJson.is_object() && rowJson.contains("ID") ? " of row " + rowJson["ID"].dump() : "";
        throw TableError(field.name + rowSuffix + " " + error);
    }
}

} // namespace game::Config
