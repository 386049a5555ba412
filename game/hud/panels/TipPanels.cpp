#include "game/hud/panels/TipPanels.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/RectTransform.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/hud/HunterFace.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_RoundTipsPanel)
REGISTER_COMPONENT(HudUI_Hunt_ShotTipsPanel)
REGISTER_COMPONENT(HudUI_Hunt_WeaponTipsPanel)

void HudUI_Hunt_RoundTipsPanel::InitData(bool isRobotTurn, int roundNumber) {
    TextRound->text = FormatText(Words("hunt_024"), roundNumber);
    TextName1->plain = true; // no markup, because it may contain the rival's name
    TextName1->color = isRobotTurn ? RivalColor : PlayerColor;
    TextName1->text =
        isRobotTurn ? FormatText(Words("hunt_025"), HunterFace::Rival().name) : Words("hunt_060");
}

void HudUI_Hunt_ShotTipsPanel::OnCreated() {
    layoutPosition_ = RectOf(object)->AnchoredPosition();
}

void HudUI_Hunt_ShotTipsPanel::InitData(const HuntShootScore& shotResult, E_ShootEvaluate verdict) {
    // Hidden first, so that their animations start over.
    for (const Ref<SceneObject>& each : {Kill, Hit, KillEffect}) each->SetActive(false);
    Damage->text = HitDamage->text = Grouped(std::lrint(shotResult.Damage));
    Appear(verdict == E_ShootEvaluate::Hurt ? Hit : Kill, true);
    bool isPerfectKill = verdict == E_ShootEvaluate::OnRedKill;
    if (!isPerfectKill && verdict != E_ShootEvaluate::OnYellowKill) return;
    TextKillType->text = Words(isPerfectKill ? "hunt_026" : "hunt_027");
    ImageKillIcon->sprite = isPerfectKill ? PerfectKill : OneShotKill;
    if (PlateColors.size() == 2) KillPlate->color = PlateColors[!isPerfectKill];
    Appear(KillEffect, true);
    PlayUISound("BOSSjisha");
}

void HudUI_Hunt_ShotTipsPanel::KeepClearOfHead(const HuntAITransform& animal) {
    const auto cameras = PlayerCameraCtrl::Instance();
    const auto headPart = std::ranges::find(animal.AnimalParts, E_BodyPort::Head, &HuntAnimalPart::PartType);
    if (!cameras || !cameras->environCamera || headPart == animal.AnimalParts.end()) return;
    const Vector3 lookDirection = (*headPart)->transform->Position() - animal.transform->Position();
    const bool isLookingRight = glm::dot(lookDirection, cameras->environCamera->transform->Right()) > 0;
    const bool isPortrait = cameras->environCamera->camera->Aspect() < 1;
    const Vector2 besideAnimal(isLookingRight ? -layoutPosition_.x : layoutPosition_.x, layoutPosition_.y),
        belowAnimal(0, -900);
    RectOf(object)->SetAnchoredPosition(isPortrait ? belowAnimal : besideAnimal);
}

void HudUI_Hunt_WeaponTipsPanel::InitData(const HunterWeaponInfo& rifle) {
    isShowPlane = false;
    Appear(Plane, false);
    Name->text = Words(rifle.weaponInfo.name);
    ShowPicture(Rifle, kRiflePictures.Of(rifle.weaponInfo.weaponData->icon));
    size_t classIndex = static_cast<size_t>(rifle.hunterWeaponData->weaponClass - 1);
    if (classIndex < ClassColor.size()) ImageClass->color = ClassColor[classIndex];
    if (!rifle.HunterWeaponUpgrade) return;
    const HunterWeaponUpgrade& upgrade = *rifle.HunterWeaponUpgrade;
    for (auto [label, value] : {std::pair(Power, upgrade.power),
                                {Damage, upgrade.damage},
                                {Speed, upgrade.speed},
                                {Zoom, upgrade.zoom},
                                {BulletTime, upgrade.bulletTime},
                                {AimTime, upgrade.openTime}})
        label->text = Grouped(value);
    ScoreAdd->text = WholePercent(upgrade.scoreAdd);
}

void HudUI_Hunt_WeaponTipsPanel::Click() {
    isShowPlane = !isShowPlane;
    Appear(Plane, isShowPlane);
}

} // namespace game
