#include "game/campaign/arms/view/Weapon.h"

#include <string>

#include "engine/assets/Template.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/view/GetWeaponConfig.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/gun/GunEvents.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/resources/ResMgr.h"
#include "game/world/WorldEvents.h"

namespace game {

REGISTER_COMPONENT(Weapon)
REGISTER_COMPONENT(WeaponPartObj)

namespace {

// Finds places below the hunter by name. If there are several, they are called "hiddenHandPoint[0]",
// "hiddenHandPoint[1]" and so on.
std::vector<Ref<SceneObject>> FindAttachPoints(const Ref<Role>& role, const std::string& name) {
    std::vector<Ref<SceneObject>> points;
    if (role)
        for (const Ref<Transform>& each : role->object->AllBelow<Transform>(true))
            if (each->object->name == name || each->object->name.starts_with(name + "["))
                points.push_back(each->object);
    return points;
}

void ShowObjects(const std::vector<Ref<SceneObject>>& objects, bool isShown) {
    for (const Ref<SceneObject>& each : objects) each->SetActive(isShown);
}

} // namespace

Ref<Weapon> Weapon::InHand() {
    const Ref<Role> role = Player::player ? Player::player->role : nullptr;
    return role ? role->object->FirstBelow<Weapon>(true) : nullptr;
}

// ---- Its model ----

void Weapon::Init(Role& holder, WeaponInfo& weaponInfo) {
    info = &weaponInfo;
    role = &holder;
    animatorCtrl = std::make_unique<PlayerAnimationCtrl>(*this, weaponInfo, holder);
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register(this, &Weapon::OnPlayerAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register(this, &Weapon::OnPlayerRemoveBuff);
    EventCenter::GetEvent(ConstKey::Event_PVP_AfterPlayerChangeWeapon)->Register(this, &Weapon::OnGunTaken);
}

void Weapon::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Unregister(this, &Weapon::OnPlayerAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Unregister(this, &Weapon::OnPlayerRemoveBuff);
    EventCenter::GetEvent(ConstKey::Event_PVP_AfterPlayerChangeWeapon)->Unregister(this, &Weapon::OnGunTaken);
}

void Weapon::OnGunTaken() {
    Destroy(object);
}

// Hands that are made for guns have no "weaponLeftPoint". The bow is then attached beside `gunRoot`.
void Weapon::SetWeaponParent(Role& holder) {
    const auto leftHandPoints = FindAttachPoints(&holder, "weaponLeftPoint");
    object->SetParent(leftHandPoints.empty() ? Ref(holder.gunRoot->object->Parent())
                                             : leftHandPoints.front());
    Util::SetPosZero(object);
    transform->SetLocalScale(Vector3(1));
}

bool Weapon::HasPart(WeaponPartName part) const {
    GetWeaponConfig& config = GetWeaponConfig::Instance();
    return info && config.CheckHasKey(info->name, part) && config.IsLoadUIArt(info->name, part);
}

void Weapon::LoadWeaponPart() {
    for (WeaponPartName slot : partPoints) {
        if (!HasPart(slot) || !info->partInfo.contains(slot)) continue;
        const std::shared_ptr<WeaponPartInfo>& part = info->partInfo[slot];
        if (!part->prefab) continue;
        Ref<SceneObject> partModel = Instantiate(part->prefab, parts ? parts->object : object);
        Util::SetPosZero(partModel);
        weaponPart.push_back(partModel->GetOrAdd<WeaponPartObj>());
        weaponPart.back()->Init(part, *this);
    }
    LoadRolePart();
    InitLasArrow();
}

void WeaponPartObj::Init(std::shared_ptr<WeaponPartInfo> part, Weapon&) {
    info = part;
    partName = part->partID;
}

void Weapon::ActiveWeapon(bool isActive) {
    for (const Ref<WeaponPartObj>& part : weaponPart)
        if (part) part->object->SetActive(isActive);
    object->SetActive(isActive);
}

// ---- The holder ----

Ref<IRole> Weapon::owner() const {
    return role;
}
int Weapon::ArrowCountOnece() const {
    return info ? info->arrowCountOnce : 1;
}
void Weapon::OnUpdate() {
    forward = transform->Forward();
}
Vector3 Weapon::GetForward() const {
    return role && role->camera ? role->camera->transform->Forward() : forward;
}

// ---- Arrows ----

void Weapon::SetRightHandArrowVisibal(bool isShown) {
    ShowObjects(FindAttachPoints(role, "hiddenHandPoint"), isShown);
}

void Weapon::SetHiddenArrowVisibal(bool isShown) {
    auto arrowPoints = FindAttachPoints(role, "hiddenParentPoints");
    if (!arrowPoints.empty()) arrowPoints.pop_back();
    ShowObjects(arrowPoints, isShown);
}

void Weapon::SetWeaponVisibal(bool isShown) {
    if (!role) return;
    SetRightHandArrowVisibal(isShown);
    for (const char* pointName : {"weaponLeftPoint", "rightArrowPoint", "mufflerPoint", "hiddenParentPoints"})
        ShowObjects(FindAttachPoints(role, pointName), isShown);
    for (const Ref<SceneObject>& belt : FindAttachPoints(role, "leftHookPoint"))
        for (int i = 0; i < belt->ChildCount(); ++i) {
            const Ref<SceneObject> beltItem = belt->Child(i);
            if (beltItem->name == "Other" || beltItem->name == "Eagle") continue;
            GameDebug::Log(FormatText("transform.name == {0} {1}", beltItem->name, isShown));
            beltItem->SetActive(isShown);
        }
}

// ---- Loading ----

// The models of the parts are beside the weapon's own model, and named after their slots.
static void LoadPartModels(WeaponInfo& weaponInfo) {
    GetWeaponConfig& config = GetWeaponConfig::Instance();
    for (const auto& [slot, part] : weaponInfo.partInfo)
        if (config.CheckHasKey(weaponInfo.name, slot) && config.IsLoadArt(weaponInfo.name, slot))
            part->prefab = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(
                "Weapon/" + weaponInfo.name + "/Prefab/" + ToText(slot) + ".prefab");
}

void LoadWeapon(WeaponInfo& weaponInfo, Role& holder, std::function<void(Ref<Weapon>)> onLoaded) {
    AssetKit::ResMgr::Instance().LoadWeapon<ObjectTree>(
        weaponInfo.name, "Prefab/Prefab",
        [&weaponInfo, role = Ref<Role>(&holder), onLoaded](std::shared_ptr<ObjectTree> weaponTemplate) {
            const Ref<Weapon> originalWeapon =
                weaponTemplate ? weaponTemplate->Original()->Get<Weapon>() : nullptr;
            if (!originalWeapon) {
                weaponInfo.owenState = OwnState::NoPrefab;
                return;
            }
            if (!role) return; // the hunter was destroyed in the meantime
            LoadPartModels(weaponInfo);
            const Ref<Weapon> newWeapon = Instantiate(originalWeapon->object)->Get<Weapon>();
            newWeapon->SetWeaponParent(*role);
            newWeapon->Init(*role, weaponInfo);
            if (onLoaded) onLoaded(newWeapon);
        });
}

} // namespace game
