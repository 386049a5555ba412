#include "game/data/config/GeneralTables.h"

namespace game {

LevelData LevelData::operator*(float factor) const {
    LevelData scaledLevel;
    scaledLevel.level = level;
    scaledLevel.maxExp = static_cast<int32_t>(static_cast<float>(maxExp) * factor);
    return scaledLevel;
}

BuffData BuffData::GetDefault(std::string_view buffID, float duration, BuffType type, int maxLayCount) {
    BuffData buff;
    buff.buffID = buffID;
    buff.duation = duration;
    buff.type = static_cast<int32_t>(type);
    buff.maxLayCount = maxLayCount;
    return buff;
}

} // namespace game
