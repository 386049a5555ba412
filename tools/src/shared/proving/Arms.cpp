// Script steps for other guns, in a running battle:
//
//     gun WEAPON    equips this gun
//     hold WEAPON   shows this gun as a model with parts and animations, in place of the equipped one
//     fire SECONDS  shoots at the first can that stands, and holds the trigger for so long
//     last-shot     shoots at everybody who is alive, and shows the bullets in flight
//     arrive KIND   plays one of the ways to enter a node: Run, Jump, WallEnter, Rope, CrawlEnter
//     drone         sends a drone, which marks everybody
//     phone         takes the phone in the hand, or puts it away and takes the gun again
//     keys          turns on keys for developers: S shows the organs of all animals, F hides them
#include "engine/assets/Template.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/campaign/arms/LastBullet.h"
#include "game/campaign/arms/PlayerEnter.h"
#include "game/campaign/arms/view/Weapon.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/battle/Roster.h"
#include "game/core/GamePlay.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/resources/ResMgr.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "tools/src/shared/proving/Range.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

WeaponInfo& RequestedWeapon(const Script::Step& step) {
    WeaponInfo* weapon =
        CultivateSystem::Instance().weaponSystem->GetWeapon(static_cast<int>(step.numbers[0]));
    if (!weapon || !Player::player->role)
        throw ScriptError(step.where + ": there is no such weapon, or no hunter");
    return *weapon;
}

Routine EquipGun(Program&, const Script::Step& step) {
    WeaponInfo& weapon = RequestedWeapon(step);
    Player::player->role->ChangeToWeapon(weapon);
    if (!Player::player->role->gun) throw ScriptError(step.where + ": this weapon can't be fired");
    co_return;
}

Routine ShowWeaponModel(Program&, const Script::Step& step) {
    const Ref<Role> hunter = Player::player->role;
    LoadWeapon(RequestedWeapon(step), *hunter, [hunter](Ref<Weapon> weapon) {
        weapon->LoadWeaponPart();
        if (hunter->gun) hunter->gun->ActiveWeapon(false);
    });
    co_await Script::KeepTrying(step, [] { return Weapon::InHand() ? "" : "it has no model"; });
}

std::shared_ptr<FieldGun> GunInHand(const Script::Step& step) {
    const Ref<Role> hunter = Player::player->role;
    auto gun = hunter ? std::dynamic_pointer_cast<FieldGun>(hunter->gun) : nullptr;
    if (!gun) throw ScriptError(step.where + ": the hunter holds no such gun");
    return gun;
}

Routine FireForSeconds(Program&, const Script::Step& step) {
    const auto gun = GunInHand(step);
    const Ref<Can> can = FindFirst<Can>();
    if (!can) throw ScriptError(step.where + ": there is nothing to hit");
    const Camera& camera = *Player::player->role->camera->environCamera->camera;
    gun->Fire(Vector2(camera.WorldToScreen(can->transform->Position())));
    co_await Seconds(static_cast<float>(step.numbers[0]));
    gun->StopFire();
}

Routine ShootEveryone(Program&, const Script::Step& step) {
    constexpr float kBulletSpeed = 40;
    const auto gun = GunInHand(step);
    const Ref<Role> hunter = Player::player->role;
    const Vector3 eyePosition = hunter->camera->environCamera->transform->Position();
    std::vector<BulletInfo> shots;
    for (const Ref<AIBase>& creature : MissionBattle::Instance().GetCtrl<Roster>()->CurrentNodeAIs) {
        if (!creature || creature->isDead() || !creature->view()) continue;
        const Ref<Transform> aimPoint = creature->view()->ChestPoint
                                            ? Ref<Transform>(creature->view()->ChestPoint)
                                            : Ref(creature->view()->transform);
        const Vector3 direction = Normalized(aimPoint->Position() - eyePosition);
        shots.push_back(
            TraceBullet(eyePosition, direction,
                        std::make_shared<FieldBullet>(hunter, 1.f, direction, gun->WeaponInfo.type)));
    }
    for (const Ref<LastBullet>& bullet : FireLastBullt(*gun, shots)) bullet->SetMove(kBulletSpeed);
    co_return;
}

Routine KeepAliveUntilDone(std::shared_ptr<PlayerEnter> arrival) { // keeps `arrival` alive
    co_await Until([arrival] { return arrival->IsDone; });
}

Routine PlayArrival(Program&, const Script::Step& step) {
    auto arrival = std::dynamic_pointer_cast<PlayerEnter>(EnterKinds::Make(step.name));
    if (!arrival || !Player::player->role) throw ScriptError(step.where + ": there is no such way to arrive");
    arrival->Run({});
    StartOnRoot(KeepAliveUntilDone(arrival));
    co_return;
}

Routine SendDrone(Program&, const Script::Step& step) {
    GunInHand(step)->PlayTakeUAV([] {
        if (auto* roster = MissionBattle::Instance().GetCtrl<Roster>()) roster->ShowIcon(true);
    });
    co_return;
}

void LoadPhone(FieldGun& gun) {
    const auto loadClip = [](const char* name) {
        return AssetKit::ResMgr::Instance().LoadAssets<AnimationClip>(std::string("Models/FieldHands.glb#") +
                                                                      name);
    };
    gun.takePhone = loadClip("TakePhone");
    gun.putDownPhone = loadClip("PutDownPhone");
    gun.phoneObj = Instantiate(AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("Role/phone"),
                               Player::player->role->viewMode->Child("Rig/root/hand_l"));
    gun.phoneObj->SetActive(false);
}

Routine TogglePhone(Program&, const Script::Step& step) {
    const auto gun = GunInHand(step);
    const bool isTakingPhone = !Player::player->role->ContainBuff(BuffID::GunTakePhone);
    if (!gun->phoneObj) LoadPhone(*gun);
    isTakingPhone ? gun->PlayTakePhone() : gun->PlayPutDownPhone();
    co_await Script::KeepTrying(step, [isTakingPhone, gun] {
        const bool isPhoneInHand = isTakingPhone ? gun->phoneObj->ActiveSelf()
                                                 : Player::player->role->ContainBuff(BuffID::GunTakePhone);
        return isPhoneInHand == isTakingPhone ? "" : "the hunter's hands are busy";
    });
}

void HandleDeveloperKeys() {
    const bool isShowKeyDown = Input::KeyDown("s");
    if (!isShowKeyDown && !Input::KeyDown("f")) return;
    for (const Ref<HuntAnimalPart>& part : World::Current().FindAll<HuntAnimalPart>())
        if (part->IsVital()) part->ShowRender(isShowKeyDown);
}

Routine EnableDeveloperKeys(Program&, const Script::Step&) {
    GamePlay::Instance()->OnGameUpdate.Add(HandleDeveloperKeys);
    co_return;
}

[[maybe_unused]] const bool areGunStepsRegistered =
    Script::Register("gun", 1, EquipGun) && Script::Register("hold", 1, ShowWeaponModel) &&
    Script::Register("fire", 1, FireForSeconds) &&
    Script::Register("last-shot", Script::kNoArguments, ShootEveryone) &&
    Script::Register("arrive", 0, PlayArrival) &&
    Script::Register("drone", Script::kNoArguments, SendDrone) &&
    Script::Register("phone", Script::kNoArguments, TogglePhone) &&
    Script::Register("keys", Script::kNoArguments, EnableDeveloperKeys);

} // namespace

} // namespace proving
