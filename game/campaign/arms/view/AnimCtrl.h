// Plays the states of an animator by what somebody does: one of each kind at a time, held as long as its file
// says, with a word at the end.
//
//     if (auto play = body.Play(RoleAnimType::Reload))
//         play->SetBlendTime(0.1f).SetPlayTime(2).OnComplete([] { … });
//
// All of that holds for the frame in which it was asked: the state begins at its end.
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

class AnimPlay {
  public:
    AnimPlay(AnimCtrlBase& ctrl, const AnimStateBase& state);

    std::shared_ptr<AnimPlay> BoundPlay; // of what he holds: most calls reach it, too
    bool Disposed = false;               // it is over, and nothing here has any effect

    AnimPlay& SetBlendTime(float share); // of the clip that runs; that long it fades in
    AnimPlay& SetPlayTime(float seconds);
    AnimPlay& SetSpeed(float speed); // unless a later one has set its time
    AnimPlay& ResetSpeed();
    AnimPlay& SetTimeScale(bool followsTheGame);
    AnimPlay& SetForcePlay(bool force); // jumps into the state, at the share given as blend time
    template <class... Handler>         // as `Event::Add` takes them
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
    AnimCtrlBase* Ctrl() const { return Disposed ? nullptr : ctrl_.Get(); } // none once it is over
    template <class F>
    AnimPlay& Each(const F& call) { // of the chain
        for (AnimPlay* each = this; each; each = each->BoundPlay.get()) call(*each);
        return *this;
    }

    const Ref<AnimCtrlBase> ctrl_;
    engine::Event<> onStartPlay, onEndPlay;
    double totalTimeAfterBlend_ = 0;
    int setSpeedKey_ = 0;
};

class AnimModel : public engine::Object { // all states of one kind
  public:
    AnimModel(AnimCtrlBase& ctrl, AnimStateMachineInfo machine) : ctrl_(ctrl), machine_(std::move(machine)) {}
    ~AnimModel() override { running_.Stop(); }

    bool IsPlaying = false;
    std::string IsPlayingFullName;
    std::shared_ptr<AnimPlay> Play1; // the one that runs, or is about to

    const AnimStateBase* GetStateInfo(const std::string& fullName) { return machine_.GetStateInfo(fullName); }
    std::shared_ptr<AnimPlay> Play(const AnimStateBase& state);
    void Stop();

  private:
    engine::Routine PlayState(std::string fullName);

    AnimCtrlBase& ctrl_;
    AnimStateMachineInfo machine_;
    engine::RoutineHandle running_;
};

class AnimCtrlBase : public engine::Object { // one animated body
  public:
    explicit AnimCtrlBase(Ref<engine::StateMachine> body) : animator(body) {}

    const Ref<engine::StateMachine> animator;
    virtual void InitAnimsData(WeaponType type) = 0; // reads its file
    bool IsReady = false;                            // it has been read

    // A state that runs goes on, with the play that began it; `force` ends it first. None without such a
    // state.
    virtual std::shared_ptr<AnimPlay> Play(RoleAnimType type, const std::string& subType = {},
                                           bool force = false);
    engine::Event<RoleAnimType> onPlay;

    // The greatest key so far rules the speed; -1 always may.
    void SetSpeed(int key, float speed);
    int CurrentSetSpeedKey = 0;
    void SetTimeScale(bool followsTheGame) { animator->SetRealTime(!followsTheGame); }

  protected:
    bool ReadStates(const std::string& path); // false when there is no such file
    void Use(AnimStateSets states);
    static std::string NameOf(RoleAnimType type, const std::string& subType);

  private:
    std::map<RoleAnimType, std::unique_ptr<AnimModel>> machineSets_;
};

} // namespace game
