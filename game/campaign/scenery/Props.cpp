#include "game/campaign/scenery/Props.h"

#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "game/campaign/levels/ScenePlaces.h"
#include "game/core/FormatText.h"
#include "game/data/levels/LevelInfo.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

// The part of a level file that matters here.
struct NodeProps {
    Older::GamePropsData propsInfo;
    REFLECT(NodeProps, void, propsInfo)
};
struct LevelProps {
    std::vector<NodeProps> nodeInfos;
    REFLECT(LevelProps, void, nodeInfos)
};

} // namespace

Ref<PropsModel> Props::Get(int ID) const {
    auto found = props_.find(ID);
    return found == props_.end() ? nullptr : found->second.get();
}

void Props::Change(const Older::PropsInfoItem& info) {
    std::unique_ptr<PropsModel>& prop = props_[info.ID];
    if (!prop) prop = std::make_unique<PropsModel>(info.ID);
    prop->ChangeInfo(info, ScenePlaces::propsTransform());
}

void Props::Clear() {
    for (const auto& [ID, prop] : std::exchange(props_, {})) prop->UnloadView();
}

void Props::StartBattle(const LevelInfo& level) {
    const std::string path = FormatText("Hunt/leveldata/{0}.json", level.ID);
    auto file = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(path);
    LevelProps all;
    if (file)
        for (const std::string& fault : FromJson(file->text, all, false)) Log::Error(path + ":" + fault);
    nodes_.clear();
    for (const NodeProps& node : all.nodeInfos) {
        nodes_.emplace_back();
        for (const Older::GamePropsData_1& prop : node.propsInfo.propsData) nodes_.back().emplace_back(prop);
    }
}

void Props::OnNextEvent(const NodeInfo* last, const NodeInfo& node) {
    const auto now = static_cast<size_t>(node.nodeID);
    // A battle that starts at a later node also needs the props from the nodes before.
    for (size_t i = last ? now : 0; i <= now && i < nodes_.size(); ++i)
        for (const Older::PropsInfoItem& prop : nodes_[i]) Change(prop);
}

} // namespace game
