#include "game/gun/Role.h"

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/render/Display.h"
#include "engine/render/Painter.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/EventCenter.h"
#include "game/gun/GunEvents.h"
#include "game/gun/SniperGunHunt.h"
#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/player/RoleSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/effects/EffectController.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/SoftShade.h"

namespace game {

REGISTER_COMPONENT(Role)

Ref<Role> LoadRole(Ref<SceneObject> parent) {
    RoleInfo* info = CultivateSystem::Instance().roleSystem->currentRole;
    Ref<SceneObject> hunterObject = info ? Instantiate(info->Prefab(), parent) : nullptr;
    Ref<Role> role = hunterObject ? hunterObject->Get<Role>() : nullptr;
    if (!role) return nullptr;
    Player::player->role = role;
    role->Init();
    return role;
}

static void LoadWeapon(Role& role, WeaponInfo& weapon) {
    role.gun = nullptr;
    const std::string type = ToText(weapon.type);
    if (!Guns::Knows(type)) return Log::Error(FormatText("Role Unknow weapon type={0}", type));
    role.gun = Guns::Make(type, role, weapon);
}

void Role::Init() {
    for (const Ref<SceneObject>& campaignObject : {eagle, guideMask})
        if (campaignObject) campaignObject->SetActive(false);
    renderers_ = object->AllBelow<Renderer>();
    HunterWeaponInfo* rifleInfo = Hunt().GetCurrentWeapon();
    if (!rifleInfo) return;
    LoadWeapon(*this, rifleInfo->weaponInfo);
    ChangeBullet(Hunt().GetCurrentBullet(), rifleInfo->HunterWeaponUpgrade->speed);
}

void Role::OnDestroyed() {
    gun = nullptr;
    camera->ExitGame();
}

// ---- The gun ----

std::shared_ptr<SniperGunHunt> Role::HuntRifle() const {
    return std::dynamic_pointer_cast<SniperGunHunt>(gun);
}

void Role::ChangeToWeapon(WeaponInfo& weapon) {
    LoadWeapon(*this, weapon);
    EventCenter::Dispatch(ConstKey::Event_PVP_AfterPlayerChangeWeapon);
}

void Role::ChangeBullet(const HunterBulletInfo* bullet, float speed) {
    if (auto rifle = HuntRifle()) rifle->ChangeBullet(bullet, speed);
}

// ---- States ----

std::shared_ptr<Buff> Role::AddBuff(BuffID id, float seconds) {
    return isDisposed_ ? nullptr : buffs_.AddBuff(id, seconds);
}
bool Role::RemoveBuff(BuffID id) {
    return !isDisposed_ && buffs_.RemoveBuff(id);
}
bool Role::ContainBuff(BuffID id) const {
    return !isDisposed_ && buffs_.ContainBuff(id);
}
std::shared_ptr<Buff> Role::GetBuff(BuffID id) const {
    return isDisposed_ ? nullptr : buffs_.GetBuff(id);
}

// ---- In the scene ----

void Role::SetPosDir(Vector3 position, Vector3 degrees) {
    transform->SetLocalPosition(position);
    transform->SetLocalEulerAngles({degrees.x, degrees.y, 0});
}

void Role::ShowSelf(bool isVisible) {
    viewMode->SetActive(isVisible);
}

void Role::ActiveRenderer(bool isVisible) {
    for (const auto& each : renderers_)
        if (each) each->SetEnabled(isVisible);
}

// Returns the materials of a wounded animal and of `bullet`.
static std::vector<Painter::Look> HitMaterials(const SceneObject& bullet) {
    std::vector<Painter::Look> materials = Painter::LooksOf(bullet);
    auto addMaterials = [&](const SceneObject& object) {
        for (const Painter::Look& material : Painter::LooksOf(object)) materials.push_back(material);
    };
    if (auto animal = Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")) {
        addMaterials(*animal->Original());
        if (auto animalView = animal->Original()->Get<HuntAITransform>();
            animalView && animalView->DecalMaterial)
            materials.push_back({animalView->DecalMaterial, true});
    }
    materials.push_back({SoftShade::DarkMaterial(), false});
    if (auto blood = EffectController::Instance().Original(EffectName::PenXue02)) addMaterials(*blood);
    return materials;
}

void Role::DrawInScope(const std::function<void(Camera& scopeCamera, const SceneObject& bullet)>& draw) {
    const auto rifle = HuntRifle();
    if (!Display::Draws() || !rifle || !rifle->HuntBullet) return;
    constexpr float kScopeFov = 8; // degrees; narrow enough to draw the small details of the land, too
    const bool wasVisible = viewMode->ActiveSelf();
    ShowSelf(true);
    Camera& scopeCamera = *camera->environCamera->camera;
    SceneObject& bullet = *rifle->HuntBullet->object;
    bullet.transform->SetPosition(scopeCamera.transform->Position() + 5.f * scopeCamera.transform->Forward());
    bullet.SetActive(true);
    camera->FovForwardHunt(0, kScopeFov, true);
    draw(scopeCamera, bullet);
    camera->Reset();
    bullet.SetActive(false);
    ShowSelf(wasVisible);
}

void Role::WarmUpScope() {
    DrawInScope([this](Camera& scopeCamera, const SceneObject&) {
        // Twice, because shadows only get their fine resolution once the zoom has stopped.
        for (int pass = 0; pass < 2; ++pass) {
            scopeCamera.Render();
            camera->playerCamera->camera->Render();
        }
    });
}

void Role::WarmUpShot() {
    DrawInScope([this](Camera& scopeCamera, const SceneObject& bullet) {
        const std::vector<Painter::Look> hitMaterials = HitMaterials(bullet);
        Painter::Current().PrecompileShaders(scopeCamera, hitMaterials);
        camera->Reset();
        // Again for the normal view, which is drawn without antialiasing, unlike that through the scope.
        Painter::Current().PrecompileShaders(scopeCamera, hitMaterials);
    });
}

void Role::SetDead(bool dead) {
    isDead_ = dead;
    OnIsDeadChanged.Raise(dead);
}

} // namespace game
