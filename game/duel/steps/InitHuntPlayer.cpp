// Creates the hunter's figure, and moves its parent object, the rig, to the node's position.
#include "engine/render/Display.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/core/Util.h"
#include "game/duel/steps/Steps.h"
#include "game/gun/Role.h"
#include "game/gun/show/HuntGameShow3D.h"
#include "game/player/Player.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

void PlaceHunter(const PlayerInfo& playerInfo) {
    if (Ref<Role> role = Player::player->role) role->SetPosDir(Vector3(0), Vector3(0));
    Ref<SceneObject> rig = BattleController::Instance().BattleStartTimelineMove();
    if (!rig) return;
    const bool hasTimeline = playerInfo.BattleStartTimelineName != E_BattleStartTimelineName::Null;
    const Vector3 angles =
        Util::ToVector(hasTimeline ? playerInfo.BattleStartTimelineAnimStartDir : playerInfo.createDir, '_');
    rig->transform->SetLocalPosition(Util::ToVector(
        hasTimeline ? playerInfo.BattleStartTimelineAnimStartPos : playerInfo.createPoint, '_'));
    rig->transform->SetLocalEulerAngles({angles.x, angles.y, 0});
    Hunt().player->SetReferenceLine(Util::ToVector(playerInfo.createDir, '_'));
}

void PrepareRole(Role& role) {
    // Hides hands and rifle until it is known who begins.
    role.camera->playerCamera->camera->SetEnabled(false);
    role.Buffs().Clear();
    role.AddBuff(BuffID::InitPlayer); // prevents reloading during the setup
    role.SetDead(false);
    role.ShowSelf(false);
    if (role.gun) role.gun->OnRestart();
}

// Compiles the shaders for the first look through the scope, the first shot and the first kill replay. On a
// new machine, each of them takes seconds, so a frame in between keeps the window responsive.
Routine WarmUpShaders(Ref<Role> role) {
    role->WarmUpScope();
    co_await NextFrame();
    if (role) role->WarmUpShot();
    co_await NextFrame();
    if (auto killReplays = FindFirst<HuntGameShow3D>()) killReplays->WarmUp();
}

} // namespace

Routine InitHuntPlayer(HuntMatch&, const NodeInfo& node, E_RunPlace turnPosition) {
    if (!IsFirstTurn(turnPosition)) {
        PlaceHunter(node.playerInfo);
        co_return;
    }
    Ref<Role>& role = Player::player->role;
    if (!role) LoadRole(BattleController::Instance().BattleStartTimelineMove());
    if (!role) co_await Until([&role] { return bool(role); });
    PrepareRole(*role);
    if (node.playerInfo.useLastNode)
        role->ShowSelf(true);
    else
        PlaceHunter(node.playerInfo);
    role->RemoveBuff(BuffID::InitPlayer);
    if (Display::Draws()) co_await WarmUpShaders(role);
    UIController::Instance().CloseLoading(0.5f, nullptr);
}

} // namespace game
