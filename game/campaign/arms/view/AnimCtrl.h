// Plays the states of an animator, one of each `RoleAnimType` at a time. A file says how long each state
// lasts.
//
//     if (auto play = body.Play(RoleAnimType::Reload))
//         play->SetBlendTime(0.1f).SetPlayTime(2).OnComplete([] { … });
//
// The calls must follow in the same frame, because the state begins at the end of it.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/animation/StateMachine.h"
#include "engine/frame/Routine.h"
#include "game/campaign/arms/view/AnimStates.h"
#include "game/core/Common.h"
#include "game/player/weapons/WeaponProperty.h"

namespace game {

class AnimCtrlBase;
class AnimModel;

class AnimPlay { // one playback of a state
  public:
    AnimPlay(AnimCtrlBase& ctrl, const AnimStateBase& state);

    std::shared_ptr<AnimPlay> BoundPlay; // the weapon's playback, to which most calls below also apply
    bool Disposed = false;               // the state is over, and calls have no effect

    AnimPlay& SetBlendTime(float clipFraction); // duration of the fade, relative to the current clip's
    AnimPlay& SetPlayTime(float seconds);
    // Does nothing if the latest `SetPlayTime` on this body was for another playback, even one that is over.
    AnimPlay& SetSpeed(float speed);
    AnimPlay& ResetSpeed();
    AnimPlay& SetTimeScale(bool isTimeScaled);
    AnimPlay& SetForcePlay(bool force); // skips the fade; `BlendTime` is then where in the clip to start
    template <class... Handler>         // see `Event::Add`
    AnimPlay& OnStart(Handler... handler) {
        onStartPlay.Add(std::move(handler)...);
        return *this;
    }
    template <class... Handler>
    AnimPlay& OnComplete(Handler... handler) {
        onEndPlay.Add(std::move(handler)...);
        return *this;
    }
    AnimPlay& SetBool(const std::string& parameter, bool value);
    AnimPlay& SetInteger(const std::string& parameter, int value);
    AnimPlay& SetFloat(const std::string& parameter, float value);
    void Dispose();

    float BlendTime = 0;
    double PlayTime = 0; // seconds
    bool ForcePlay = false;

  private:
    friend class AnimModel;
    AnimCtrlBase* Ctrl() const { return Disposed ? nullptr : ctrl_.Get(); } // null once the state is over
    template <class F>
    AnimPlay& ForEachBound(const F& action) { // this playback, and those bound to it
        for (AnimPlay* each = this; each; each = each->BoundPlay.get()) action(*each);
        return *this;
    }

    const Ref<AnimCtrlBase> ctrl_;
    Event<> onStartPlay, onEndPlay;
    double secondsWithFade_ = 0; // seconds that the state lasts, with the fade
    int speedPriority_ = 0;      // for `AnimCtrlBase::SetSpeed`
};

class AnimModel : public Object { // the states of one `RoleAnimType`
  public:
    AnimModel(AnimCtrlBase& ctrl, AnimStateMachineInfo machine) : ctrl_(ctrl), machine_(std::move(machine)) {}
    ~AnimModel() override { playRoutine_.Stop(); }

    bool IsPlaying = false;
    std::string IsPlayingFullName;
    std::shared_ptr<AnimPlay> Play1; // playing, or about to

    const AnimStateBase* GetStateInfo(const std::string& fullName) { return machine_.GetStateInfo(fullName); }
    std::shared_ptr<AnimPlay> Play(const AnimStateBase& state);
    void Stop();

  private:
    Routine PlayState(std::string fullName);

    AnimCtrlBase& ctrl_;
    AnimStateMachineInfo machine_;
    RoutineHandle playRoutine_;
};

class AnimCtrlBase : public Object { // one animated body, such as the hands
  public:
    explicit AnimCtrlBase(Ref<StateMachine> bodyAnimator) : animator(bodyAnimator) {}

    const Ref<StateMachine> animator;
    virtual void InitAnimsData(WeaponType type) = 0; // reads the file with its states
    bool IsReady = false;                            // the file has been read

    // Returns the running playback if this state is playing already; `force` restarts it instead. Returns
    // null if there is no such state.
    virtual std::shared_ptr<AnimPlay> Play(RoleAnimType type, const std::string& subType = {},
                                           bool force = false);
    Event<RoleAnimType> onPlay;

    // Does nothing if a call with a higher key has set the speed. A key of -1 always works.
    void SetSpeed(int speedKey, float speed);
    int CurrentSetSpeedKey = 0;
    void SetTimeScale(bool isTimeScaled) { animator->SetRealTime(!isTimeScaled); }

  protected:
    bool ReadStates(const std::string& path); // false when there is no such file
    void SetStates(AnimStateSets states);
    static std::string StateName(RoleAnimType type, const std::string& subType);

  private:
    std::map<RoleAnimType, std::unique_ptr<AnimModel>> statesByType_; // the states of each type
};

} // namespace game
