// Plays a person's animation clips. A full name consists of layer, state and clip: "Base.Move.Walk".
//
//     ctrl.AnimCtrl->OnMove("Walk", 1.4f);
//     co_await Seconds(ctrl.AnimCtrl->On("Interact", "AIEventSayHello"));
//
// The table `TbAnimationData` says which file a clip is in. A full name without a row there plays nothing.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Event.h"
#include "game/core/Common.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class HumanBase;

REFLECT_ENUM(AIAnimType, Bron, Idle, Patral, Flee, Attack, Reload, Move, Die, Hit, Scare, Scream, Check,
             CancelCheck, Alert, Aiming, Hide, Interact, Special)

class AnimController : public Object {
  public:
    explicit AnimController(HumanBase& owner);

    using State = std::shared_ptr<ClipState>; // null: no clip was started
    // With the full name. `OnAnimComplete` isn't raised for a clip that was replaced.
    Event<const std::string&> OnAnimBegin, OnAnimComplete;
    const std::string& IsPlayingAnimFullName() const { return playingClipFullName_; }
    const State& currentPlayingState() const { return playingClipState_; }

    // A clip that is already playing only starts over with `mustRestart`, or without a blend. The first clip
    // never blends. `ignoreIsPlaying` makes the call do nothing if the clip is already playing.
    State PlayAnim(const std::string& fullName, bool mustRestart = false, float blendTime = 0.2f);
    State PlayAnim(AIAnimType type, const std::string& clipName, bool mustRestart = false,
                   float blendTime = 0.2f, bool ignoreIsPlaying = false);
    State PlayAnim(const std::string& layer, AIAnimType type, const std::string& clipName, bool mustRestart,
                   float blendTime);
    State PlayAnim(std::shared_ptr<AnimationClip> clip, bool mustRestart = false, float blendTime = 0.2f);
    State PlayAnimByPath(const std::string& path, bool mustRestart = false, float blendTime = 0.2f);
    State PlayAnimNew(AIAnimType type);                 // for women: sitting for `Idle`, else running
    State ReplacePlayAnim(const std::string& fullName); // also if it is already playing
    State ReplacePlayAnim(AIAnimType type, const std::string& clipName);
    float PlayAnimPVP(const std::string& clipName); // returns the length of the clip
    bool IsPlaying(AIAnimType type, const std::string& clipName) const;
    static std::string GetAnimName(const std::vector<std::string>& nameParts);

    // ---- By state; these return the clip's length in seconds, or 0 if no clip was started ----
    float OnIdle(const std::string& clipName, bool mustRestart = false, float blendTime = 0.2f);
    float OnMove(const std::string& clipName, float moveSpeed, bool mustRestart = false,
                 float blendTime = 0.2f);
    float OnHit(const std::string& clipName, bool mustRestart = true, float blendTime = 0.1f);
    // `state` is Die, Attack, Scare, Scream, Check, CancleCheck, Alert, Aiming, Reload, Hide, Evacuate,
    // Vigilance, Detonate, Special, Fight or Interact.
    float On(const std::string& state, const std::string& clipName, bool mustRestart = false,
             float blendTime = 0.2f);

    // ---- A hit ----
    // Plays the clip of `HurtAnimOf`, or else of the person's `GetHurtAnim`.
    void OnHurt(HitMaterial hitMaterial);
    void ExitHurt(); // returns to the clip before the hit
    // Returns the clip for a hit while `clipName` plays, or an empty name if there is no special one.
    static std::string_view HurtAnimOf(std::string_view clipName);

    // ---- The clip player ----
    void SetSpeedScale(float scale) { SetSpeed(scale); }
    void SetSpeed(float playbackSpeed);
    void Pause();
    void Resume();
    void DisableAnimCtrl();
    void EnableAnimCtrl();
    // Returns a clip of the person's model, or null.
    std::shared_ptr<AnimationClip> GetAnimClip(const std::string& fullName) const;
    float GetLengthByName(const std::string& fullName) const;
    float GetCurrentAnimLength() const { return playingClipState_ ? playingClipState_->Length() : 0; }
    std::vector<std::string> GetAllAnimName(AIAnimType type) const;
    std::string GetRandomAnimName(AIAnimType type) const;

    // ---- Layers: the models only have one, with full weight ----
    Ref<ClipPlayer> GetRuningAC() const { return clipPlayer_; }
    static std::string GetLayerName(int index) { return index == 0 ? "Base" : ""; }
    static int GetLayerIndex(const std::string& name) { return name == "Base" ? 0 : -1; }
    static float GetLayerWeight(int index) { return index == 0 ? 1.0f : 0; }
    static void SetLayerWeight(int /*index*/, float /*weight*/) {}

  private:
    std::shared_ptr<AnimationClip> LoadClip(const std::string& path, const std::string& errorDetail);
    std::shared_ptr<AnimationClip> FindClip(const std::string& fullName);
    State StartClip(std::shared_ptr<AnimationClip> clip, const std::string& fullName, float blendTime);
    State PlayClip(std::shared_ptr<AnimationClip> clip, const std::string& fullName, bool mustRestart,
                   float blendTime);

    HumanBase& owner_;
    Ref<ClipPlayer> clipPlayer_;
    std::string playingClipFullName_, clipFullNameBeforeHurt_;
    State playingClipState_;
    float playbackSpeed_ = 1;
    std::map<std::string, std::shared_ptr<AnimationClip>> clipsByPath_;
};

} // namespace game
