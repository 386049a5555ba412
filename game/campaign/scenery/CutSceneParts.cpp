#include "game/campaign/scenery/CutSceneParts.h"

#include <algorithm>

#include "engine/animation/TimelinePlayer.h"
#include "engine/assets/ObjectTree.h"
#include "engine/base/Log.h"
#include "engine/scene/Layers.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/scenery/AnimatorObject.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/resources/ResMgr.h"
#include "game/time/TimerMgr.h"

namespace game {

REGISTER_COMPONENT(NodeEvent)
REGISTER_COMPONENT(PlayableTime)
REGISTER_COMPONENT(SetKatana)
REGISTER_COMPONENT(TimelineWeaponLoader)

// ---- Hiding objects ----

static bool IsSceneOn() {
    return std::ranges::any_of(World::Current().FindAll<AnimatorObject>(),
                               [](const auto& scene) { return scene->isPlaying && !scene->isDone; });
}

void NodeEvent::OnStarted() {
    EventCenter::GetEvent(ConstKey::Event_NodeAnimator)->Register(this, &NodeEvent::Hide);
    EventCenter::GetEvent(ConstKey::Event_NodeAnimatorFinish)->Register(this, &NodeEvent::Show);
    if (IsSceneOn()) Hide(""); // created while a scene plays
}
void NodeEvent::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_NodeAnimator)->Unregister(this, &NodeEvent::Hide);
    EventCenter::GetEvent(ConstKey::Event_NodeAnimatorFinish)->Unregister(this, &NodeEvent::Show);
}
void NodeEvent::Hide(const std::string&) {
    object->SetActive(false);
}
void NodeEvent::Show(const std::string&) {
    if (!IsSceneOn()) object->SetActive(true); // stays hidden if the next scene has begun
}

// ---- Speed ----

void PlayableTime::OnCreated() {
    Ref<TimelinePlayer> player = Get<TimelinePlayer>();
    if (!player) return;
    if (player->timeline) maxTime = player->timeline->Length();
    player->onStopped.Add(this, &PlayableTime::ResetSpeed);
}

// Has no effect if an earlier call of `SetTimeScale` had an `order` above 0.
void PlayableTime::ResetSpeed() {
    TimerMgr::Instance().SetTimeScale(1, 0);
}

// ---- The player's own weapons ----

void ChangeLayer(SceneObject& object, const std::string& layer) {
    const int index = Layers::Index(layer);
    if (index < 0) return Log::Error("Layer中不存在,请手动添加LayerName");
    Util::SetLayer(&object, index, true);
}

// Adds a copy of the weapon's model below `parent`, and calls `there` some frames later. Does neither if the
// weapon has no model.
static void LoadModel(const WeaponInfo* weapon, Ref<SceneObject> parent,
                      std::function<void(Ref<SceneObject>)> there) {
    if (!weapon) return;
    AssetKit::ResMgr::Instance().PreloadPrefab<ObjectTree>(
        "Gun/" + weapon->name + "/" + weapon->name, [parent, there = std::move(there)](auto original) {
            if (!original || !parent) return;
            Ref<SceneObject> copy = Instantiate(original, parent);
            Util::SetPosZero(copy);
            there(copy);
        });
}

void SetKatana::OnStarted() {
    Ref<AnimatorObject> scene = Get<AnimatorObject>();
    if (!scene) return;
    LoadModel(
        CultivateSystem::Instance().weaponSystem->currentEquipKnife, object, [scene](Ref<SceneObject> blade) {
            for (const char* track :
                 {"Katana Activation Track", "Katana Animation Track (1)", "Katana Animation Track (2)"})
                if (scene) scene->SetTrackDynamic(track, blade);
        });
}

void TimelineWeaponLoader::OnStarted() {
    const CultivateSystem& owned = CultivateSystem::Instance();
    const WeaponInfo* weapon = owned.weaponSystem->currentWeapon;
    if (const HunterWeaponInfo* rifle = owned.hunterWeaponSystem->currentWeapon; !weapon && rifle)
        weapon = &rifle->weaponInfo;
    LoadModel(weapon, object, [](Ref<SceneObject> gun) {
        gun->transform->SetLocalEulerAngles({180, 90, 0});
        ChangeLayer(*gun, "Default");
    });
}

} // namespace game
