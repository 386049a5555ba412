#include "game/spare/battle/BRIndex.h"

#include <stdexcept>

#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "game/core/Common.h"

namespace game {

BRIndex BRIndex::Read(std::string_view json) {
    const Json indexJson = ParseJson(json);
    BRIndex index;
    try {
        for (const auto& [firstKey, secondLevels] : indexJson.at("Levels").items())
            for (const auto& [secondKey, thirdLevels] : secondLevels.items())
                for (const auto& [thirdKey, turnRecords] : thirdLevels.items())
                    for (const Json& turnRecord : turnRecords)
                        JsonReader().Read(
                            turnRecord, TypeOf<BRIndexLevel>(),
                            &index.Levels[std::stoi(firstKey)][std::stoi(secondKey)][std::stoi(thirdKey)]
                                 .emplace_back());
        for (const auto& [path, number] : indexJson.at("MappingTable").items())
            index.MappingTable[path] = number.get<int>();
    } catch (const std::exception& error) { // the JSON library's own type, e.g. for a missing key
        throw std::runtime_error(error.what());
    }
    return index;
}

} // namespace game
