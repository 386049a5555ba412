#include "game/campaign/people/AnimController.h"

#include <utility>

#include "engine/base/Log.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/generated/Tables.h"
#include "game/resources/ResMgr.h"

namespace game {

static std::string ClipNameOf(const std::string& fullName) {
    return fullName.substr(fullName.rfind('.') + 1); // npos + 1 is 0
}

AnimController::AnimController(HumanBase& owner) : owner_(owner) {
    const Ref<HumanView> view = owner.humanView();
    if (!view) return;
    clipPlayer_ = view->object->FirstBelow<ClipPlayer>();
    // Clothes that cover the body need the same clips.
    const Ref<ClipPlayer> clothesPlayer =
        view->BodyPoint ? view->BodyPoint->object->FirstBelow<ClipPlayer>() : nullptr;
    if (clipPlayer_ && clothesPlayer) clothesPlayer->clips = clipPlayer_->clips;
}

// ---- Which clip ----

std::shared_ptr<AnimationClip> AnimController::LoadClip(const std::string& path,
                                                        const std::string& errorDetail) {
    if (auto loadedClip = clipsByPath_.find(path); loadedClip != clipsByPath_.end())
        return loadedClip->second;
    auto clip = AssetKit::ResMgr::Instance().LoadAssets<AnimationClip>(path);
    if (!clip) {
        Log::Error("找不到对应的动画路径 请检查：" + errorDetail);
        return nullptr;
    }
    return clipsByPath_[path] = clip;
}

std::shared_ptr<AnimationClip> AnimController::FindClip(const std::string& fullName) {
    const std::string clipName = ClipNameOf(fullName);
    for (const auto& row : DataMgr::Instance().LevelTables->TbAnimationData.DataList())
        if (row->Animation == clipName)
            return LoadClip(row->AnimationRoute + "#" + clipName, clipName + " 路径:" + row->AnimationRoute);
    Log::Error("找不到对应的动画配置 请检查：" + clipName + " (" + owner_.Label() + ")");
    return nullptr;
}

// ---- Playing a clip ----

AnimController::State AnimController::StartClip(std::shared_ptr<AnimationClip> clip,
                                                const std::string& fullName, float blendTime) {
    playingClipState_ = clipPlayer_->Play(std::move(clip), blendTime);
    playingClipState_->speed = playbackSpeed_;
    playingClipFullName_ = fullName;
    OnAnimBegin.Raise(fullName);
    playingClipState_->OnEnd([self = Ref<AnimController>(this), fullName] {
        if (self) self->OnAnimComplete.Raise(fullName);
    });
    return playingClipState_;
}

AnimController::State AnimController::PlayClip(std::shared_ptr<AnimationClip> clip,
                                               const std::string& fullName, bool mustRestart,
                                               float blendTime) {
    GameDebug::Log(
        FormatText("PlayAnim real -------- type={0} replace={1} time={2}", fullName, mustRestart, blendTime));
    if (!clipPlayer_ || !clip) return nullptr;
    if (playingClipFullName_.empty()) blendTime = 0;
    if (blendTime < 0.1f) return StartClip(std::move(clip), fullName, 0);
    if (fullName == playingClipFullName_ && !mustRestart) return nullptr;
    return StartClip(std::move(clip), fullName, blendTime);
}

AnimController::State AnimController::PlayAnim(const std::string& fullName, bool mustRestart,
                                               float blendTime) {
    const bool keepsPlayingClip = fullName == playingClipFullName_ && !mustRestart && blendTime >= 0.1f;
    return clipPlayer_ && !keepsPlayingClip ? PlayClip(FindClip(fullName), fullName, mustRestart, blendTime)
                                            : nullptr;
}

AnimController::State AnimController::PlayAnim(AIAnimType type, const std::string& clipName, bool mustRestart,
                                               float blendTime, bool ignoreIsPlaying) {
    if (clipName == "None" || (ignoreIsPlaying && IsPlaying(type, clipName))) return nullptr;
    return PlayAnim("Base", type, clipName, mustRestart, blendTime);
}

AnimController::State AnimController::PlayAnim(const std::string& layer, AIAnimType type,
                                               const std::string& clipName, bool mustRestart,
                                               float blendTime) {
    SetSpeedScale(1);
    return PlayAnim(GetAnimName({layer, ToText(type), clipName}), mustRestart, blendTime);
}

AnimController::State AnimController::PlayAnim(std::shared_ptr<AnimationClip> clip, bool mustRestart,
                                               float blendTime) {
    const std::string name = clip ? clip->name : "";
    return PlayClip(std::move(clip), name, mustRestart, blendTime);
}

AnimController::State AnimController::PlayAnimByPath(const std::string& path, bool mustRestart,
                                                     float blendTime) {
    return PlayClip(LoadClip(path, path), path, mustRestart, blendTime);
}

AnimController::State AnimController::PlayAnimNew(AIAnimType type) {
    return PlayAnim(type, type == AIAnimType::Idle ? "SitWoman_Beach02" : "Woman_Run");
}

AnimController::State AnimController::ReplacePlayAnim(const std::string& fullName) {
    std::shared_ptr<AnimationClip> clip = clipPlayer_ ? FindClip(fullName) : nullptr;
    return clip ? StartClip(std::move(clip), fullName, 0.2f) : nullptr;
}

AnimController::State AnimController::ReplacePlayAnim(AIAnimType type, const std::string& clipName) {
    SetSpeedScale(1);
    return ReplacePlayAnim(GetAnimName({"Base", ToText(type), clipName}));
}

float AnimController::PlayAnimPVP(const std::string& clipName) {
    const std::string fullName = GetAnimName({"Base", clipName});
    if (auto clip = clipPlayer_ ? clipPlayer_->Find(clipName) : nullptr)
        StartClip(std::move(clip), fullName, 0);
    return GetLengthByName(fullName);
}

bool AnimController::IsPlaying(AIAnimType type, const std::string& clipName) const {
    return playingClipFullName_ == GetAnimName({"Base", ToText(type), clipName});
}

std::string AnimController::GetAnimName(const std::vector<std::string>& nameParts) {
    std::string name;
    for (const std::string& namePart : nameParts) name += (name.empty() ? "" : ".") + namePart;
    return name;
}

// ---- By state ----

float AnimController::On(const std::string& state, const std::string& clipName, bool mustRestart,
                         float blendTime) {
    const State clipState = PlayAnim(GetAnimName({"Base", state, clipName}), mustRestart, blendTime);
    return clipState ? clipState->Length() : 0;
}

float AnimController::OnIdle(const std::string& clipName, bool mustRestart, float blendTime) {
    owner_.ChangeStation(AIState::Idle);
    return On("Idle", clipName, mustRestart, blendTime);
}

float AnimController::OnMove(const std::string& clipName, float moveSpeed, bool mustRestart,
                             float blendTime) {
    if (owner_.Ctrl()) owner_.Ctrl()->MoveCtrl->SetSpeed(moveSpeed);
    return On("Move", clipName, mustRestart, blendTime);
}

float AnimController::OnHit(const std::string& clipName, bool mustRestart, float blendTime) {
    owner_.ChangeStation(AIState::Hurt);
    return On("Hit", clipName, mustRestart, blendTime);
}

// ---- A hit ----

std::string_view AnimController::HurtAnimOf(std::string_view clipName) {
    static constexpr std::pair<std::string_view, std::string_view> kHitClips[] = {
        {"Drive_Car", "Hit_Drive_Man"},
        {"IdleMan_DrivingSpeedboat_player", "Hit_Drive_Man"},
        {"IdleMan_Jetski", "Hit_Drive_Man"},
        {"IdleMan_SquatGun", "Hit_Squat_Man"},
        {"IdleMan_PistolCrouch", "Hit_Squat_Man"},
        {"IdleMan_SquatAim", "Hit_Squat_Man"},
        {"IdleMan_SquatFire", "Hit_Squat_Man"},
        {"IdleMan_SquatReload", "Hit_Squat_Man"},
        {"Drive_Motorcycle_Man", "Hit_DriveMoto_Man"},
        {"Zuo_Motorcycle_Man", "Hit_ZuoMoto_Man"},
        {"Zuo_Motorcycle_Reloading_Man", "Hit_ZuoMoto_Man"},
        {"Zuo_Motorcycle_Shooting_Man", "Hit_ZuoMotoAttack_Man"},
        {"Zuo_Motorcycle_Aim_Man", "Hit_ZuoMotoAttack_Man"},
        {"Chapter13_boss01_jiatelin_sheji", "Chapter13_boss01_jiatelin_shouji"},
        {"Chapter13_boss01_jiatelin_daiji", "Chapter13_boss01_jiatelin_shouji"},
        {"Zuo_Motorcycle_ShootingLeft_Man", "Hit_ZuoMotoAttackLeft_Man"},
        {"Zuo_Motorcycle_AimLeft_Man", "Hit_ZuoMotoAttackLeft_Man"},
        {"Zuo_Motorcycle_ReloadingLeft_Man", "Hit_ZuoMotoAttackLeft_Man"},
        {"Jetski_Shooting_Man", "Jetski_ShootingHit_Man"},
        {"Skateboarding_Swerve_Man", "Skateboarding_Hurt_Man"},
        {"Skateboarding_Move_Man", "Skateboarding_Hurt_Man"},
    };
    static constexpr std::pair<std::string_view, std::string_view> kHitClipsByPrefix[] = {
        {"Motorcycle", "Motorcycle_ShaTan_ShootingHit_Man"},
        {"RideBicycle", "Hit_RideBicycle_Man"},
        {"ZipLineLoop_Man", "Hit_ZipLineLoop_Man"},
    };
    for (const auto& [playingClip, hitClip] : kHitClips)
        if (clipName == playingClip) return hitClip;
    for (const auto& [prefix, hitClip] : kHitClipsByPrefix)
        if (clipName.starts_with(prefix)) return hitClip;
    return {};
}

void AnimController::OnHurt(HitMaterial hitMaterial) {
    if (owner_.isDead() || owner_.ignoreHurtAnim) return;
    const std::vector<std::string_view> nameParts = Util::Split(playingClipFullName_, '.');
    if (nameParts.size() > 1 && nameParts[1] != "Hit") clipFullNameBeforeHurt_ = playingClipFullName_;
    std::string hitClip(nameParts.size() > 1 ? HurtAnimOf(nameParts[nameParts.size() > 2 ? 2 : 1])
                                             : std::string_view());
    if (hitClip.empty()) hitClip = owner_.GetHurtAnim(hitMaterial);
    if (!hitClip.empty()) ReplacePlayAnim(AIAnimType::Hit, hitClip);
}

void AnimController::ExitHurt() {
    if (!clipFullNameBeforeHurt_.empty()) PlayAnim(clipFullNameBeforeHurt_, true, 0.2f);
}

// ---- The clip player ----

void AnimController::SetSpeed(float playbackSpeed) {
    playbackSpeed_ = playbackSpeed;
    if (playingClipState_) playingClipState_->speed = playbackSpeed;
}
void AnimController::Pause() {
    if (playingClipState_) playingClipState_->speed = 0;
}
void AnimController::Resume() {
    if (playingClipState_) playingClipState_->speed = playbackSpeed_;
}
void AnimController::DisableAnimCtrl() {
    if (clipPlayer_) clipPlayer_->SetEnabled(false);
}
void AnimController::EnableAnimCtrl() {
    if (clipPlayer_) clipPlayer_->SetEnabled(true);
}

std::shared_ptr<AnimationClip> AnimController::GetAnimClip(const std::string& fullName) const {
    return clipPlayer_ ? clipPlayer_->Find(ClipNameOf(fullName)) : nullptr;
}

float AnimController::GetLengthByName(const std::string& fullName) const {
    if (auto clip = GetAnimClip(fullName)) return clip->length;
    Log::Error("找不到对应的动画 请检查：" + fullName);
    return 0;
}

std::vector<std::string> AnimController::GetAllAnimName(AIAnimType type) const {
    std::vector<std::string> names;
    if (clipPlayer_)
        for (const auto& clip : clipPlayer_->clips)
            if (clip->name.starts_with(ToText(type))) names.push_back(clip->name);
    return names;
}

std::string AnimController::GetRandomAnimName(AIAnimType type) const {
    const std::vector<std::string> names = GetAllAnimName(type);
    if (!names.empty()) return Util::Random(names);
    Log::Error("该类型中没有AnimationClip，请检查动画控制器");
    return "";
}

} // namespace game
