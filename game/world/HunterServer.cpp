#include "game/world/HunterServer.h"

#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace game {

bool HunterServer::CheckNeedDownload() {
    std::vector<std::string> tags{"Hunt"};
    for (const auto& rifle : Rifles().weaponList) tags.push_back(rifle->weaponInfo.name);
    return AssetKit::ResMgr::Instance().NeedsDownload(resourceDownloaderOperation, tags);
}

bool HunterServer::CheckNeedDownload(const WeaponInfo& rifle) {
    return AssetKit::ResMgr::Instance().NeedsDownload(rifleDownloads_[rifle.name], {rifle.name});
}

bool HunterServer::EnterHunter() {
    if (!CheckNeedDownload()) return false;
    UIController::Instance().OpenWin(WinName::HunterDownloadUI, OpenFlag::Ignore, {[] {}});
    return true;
}

} // namespace game
