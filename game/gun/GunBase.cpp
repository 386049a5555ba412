#include "game/gun/GunBase.h"

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "game/core/Device.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/world/WorldEvents.h"

namespace game {

namespace {

constexpr float kFadeSeconds = 0.1f; // seconds to blend from one clip of the hands to the next
// The scope opens this many seconds before the hands have raised the rifle. It hides the rest of their clip.
constexpr float kEarlyAimSeconds = 0.2f;

// Weak devices use a plain shader. Parts whose names begin with 0 keep the shader that they were made with.
void ApplyShaderForDevice(const std::vector<Ref<Renderer>>& renderers) {
    const bool usesPlainShader = Device::quality() == Quality::Low || Device::quality() == Quality::Medium;
    GameDebug::Log(usesPlainShader ? "Device Quality---- Switch Gun To Diffuse"
                                   : "Device Quality---- Switch Gun To Pbr");
    for (const Ref<Renderer>& each : renderers)
        if (!each->object->name.starts_with("0"))
            for (const std::shared_ptr<Material>& material : each->SharedMaterials())
                if (material) material->SetShader(usesPlainShader ? "Basic/Diffuse" : "Basic/Pbr");
}

} // namespace

GunBase::GunBase(Role& holder, game::WeaponInfo& info, E_GunType type)
    : WeaponInfo(info), GunType(type), roleClipPlayer(holder.viewMode->Get<ClipPlayer>()), role(&holder) {
    CreateView();
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register(this, &GunBase::OnPlayerAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register(this, &GunBase::OnPlayerRemoveBuff);
    maxCount = info.GetMaxArrow();
    OnRestart();
}

GunBase::~GunBase() {
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Unregister(this, &GunBase::OnPlayerAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Unregister(this, &GunBase::OnPlayerRemoveBuff);
    if (gunView) Destroy(gunView->object);
}

// ---- The model ----

// Falls back to the model of the base rifle, which every player owns, if the gun's own is missing.
void GunBase::CreateView() {
    for (const std::string& modelName : {WeaponInfo.name, std::string("rifle_619901_name")}) {
        auto modelTree = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>("Gun/" + modelName +
                                                                                        "/" + modelName);
        if (modelTree) gunView = Instantiate(modelTree, role->gunRoot->object)->Get<GunView>();
        if (gunView) break;
    }
    if (!gunView) throw std::runtime_error("there is no model for the rifle " + WeaponInfo.name);
    Util::SetLayer(gunView->object, Layers::Index("Player"), true);
    gunView->transform->SetLocalEulerAngles(kHoldAngles);
    gunView->LoadPart({{E_GunPart::Clip, 1}, {E_GunPart::Sight, 1}, {E_GunPart::Silencer, 1}});
    if (Ref<SceneObject> joint = role->viewMode->Child("Rig/root/weapon/bolt"))
        gunView->boltJoint = joint->transform;
    renderers_ = gunView->object->AllBelow<Renderer>(true);
    ApplyShaderForDevice(renderers_);
}

void GunBase::ActiveWeapon(bool isVisible) {
    gunView->object->SetActive(isVisible);
}

void GunBase::ActiveRenderer(bool isVisible) {
    for (const auto& each : renderers_)
        if (each) each->SetEnabled(isVisible);
}

std::shared_ptr<ClipState> GunBase::Play(Clip clip) {
    return roleClipPlayer->Play(gunView->firstGunAnim.*clip, kFadeSeconds);
}

void GunBase::PlayThenIdle(Clip clip) {
    Play(clip)->OnEnd([this, self = Ref<GunBase>(this)] {
        if (self) Play(&FirstGunAnim::FP_Idle);
    });
}

void GunBase::PlayPlayerAnim(std::shared_ptr<AnimationClip> clip, std::function<void()> onComplete) {
    if (!clip) return onComplete ? onComplete() : void();
    roleClipPlayer->Play(clip)->OnEnd([this, self = Ref<GunBase>(this), onComplete] {
        if (self) {
            Play(&FirstGunAnim::FP_Idle);
            ActiveRenderer(true);
        }
        if (onComplete) onComplete();
    });
}

// ---- The scope ----

// Reads `sliderFovValue` as a zoom from 0 to 1. The hunt's rifle stores degrees there, but calls this
// function only to zoom out, with a value of 0.
float GunBase::CameraRealFov() const {
    const float narrowestFov = 90 / WeaponInfo.GetTrueZoom();
    return glm::mix(kNormalFov, narrowestFov, glm::clamp(sliderFovValue, 0.f, 1.f));
}

void GunBase::OpenAim() {
    if (!role->AddBuff(BuffID::GunOpenAim)) return;
    role->RemoveBuff(BuffID::GunCloseAim);
    ActiveWeapon(true);
    PlayUISound("kaijing");
    auto openClip = Play(&FirstGunAnim::FP_Open);
    const float clipSeconds = openClip->Length();
    openClip->OnEnd(
        [this, self = Ref<GunBase>(this)] {
            if (!self) return;
            role->RemoveBuff(BuffID::GunOpenAim);
            role->AddBuff(BuffID::GunAim);
            ChangeAimFOV(sliderFovValue, 0.1f);
        },
        clipSeconds > kEarlyAimSeconds ? (clipSeconds - kEarlyAimSeconds) / clipSeconds : 1);
}

} // namespace game
