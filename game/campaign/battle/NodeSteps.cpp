#include "game/campaign/battle/NodeSteps.h"

#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/ui/windows/UIController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"
#include "game/world/animals/PlayPreyAnim.h"
#include "game/world/animals/SendOnRoute.h"

namespace game {

// ---- Who lives there ----

namespace {

// Without a route, somebody stands where his entry says.
std::shared_ptr<AIBase> Place(const Level::AIItem& item) {
    AIInfo info;
    if (!info.ChangeData(item)) return nullptr; // the log has it
    std::shared_ptr<AIBase> ai = info.CreatAI(BattleController::Instance().aiTransform());
    if (!ai || !ai->LoadView()) return nullptr;
    ai->view()->transform->SetPosition(Util::ToVector(item.createPoint, '_'));
    ai->view()->transform->SetEulerAngles(Util::ToVector(item.createDir, '_'));
    return ai;
}

} // namespace

Routine InitNPC(MissionBattle& battle, const NodeInfo& node) {
    auto& roster = *battle.GetCtrl<BattleAICtrl>();
    Hunt().CurPlayPreyAnim = nullptr;
    for (const Level::AIItem& item : node.aiInfo.aiItems) {
        const std::string route = item.PathName.empty() ? "" : item.PathName.front();
        auto ai = route.empty() ? Place(item) : SendOnRoute(item, route);
        if (!ai) continue;
        roster.AddAI(node.nodeID, item.UID, ai);
        if (!route.empty() && !Hunt().CurPlayPreyAnim) Hunt().CurPlayPreyAnim = RouteNamed(route);
    }
    co_return;
}

// ---- The hunter ----

Routine InitPlayer(MissionBattle& battle, const NodeInfo& node) {
    Ref<Role>& role = Player::player->role;
    if (!role) {
        LoadRole(BattleController::Instance().roleTransform());
        WeaponInfo* weapon = CultivateSystem::Instance().weaponSystem->GetWeapon(battle.WeaponID());
        if (role && weapon) role->ChangeToWeapon(*weapon);
    }
    if (!role) co_await Until([&role] { return bool(role); });
    role->Buffs().Clear();
    role->SetDead(false);
    role->ShowSelf(false);
    if (role->gun) role->gun->OnRestart();
    if (!node.playerInfo.useLastNode)
        role->SetPosDir(Util::ToVector(node.playerInfo.createPoint, '_'),
                        Util::ToVector(node.playerInfo.createDir, '_'));
    UIController::Instance().CloseLoading(0.5f, nullptr);
}

Routine TakeWeapon(MissionBattle&, const NodeInfo&) {
    co_await NextFrame();
    Player::player->role->ShowSelf(true);
}

} // namespace game
