// Remembers which tutorials the player has completed. Each one belongs to a node and is known by its
// `teachID`. `Older::GameNodeEvent` is a node in the level format from before `LevelInfo`.
#pragma once

#include <string>

#include "engine/services/Preferences.h"
#include "game/data/levels/LevelInfo.h"
#include "game/spare/world/GameLevelInfo.h"

namespace game::NoviceController {

inline std::string GetNewHandRecordKey(const std::string& id) {
    return "Newhand_" + id;
}
inline bool IsPass(const std::string& id) {
    return Preferences().Has(GetNewHandRecordKey(id));
}
inline bool IsPass(const Older::GameNodeEvent& node) {
    return IsPass(node.m_data.teachID);
}
inline void Play(const std::string& id) {
    Preferences().SetText(GetNewHandRecordKey(id), "");
}

} // namespace game::NoviceController
