#include "engine/assets/DataObject.h"

#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"

namespace engine {

void ReadDataObject(const AssetSource& source, const std::string& className, const RecordType& recordType,
                    void* object, std::vector<std::string>& faults) {
    Json json;
    try {
        json = ParseJson(source.bytes);
    } catch (const std::runtime_error& error) {
        throw AssetError(error.what());
    }
    if (!json.is_object() || json.value("type", Json()) != className)
        throw AssetError("1: needs \"type\": \"" + className + "\"");
    JsonReader reader;
    auto reportFault = [&](const Json& badValue, const std::string& fieldPath, const std::string& message) {
        faults.push_back(source.location + ":" + std::to_string(LineOf(source.bytes, json, badValue)) + ": " +
                         fieldPath + ": " + message);
    };
    reader.onFault = reportFault;
    for (const auto& [name, value] : json.items()) {
        if (name == "type") continue;
        if (const Field* field = recordType.FindField(name))
            reader.Read(value, *field->type, field->In(object), name);
        else
            reportFault(value, name, className + " has no such field");
    }
}

} // namespace engine
