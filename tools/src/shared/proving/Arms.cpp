// Other guns in the hunter's hands, in a battle that goes on:
//
//     gun WEAPON    this one from now on
//     fire SECONDS  at the first can that stands, with the trigger held so long
#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponSystem.h"
#include "tools/src/shared/proving/Range.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

Routine TakeGun(Program&, const Script::Step& step) {
    const Ref<Role> role = Player::player->role;
    WeaponInfo* weapon =
        CultivateSystem::Instance().weaponSystem->GetWeapon(static_cast<int>(step.numbers[0]));
    if (!role || !weapon) throw ScriptError(step.where + ": there is no such weapon, or nobody to hold it");
    role->ChangeToWeapon(*weapon);
    if (!role->gun) throw ScriptError(step.where + ": nobody knows how to fire it");
    co_return;
}

Routine Fire(Program&, const Script::Step& step) {
    const Ref<Role> role = Player::player->role;
    const Ref<Can> can = FindFirst<Can>();
    const auto gun = role ? std::dynamic_pointer_cast<FieldGun>(role->gun) : nullptr;
    if (!gun || !can) throw ScriptError(step.where + ": there is nothing to fire, or nothing to hit");
    const Camera& eye = *role->camera->environCamera->camera;
    gun->Fire(Vector2(eye.WorldToScreen(can->transform->Position())));
    co_await Seconds(static_cast<float>(step.numbers[0]));
    gun->StopFire();
}

[[maybe_unused]] const bool known = Script::Register("gun", 1, TakeGun) && Script::Register("fire", 1, Fire);

} // namespace

} // namespace proving
