// Remembers which tutorials the player has completed. Each one belongs to a node and is known by its
// `teachID`. `Older::GameNodeEvent` is a node in the level format from before `LevelInfo`.
#pragma once

#include <string>

#include "engine/services/Preferences.h"
#include "game/data/levels/LevelInfo.h"
#include "game/spare/world/GameLevelInfo.h"

namespace game::NoviceController {

inline std::string GetNewHandRecordKey(const std::string& tutorialID) {
    return "Newhand_" + tutorialID;
}
inline bool IsPass(const std::string& tutorialID) {
    return Preferences().Has(GetNewHandRecordKey(tutorialID));
}
inline bool IsPass(const Older::GameNodeEvent& node) {
    return IsPass(node.m_data.teachID);
}
inline void Play(const std::string& tutorialID) { // remembers it as completed; shows nothing
    Preferences().SetText(GetNewHandRecordKey(tutorialID), "");
}

} // namespace game::NoviceController
