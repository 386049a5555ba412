#include "game/duel/robot/AIRobotData.h"

#include "game/resources/ResMgr.h"

namespace game {

REGISTER_DATA(AIRobotData)

AIRobotData AIRobotData::Load() {
    const std::string path = "Hunt/AIRobotData";
    if (!Assets::Exists("Assets/HotRes/" + path)) return {};
    auto file = AssetKit::ResMgr::Instance().LoadAssets<AIRobotData>(path);
    return file ? *file : AIRobotData();
}

} // namespace game
