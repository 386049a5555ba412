// Lists the animation clips of the game's tables, as choices for the author of a `PointEvent` or an
// `NPCReciver`.
#pragma once

#include <string>
#include <vector>

#include "game/data/DataMgr.h"
#include "game/data/generated/Tables.h"
#include "game/data/levels/LevelInfo.h"

namespace game::AnimChoices {

struct Choice {
    std::string name, clip; // shown to the author, and written to the level
};
using Choices = std::vector<Choice>;

template <class RowFilter>
Choices ChoicesWhere(const RowFilter& isIncluded) {
    Choices choices;
    for (const auto& row : DataMgr::Instance().LevelTables->TbAnimationData.DataList())
        if (isIncluded(*row)) choices.push_back({row->AnimationName, row->Animation});
    return choices;
}

inline Texts StandbyTypes() { // for `PointEvent::AnimType`
    Texts types;
    for (const auto& row : DataMgr::Instance().LevelTables->TbIdleAnimationData.DataList())
        types.push_back(row->StandbyAnimation);
    return types;
}
inline Choices Standby(const std::string& type) {
    return ChoicesWhere([&](const auto& row) { return !type.empty() && row.AnimationType == type; });
}
inline Choices Idle() {
    return ChoicesWhere([](const auto& row) { return row.AnimationBelong == "待机"; });
}
inline Choices Patrol() {
    return ChoicesWhere([](const auto& row) { return row.AnimationBelong == "巡逻"; });
}

} // namespace game::AnimChoices
