#include "game/campaign/battle/NodeSteps.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/campaign/battle/MissionHud.h"
#include "game/campaign/battle/Roster.h"
#include "game/campaign/levels/PlayerEnter.h"
#include "game/campaign/scenery/CutScene.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/ui/windows/UIController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/SendOnRoute.h"

namespace game {

// ---- By name ----

namespace {

constexpr std::pair<std::string_view, NodeStep*> kStepsByName[] = {
    {"InitNPC", InitNPC},         {"PlayCG", PlayCG},
    {"InitPlayer", InitPlayer},   {"PlayEnterAnim", PlayEnterAnim},
    {"TakeWeapon", TakeWeapon},   {"PlayerMove", PlayerMove},
    {"OpenHUDUI", OpenHUDUI},     {"InitGlobalNpc", CreateGlobalNpc},
    {"ShowLoading", ShowLoading}, {"OpenSpecialUI", OpenSpecialUI},
};

Routine LogIfStuck(std::string name) {
    constexpr float kTimeoutSeconds = 60;
    co_await RealSeconds(kTimeoutSeconds);
    Log::Error("the node still waits for its step " + name);
}

} // namespace

NodeStep* StepNamed(std::string_view name) {
    const auto* found = std::ranges::find(kStepsByName, name, [](const auto& each) { return each.first; });
    return found == std::end(kStepsByName) ? nullptr : found->second;
}

Routine RunEnumItem(MissionBattle& battle, const NodeInfo& node, std::string name) {
    NodeStep* step = StepNamed(name);
    if (!step) {
        Log::Error(FormatText("Hunt/leveldata/{0}.json: node {1} has an unknown step {2}", battle.Level()->ID,
                              node.nodeID, name));
        co_return;
    }
    RoutineHandle stepRoutine = battle.Run(step(battle, node));
    RoutineHandle stuckWarning = battle.Run(LogIfStuck(name));
    co_await stepRoutine;
    stuckWarning.Stop();
}

static bool IsHudOpen() {
    const UIModel* currentWindow = UIController::Instance().currentUI();
    return currentWindow && currentWindow->winName() == WinName::HudUI;
}

void CloseHud() {
    if (IsHudOpen()) UIController::Instance().CloseWin(WinName::HudUI);
}

// ---- People and animals ----

Routine InitNPC(MissionBattle& battle, const NodeInfo& node) {
    auto& roster = *battle.GetCtrl<Roster>();
    CloseHud();
    Hunt().CurPlayPreyAnim = nullptr;
    // Entries with `isBeSummoner` wait for `SummonAI`. Those with `isTTT` are created repeatedly.
    for (const GameData::AIItem& creatureEntry : node.aiInfo.aiItems) {
        if (creatureEntry.isBeSummoner) roster.summonDic[creatureEntry.UID] = creatureEntry;
        if (creatureEntry.isBeSummoner || creatureEntry.isTTT) continue;
        if (!roster.CreateAIFuc(creatureEntry)) continue;
        if (!creatureEntry.PathName.empty() && !Hunt().CurPlayPreyAnim)
            Hunt().CurPlayPreyAnim = RouteNamed(creatureEntry.PathName.front());
    }
    for (const GameData::AIItem& creatureEntry : node.aiInfo.aiItems)
        if (creatureEntry.isTTT && !creatureEntry.isBeSummoner)
            battle.Run(roster.CreateRepeatedly(creatureEntry));
    roster.isNexting = false;
    co_return;
}

Routine CreateGlobalNpc(MissionBattle& battle, const NodeInfo&) {
    InitGlobalNpc::Instance().Create(*battle.Level());
    co_return;
}

Routine PlayCG(MissionBattle&, const NodeInfo& node) {
    UIController::Instance().CloseLoading(0, nullptr);
    co_await CutScene::Watch(node.playerInfo.CGAnimatorName);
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
    // Must come before the next line, which makes the gun forget that its scope is open.
    if (role->gun) role->gun->CloseScope();
    role->Buffs().Clear();
    role->AddBuff(BuffID::InitPlayer); // prevents reloading while the hunter is being placed
    role->SetDead(false);
    role->ShowSelf(node.playerInfo.useLastNode);
    if (role->gun) role->gun->OnRestart();
    if (!node.playerInfo.useLastNode) {
        const Vector3 viewAngles = Util::ToVector(node.playerInfo.createDir, '_');
        role->SetPosDir(Util::ToVector(node.playerInfo.createPoint, '_'), viewAngles);
        battle.player->SetReferenceLine(viewAngles);
    }
    UIController::Instance().CloseLoading(0.5f, nullptr);
    role->RemoveBuff(BuffID::InitPlayer);
}

Routine PlayEnterAnim(MissionBattle& battle, const NodeInfo& node) {
    UIController::Instance().CloseLoading(0, nullptr);
    Ref<Role> role = Player::player->role;
    if (node.playerInfo.playerEnterAnim == PlayerEnterAnim::None || !role) co_return;
    role->ShowSelf(true);
    if (role->gun) role->gun->ActiveRenderer(false);
    if (auto arrival = EnterKinds::Make(ToText(node.playerInfo.playerEnterAnim)))
        co_await battle.Run(arrival->Enter(*role, arrival));
    if (role && role->gun) role->gun->ActiveRenderer(true);
}

Routine TakeWeapon(MissionBattle&, const NodeInfo&) {
    co_await NextFrame();
    if (Ref<Role> role = Player::player->role) role->ShowSelf(true);
}

// ---- Windows ----

Routine ShowLoading(MissionBattle&, const NodeInfo&) {
    UIController::Instance().OpenLoading(0.5f, nullptr);
    co_return;
}

Routine OpenHUDUI(MissionBattle& battle, const NodeInfo& node) {
    UIController& windows = UIController::Instance();
    windows.CloseLoading(0.3f, nullptr);
    if (!IsHudOpen()) {
        windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        const auto isOpen = std::make_shared<bool>(false);
        windows.OpenWin(WinName::HudUI)->OnStartCallBack([isOpen](UIModel&) { *isOpen = true; });
        co_await Until([isOpen] { return *isOpen; });
    }
    battle.GetCtrl<MissionHud>()->Begin(node);
    battle.player->SwitchCanBeControl(true);
}

Routine OpenSpecialUI(MissionBattle&, const NodeInfo& node) {
    UIController::Instance().CloseLoading(0, nullptr);
    if (node.playerInfo.uiName != WinName::None) UIController::Instance().OpenWin(node.playerInfo.uiName);
    co_return;
}

} // namespace game
