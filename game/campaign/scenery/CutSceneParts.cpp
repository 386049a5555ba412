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

static bool IsCutScenePlaying() {
    return std::ranges::any_of(World::Current().FindAll<AnimatorObject>(),
                               [](const auto& scene) { return scene->isPlaying && !scene->isDone; });
}

void NodeEvent::OnStarted() {
    EventCenter::GetEvent(ConstKey::Event_NodeAnimator)->Register(this, &NodeEvent::HideObject);
    EventCenter::GetEvent(ConstKey::Event_NodeAnimatorFinish)
        ->Register(this, &NodeEvent::ShowObjectIfNoSceneRuns);
    if (IsCutScenePlaying()) HideObject(""); // created while a scene plays
}
void NodeEvent::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_NodeAnimator)->Unregister(this, &NodeEvent::HideObject);
    EventCenter::GetEvent(ConstKey::Event_NodeAnimatorFinish)
        ->Unregister(this, &NodeEvent::ShowObjectIfNoSceneRuns);
}
void NodeEvent::HideObject(const std::string&) {
    object->SetActive(false);
}
void NodeEvent::ShowObjectIfNoSceneRuns(const std::string&) {
    if (!IsCutScenePlaying()) object->SetActive(true); // stays hidden if the next scene has begun
}

// ---- Speed ----

void PlayableTime::OnCreated() {
    Ref<TimelinePlayer> timelinePlayer = Get<TimelinePlayer>();
    if (!timelinePlayer) return;
    if (timelinePlayer->timeline) maxTime = timelinePlayer->timeline->Length();
    timelinePlayer->onStopped.Add(this, &PlayableTime::ResetGameSpeed);
}

// Has no effect if an earlier call of `SetTimeScale` had an `order` above 0.
void PlayableTime::ResetGameSpeed() {
    TimerMgr::Instance().SetTimeScale(1, 0);
}

// ---- The player's own weapons ----

void ChangeLayer(SceneObject& object, const std::string& layerName) {
    const int layerIndex = Layers::Index(layerName);
    if (layerIndex < 0) return Log::Error("Layer中不存在,请手动添加LayerName");
    Util::SetLayer(&object, layerIndex, true);
}

// Adds a copy of the weapon's model below `parent`, and calls `onLoaded` some frames later. Does neither if
// the weapon has no model.
static void LoadWeaponModel(const WeaponInfo* weapon, Ref<SceneObject> parent,
                            std::function<void(Ref<SceneObject>)> onLoaded) {
    if (!weapon) return;
    AssetKit::ResMgr::Instance().PreloadPrefab<ObjectTree>(
        "Gun/" + weapon->name + "/" + weapon->name, [parent, onLoaded = std::move(onLoaded)](auto modelTree) {
            if (!modelTree || !parent) return;
            Ref<SceneObject> weaponModel = Instantiate(modelTree, parent);
            Util::SetPosZero(weaponModel);
            onLoaded(weaponModel);
        });
}

void SetKatana::OnStarted() {
    Ref<AnimatorObject> scene = Get<AnimatorObject>();
    if (!scene) return;
    LoadWeaponModel(
        CultivateSystem::Instance().weaponSystem->currentEquipKnife, object, [scene](Ref<SceneObject> blade) {
            for (const char* track :
                 {"Katana Activation Track", "Katana Animation Track (1)", "Katana Animation Track (2)"})
                if (scene) scene->SetTrackDynamic(track, blade);
        });
}

void TimelineWeaponLoader::OnStarted() {
    const CultivateSystem& cultivateSystem = CultivateSystem::Instance();
    const WeaponInfo* weapon = cultivateSystem.weaponSystem->currentWeapon;
    if (const HunterWeaponInfo* rifle = cultivateSystem.hunterWeaponSystem->currentWeapon; !weapon && rifle)
        weapon = &rifle->weaponInfo;
    LoadWeaponModel(weapon, object, [](Ref<SceneObject> gun) {
        gun->transform->SetLocalEulerAngles({180, 90, 0});
        ChangeLayer(*gun, "Default");
    });
}

} // namespace game
