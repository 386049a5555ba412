#include "game/data/generated/Table.h"

#include <cmath>

#include <nlohmann/json.hpp>

namespace game::Config {

using Json = nlohmann::ordered_json;
using Kind = engine::Type::Kind;

std::vector<const Json*> Rows(const Json& root) {
    std::vector<const Json*> rows;
    if (root.is_structured())
        for (const Json& row : root) rows.push_back(&row);
    return rows;
}

void ReadRow(const Json& node, const engine::RecordType& type, void* row) {
    for (const engine::Field& field : type.fields) {
        auto bad = [&](const char* problem) {
            std::string which = node.is_object() && node.contains("ID") ? " of row " + node["ID"].dump() : "";
            throw TableError(field.name + which + " " + problem);
        };
        if (!node.is_object() || !node.contains(field.name)) bad("is missing");
        const Json& value = node[field.name];
        void* place = field.In(row);
        switch (field.type->kind) {
        case Kind::Int32:
            if (!value.is_number()) bad("is no number");
            if (double number = value.get<double>(); std::abs(number) < 2147483648.0)
                field.type->SetInteger(place, static_cast<int32_t>(number));
            else
                bad("is out of range");
            break;
        case Kind::Text:
            if (!value.is_string()) bad("is no text");
            *static_cast<std::string*>(place) = value.get<std::string>();
            break;
        case Kind::List:
            if (!value.is_array()) bad("is no list");
            for (const Json& element : value) {
                if (!element.is_string()) bad("holds something that is no text");
                static_cast<std::vector<std::string>*>(place)->push_back(element.get<std::string>());
            }
            break;
        default: throw std::logic_error("generated tables hold numbers, texts and lists of texts only");
        }
    }
}

} // namespace game::Config
