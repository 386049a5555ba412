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
    Ref<SceneObject> hunter = info ? Instantiate(info->Prefab(), parent) : nullptr;
    Ref<Role> role = hunter ? hunter->Get<Role>() : nullptr;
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
    for (const Ref<SceneObject>& later : {eagle, guideMask})
        if (later) later->SetActive(false);
    renderers_ = object->AllBelow<Renderer>();
    HunterWeaponInfo* rifle = Hunt().GetCurrentWeapon();
    if (!rifle) return;
    LoadWeapon(*this, rifle->weaponInfo);
    ChangeBullet(Hunt().GetCurrentBullet(), rifle->HunterWeaponUpgrade->speed);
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
    return disposed_ ? nullptr : buffs_.AddBuff(id, seconds);
}
bool Role::RemoveBuff(BuffID id) {
    return !disposed_ && buffs_.RemoveBuff(id);
}
bool Role::ContainBuff(BuffID id) const {
    return !disposed_ && buffs_.ContainBuff(id);
}
std::shared_ptr<Buff> Role::GetBuff(BuffID id) const {
    return disposed_ ? nullptr : buffs_.GetBuff(id);
}

// ---- In the scene ----

void Role::SetPosDir(Vector3 position, Vector3 degrees) {
    transform->SetLocalPosition(position);
    transform->SetLocalEulerAngles({degrees.x, degrees.y, 0});
}

void Role::ShowSelf(bool show) {
    viewMode->SetActive(show);
}

void Role::ActiveRenderer(bool active) {
    for (const auto& each : renderers_)
        if (each) each->SetEnabled(active);
}

// Returns the materials of a wounded animal and of `bullet`.
static std::vector<Painter::Look> MaterialsOfAHit(const SceneObject& bullet) {
    std::vector<Painter::Look> looks = Painter::LooksOf(bullet);
    auto add = [&](const SceneObject& thing) {
        for (const Painter::Look& look : Painter::LooksOf(thing)) looks.push_back(look);
    };
    if (auto animal = Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")) {
        add(*animal->Original());
        if (auto body = animal->Original()->Get<HuntAITransform>(); body && body->DecalMaterial)
            looks.push_back({body->DecalMaterial, true});
    }
    looks.push_back({SoftShade::DarkMaterial(), false});
    if (auto blood = EffectController::Instance().Original(EffectName::PenXue02)) add(*blood);
    return looks;
}

void Role::DrawInScope(const std::function<void(Camera& eye, const SceneObject& bullet)>& draw) {
    const auto rifle = HuntRifle();
    if (!Display::Draws() || !rifle || !rifle->HuntBullet) return;
    constexpr float kScope = 8; // degrees; narrow enough to draw the small details of the land, too
    const bool isShown = viewMode->ActiveSelf();
    ShowSelf(true);
    Camera& eye = *camera->environCamera->camera;
    SceneObject& bullet = *rifle->HuntBullet->object;
    bullet.transform->SetPosition(eye.transform->Position() + 5.f * eye.transform->Forward());
    bullet.SetActive(true);
    camera->FovForwardHunt(0, kScope, true);
    draw(eye, bullet);
    camera->Reset();
    bullet.SetActive(false);
    ShowSelf(isShown);
}

void Role::WarmUpScope() {
    DrawInScope([this](Camera& eye, const SceneObject&) {
        // Twice, because shadows only get their fine resolution once the zoom has stopped.
        for (int look = 0; look < 2; ++look) {
            eye.Render();
            camera->playerCamera->camera->Render();
        }
    });
}

void Role::WarmUpShot() {
    DrawInScope([this](Camera& eye, const SceneObject& bullet) {
        const std::vector<Painter::Look> hit = MaterialsOfAHit(bullet);
        Painter::Current().PrecompileShaders(eye, hit);
        camera->Reset();
        // Again for the normal view, which is drawn without antialiasing, unlike that through the scope.
        Painter::Current().PrecompileShaders(eye, hit);
    });
}

void Role::SetDead(bool dead) {
    dead_ = dead;
    OnIsDeadChanged.Raise(dead);
}

} // namespace game
