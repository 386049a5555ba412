#include "game/player/RoleSystem.h"

#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/resources/ResMgr.h"

namespace game {

constexpr const char* kRoleTemplate = "Role/DefaultRole"; // used for every row of the table

RoleInfo::RoleInfo(const RoleData& row) : roleID(row.roleID) {
    AssetKit::ResMgr::Instance().PreloadPrefab<ObjectTree>(
        kRoleTemplate, [this, self = Ref<RoleInfo>(this)](std::shared_ptr<ObjectTree> tree) {
            if (self) roleTemplate_ = std::move(tree);
        });
}

void RoleInfo::LoadPVPPrefab(const std::string& name,
                             std::function<void(std::shared_ptr<ObjectTree>)> onLoaded) {
    AssetKit::ResMgr::Instance().PreloadPrefab<ObjectTree>(name, std::move(onLoaded));
}

std::shared_ptr<ObjectTree> RoleInfo::Prefab() {
    if (!roleTemplate_) roleTemplate_ = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(kRoleTemplate);
    return roleTemplate_;
}

RoleSystem::RoleSystem() {
    for (const auto& row : Table<RoleData>().tableList())
        roleList.push_back(std::make_unique<RoleInfo>(*row));
    if (!roleList.empty()) currentRole = roleList[0].get();
}

} // namespace game
