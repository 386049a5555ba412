#include "game/world/animals/AIInfo.h"

#include "engine/base/Log.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/world/animals/AIBase.h"

namespace game {

bool AIInfo::ChangeData(const GameData::AIItem& data) {
    static_cast<GameData::AIItem&>(*this) = data;
    const std::string preyID = std::to_string(data.ID);
    auto botProperty = Row<BotProperty>(data.ID);
    if (!IsHuman() && !Row<HuntingPrey>(data.ID)) {
        Log::Error("HuntingPrey has no row " + preyID);
        return false;
    }
    if (!botProperty) {
        Log::Error("BotProperty has no row " + preyID);
        return false;
    }
    if (!Row<AIData>(botProperty->DataID))
        Log::Error("BotProperty " + preyID + ": AIData has no row " + std::to_string(botProperty->DataID));
    return true;
}

std::shared_ptr<AIBase> AIInfo::CreatAI(Ref<SceneObject> parent) const {
    return AIKinds::Make(IsHuman() && type == AISubType::NoneAI ? "Human" : ToText(type), *this, parent);
}

} // namespace game
