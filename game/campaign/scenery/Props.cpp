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
    auto found = propsByID_.find(ID);
    return found == propsByID_.end() ? nullptr : found->second.get();
}

void Props::Change(const Older::PropsInfoItem& propEntry) {
    std::unique_ptr<PropsModel>& prop = propsByID_[propEntry.ID];
    if (!prop) prop = std::make_unique<PropsModel>(propEntry.ID);
    prop->ChangeInfo(propEntry, ScenePlaces::propsTransform());
}

void Props::Clear() {
    for (const auto& [ID, prop] : std::exchange(propsByID_, {})) prop->UnloadView();
}

void Props::StartBattle(const LevelInfo& level) {
    const std::string path = FormatText("Hunt/leveldata/{0}.json", level.ID);
    auto file = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(path);
    LevelProps levelProps;
    if (file)
        for (const std::string& error : FromJson(file->text, levelProps, false))
            Log::Error(path + ":" + error);
    propEntriesByNode_.clear();
    for (const NodeProps& node : levelProps.nodeInfos) {
        propEntriesByNode_.emplace_back();
        for (const Older::GamePropsData_1& propEntry : node.propsInfo.propsData)
            propEntriesByNode_.back().emplace_back(propEntry);
    }
}

void Props::OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) {
    const auto nodeIndex = static_cast<size_t>(node.nodeID);
    // A battle that starts at a later node also needs the props from the nodes before.
    for (size_t i = previousNode ? nodeIndex : 0; i <= nodeIndex && i < propEntriesByNode_.size(); ++i)
        for (const Older::PropsInfoItem& propEntry : propEntriesByNode_[i]) Change(propEntry);
}

} // namespace game
