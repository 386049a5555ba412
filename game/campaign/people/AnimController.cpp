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

static std::string LastPart(const std::string& fullName) {
    return fullName.substr(fullName.rfind('.') + 1); // npos + 1 is 0
}

AnimController::AnimController(HumanBase& owner) : owner_(owner) {
    const Ref<HumanView> view = owner.humanView();
    if (!view) return;
    player_ = view->object->FirstBelow<ClipPlayer>();
    // Clothes that cover the body need the same clips.
    const Ref<ClipPlayer> worn =
        view->BodyPoint ? view->BodyPoint->object->FirstBelow<ClipPlayer>() : nullptr;
    if (player_ && worn) worn->clips = player_->clips;
}

// ---- Which clip ----

std::shared_ptr<AnimationClip> AnimController::Load(const std::string& path, const std::string& complaint) {
    if (auto known = loaded_.find(path); known != loaded_.end()) return known->second;
    auto clip = AssetKit::ResMgr::Instance().LoadAssets<AnimationClip>(path);
    if (!clip) {
        Log::Error("找不到对应的动画路径 请检查：" + complaint);
        return nullptr;
    }
    return loaded_[path] = clip;
}

std::shared_ptr<AnimationClip> AnimController::Find(const std::string& fullName) {
    const std::string name = LastPart(fullName);
    for (const auto& row : DataMgr::Instance().LevelTables->TbAnimationData.DataList())
        if (row->Animation == name)
            return Load(row->AnimationRoute + "#" + name, name + " 路径:" + row->AnimationRoute);
    Log::Error("找不到对应的动画配置 请检查：" + name + " (" + owner_.Label() + ")");
    return nullptr;
}

// ---- Playing a clip ----

AnimController::State AnimController::Begin(std::shared_ptr<AnimationClip> clip, const std::string& name,
                                            float blendTime) {
    state_ = player_->Play(std::move(clip), blendTime);
    state_->speed = speed_;
    playing_ = name;
    OnAnimBegin.Raise(name);
    state_->OnEnd([self = Ref<AnimController>(this), name] {
        if (self) self->OnAnimComplete.Raise(name);
    });
    return state_;
}

AnimController::State AnimController::PlayClip(std::shared_ptr<AnimationClip> clip, const std::string& name,
                                               bool replace, float blendTime) {
    GameDebug::Log(
        FormatText("PlayAnim real -------- type={0} replace={1} time={2}", name, replace, blendTime));
    if (!player_ || !clip) return nullptr;
    if (playing_.empty()) blendTime = 0;
    if (blendTime < 0.1f) return Begin(std::move(clip), name, 0);
    if (name == playing_ && !replace) return nullptr;
    return Begin(std::move(clip), name, blendTime);
}

AnimController::State AnimController::PlayAnim(const std::string& fullName, bool replace, float blendTime) {
    const bool goesOn = fullName == playing_ && !replace && blendTime >= 0.1f;
    return player_ && !goesOn ? PlayClip(Find(fullName), fullName, replace, blendTime) : nullptr;
}

AnimController::State AnimController::PlayAnim(AIAnimType type, const std::string& clip, bool replace,
                                               float blendTime, bool ignoreIsPlaying) {
    if (clip == "None" || (ignoreIsPlaying && IsPlaying(type, clip))) return nullptr;
    return PlayAnim("Base", type, clip, replace, blendTime);
}

AnimController::State AnimController::PlayAnim(const std::string& layer, AIAnimType type,
                                               const std::string& clip, bool replace, float blendTime) {
    SetSpeedScale(1);
    return PlayAnim(GetAnimName({layer, ToText(type), clip}), replace, blendTime);
}

AnimController::State AnimController::PlayAnim(std::shared_ptr<AnimationClip> clip, bool replace,
                                               float blendTime) {
    const std::string name = clip ? clip->name : "";
    return PlayClip(std::move(clip), name, replace, blendTime);
}

AnimController::State AnimController::PlayAnimByPath(const std::string& path, bool replace, float blendTime) {
    return PlayClip(Load(path, path), path, replace, blendTime);
}

AnimController::State AnimController::PlayAnimNew(AIAnimType type) {
    return PlayAnim(type, type == AIAnimType::Idle ? "SitWoman_Beach02" : "Woman_Run");
}

AnimController::State AnimController::ReplacePlayAnim(const std::string& fullName) {
    std::shared_ptr<AnimationClip> clip = player_ ? Find(fullName) : nullptr;
    return clip ? Begin(std::move(clip), fullName, 0.2f) : nullptr;
}

AnimController::State AnimController::ReplacePlayAnim(AIAnimType type, const std::string& clip) {
    SetSpeedScale(1);
    return ReplacePlayAnim(GetAnimName({"Base", ToText(type), clip}));
}

float AnimController::PlayAnimPVP(const std::string& clip) {
    const std::string name = GetAnimName({"Base", clip});
    if (auto state = player_ ? player_->Find(clip) : nullptr) Begin(std::move(state), name, 0);
    return GetLengthByName(name);
}

bool AnimController::IsPlaying(AIAnimType type, const std::string& clip) const {
    return playing_ == GetAnimName({"Base", ToText(type), clip});
}

std::string AnimController::GetAnimName(const std::vector<std::string>& parts) {
    std::string name;
    for (const std::string& part : parts) name += (name.empty() ? "" : ".") + part;
    return name;
}

// ---- By state ----

float AnimController::On(const std::string& state, const std::string& clip, bool replace, float blendTime) {
    const State begun = PlayAnim(GetAnimName({"Base", state, clip}), replace, blendTime);
    return begun ? begun->Length() : 0;
}

float AnimController::OnIdle(const std::string& clip, bool replace, float blendTime) {
    owner_.ChangeStation(AIState::Idle);
    return On("Idle", clip, replace, blendTime);
}

float AnimController::OnMove(const std::string& clip, float speed, bool replace, float blendTime) {
    if (owner_.Ctrl()) owner_.Ctrl()->MoveCtrl->SetSpeed(speed);
    return On("Move", clip, replace, blendTime);
}

float AnimController::OnHit(const std::string& clip, bool replace, float blendTime) {
    owner_.ChangeStation(AIState::Hurt);
    return On("Hit", clip, replace, blendTime);
}

// ---- A hit ----

std::string_view AnimController::HurtAnimOf(std::string_view clip) {
    static constexpr std::pair<std::string_view, std::string_view> kExact[] = {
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
    static constexpr std::pair<std::string_view, std::string_view> kBeginnings[] = {
        {"Motorcycle", "Motorcycle_ShaTan_ShootingHit_Man"},
        {"RideBicycle", "Hit_RideBicycle_Man"},
        {"ZipLineLoop_Man", "Hit_ZipLineLoop_Man"},
    };
    for (const auto& [doing, hit] : kExact)
        if (clip == doing) return hit;
    for (const auto& [beginning, hit] : kBeginnings)
        if (clip.starts_with(beginning)) return hit;
    return {};
}

void AnimController::OnHurt(HitMaterial part) {
    if (owner_.isDead() || owner_.ignoreHurtAnim) return;
    const std::vector<std::string_view> parts = Util::Split(playing_, '.');
    if (parts.size() > 1 && parts[1] != "Hit") beforeHurt_ = playing_;
    std::string hit(parts.size() > 1 ? HurtAnimOf(parts[parts.size() > 2 ? 2 : 1]) : std::string_view());
    if (hit.empty()) hit = owner_.GetHurtAnim(part);
    if (!hit.empty()) ReplacePlayAnim(AIAnimType::Hit, hit);
}

void AnimController::ExitHurt() {
    if (!beforeHurt_.empty()) PlayAnim(beforeHurt_, true, 0.2f);
}

// ---- The clip player ----

void AnimController::SetSpeed(float speed) {
    speed_ = speed;
    if (state_) state_->speed = speed;
}
void AnimController::Pause() {
    if (state_) state_->speed = 0;
}
void AnimController::Resume() {
    if (state_) state_->speed = speed_;
}
void AnimController::DisableAnimCtrl() {
    if (player_) player_->SetEnabled(false);
}
void AnimController::EnableAnimCtrl() {
    if (player_) player_->SetEnabled(true);
}

std::shared_ptr<AnimationClip> AnimController::GetAnimClip(const std::string& fullName) const {
    return player_ ? player_->Find(LastPart(fullName)) : nullptr;
}

float AnimController::GetLengthByName(const std::string& fullName) const {
    if (auto clip = GetAnimClip(fullName)) return clip->length;
    Log::Error("找不到对应的动画 请检查：" + fullName);
    return 0;
}

std::vector<std::string> AnimController::GetAllAnimName(AIAnimType type) const {
    std::vector<std::string> names;
    if (player_)
        for (const auto& clip : player_->clips)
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
