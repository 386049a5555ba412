// The step in which the hunter walks along the node's path.
#include "engine/frame/Tween.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/aim/EyeStates.h"
#include "game/campaign/arms/view/PlayerAnimationCtrl.h"
#include "game/campaign/arms/view/Weapon.h"
#include "game/campaign/battle/NodeSteps.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/presentation/sound/AudioController.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

// Plays the sounds of footsteps, in the order 3, 1, 2.
Routine PlayFootsteps() {
    for (int soundNumber = 3;; soundNumber = soundNumber % 3 + 1) {
        const float soundSeconds = AudioController::Instance().Play(
            Util::ToEnum<AudioName>("Play_move_" + std::to_string(soundNumber)), AudioType::Effect);
        co_await Seconds(std::max(soundSeconds, 0.1f));
    }
}

float Distance(Vector3 from, Vector3 to) {
    return glm::length(to - from);
}

Routine TurnTransform(Ref<Transform> transform, Quaternion goalRotation, float seconds) {
    if (seconds > 0) co_await TweenRotation(transform, goalRotation, seconds);
}

// Returns 0.5 seconds for turns of 45 degrees or more, and proportionally less for smaller ones.
float TimeToTurn(Quaternion from, Quaternion to) {
    constexpr float kFullTurnSeconds = 0.5f, kFullTurnDegrees = 45;
    const float cosHalfAngle = std::min(std::abs(glm::dot(from, to)), 1.0f);
    if (cosHalfAngle > 1 - 1e-6f) return 0;
    return std::min(glm::degrees(2 * std::acos(cosHalfAngle)) / kFullTurnDegrees, 1.0f) * kFullTurnSeconds;
}

Routine WalkPath(Ref<Role> role, const NodeInfo& node) {
    constexpr float kDefaultSpeed = 5, kTurnSeconds = 0.5f;
    for (const PlayerMoveItem& pathSection : node.playerInfo.playerMoveItems) {
        const Ref<Transform> hunterTransform = role->transform;
        const Vector3 destination = Util::ToVector(pathSection.pointData, '_');
        const float distance = Distance(hunterTransform->LocalPosition(), destination);
        const float speed = pathSection.moveSpeed.empty() ? 0 : Util::ToFloat(pathSection.moveSpeed);
        if (distance > 0) {
            co_await TurnTransform(
                hunterTransform, LookRotation(destination - hunterTransform->LocalPosition()), kTurnSeconds);
            co_await TweenLocalPosition(hunterTransform, destination,
                                        distance / (speed > 0 ? speed : kDefaultSpeed))
                .Eased(Ease::Linear);
        }
        const Vector3 viewAngles = Util::ToVector(pathSection.pointDir, '_');
        const bool isLastSection = &pathSection == &node.playerInfo.playerMoveItems.back();
        if (isLastSection) {
            const Quaternion finalRotation = FromEuler(viewAngles);
            co_await TurnTransform(hunterTransform, finalRotation,
                                   TimeToTurn(hunterTransform->Rotation(), finalRotation));
        }
        auto* playerCtrl = Battle().player;
        if (playerCtrl && (isLastSection || node.playerInfo.isMoveFire))
            playerCtrl->SetReferenceLine(viewAngles);
    }
}

// Shows the hunter and the weapon, with a view that sways as they walk.
void ShowWalkingHunter(Role& role) {
    role.AddBuff(BuffID::NodeMoving);
    role.ShowSelf(true);
    const Ref<Weapon> weapon = Weapon::InHand();
    if (weapon && weapon->animatorCtrl) weapon->animatorCtrl->Play(RoleAnimType::FightMove, "Idle");
    auto eyeStates = std::make_unique<EyeStates>(role);
    eyeStates->StartMoveFireAnim();
    role.elements.push_back(std::move(eyeStates));
    role.RemoveBuff(BuffID::NodeMoving);
}

void EndWalk(Role& role, bool canFire) {
    std::erase_if(role.elements,
                  [](const auto& element) { return dynamic_cast<EyeStates*>(element.get()) != nullptr; });
    role.RemoveBuff(BuffID::PlayerMove);
    role.ActiveRenderer(true);
    if (!role.gun) return;
    if (!canFire) role.gun->CloseScope();
    role.gun->ActiveRenderer(true);
}

Routine WalkAndOpenHud(MissionBattle& battle, Ref<Role> role, const NodeInfo& node) {
    RoutineHandle footsteps = battle.Run(PlayFootsteps());
    co_await WalkPath(role, node);
    footsteps.Stop();
    if (!role) co_return;
    EndWalk(*role, node.playerInfo.isMoveFire);
    co_await OpenHUDUI(battle, node);
}

} // namespace

// If the hunter may fire on the way, the step ends at once, so that the next one can open the HUD.
Routine PlayerMove(MissionBattle& battle, const NodeInfo& node) {
    Ref<Role> role = Player::player->role;
    if (!role) co_return;
    role->AddBuff(BuffID::PlayerMove);
    UIController::Instance().CloseLoading(0, nullptr);
    if (node.playerInfo.isMoveFire) {
        ShowWalkingHunter(*role);
        battle.Run(WalkAndOpenHud(battle, role, node));
        co_return;
    }
    if (role->gun) {
        const bool isAiming = role->ContainBuff(BuffID::GunAim);
        role->gun->CloseScope();
        co_await Seconds(isAiming ? 1 : 0.5f);
        role->gun->ActiveRenderer(false);
        EventCenter::Dispatch(ConstKey::Event_RestSniperGunSlider);
    }
    CloseHud();
    co_await WalkAndOpenHud(battle, role, node);
}

} // namespace game
