// The base of all effects (`EffectAbstract`), and one play of an effect:
//
//     if (auto blood = EffectController::Instance().Play(EffectName::PenXue02, animal))
//         blood->SetDispear(true); // returns it to its pool when it ends
//
// Without `SetDispear`, the effect stays in the scene until `Recover` is called.
#pragma once

#include <functional>
#include <memory>

#include "engine/frame/Routine.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/presentation/effects/EffectName.h"

namespace game {

class EffectPlay;

class EffectAbstract : public Component {
  public:
    EffectName name{}; // decides the pool
    std::shared_ptr<EffectPlay> Play();
    int PlayCount() const { return playCount_; }

    // ---- One loop; a play has a single loop unless `SetLoops` says otherwise ----
    virtual bool isComplete() const = 0;
    virtual void Restart() = 0;
    virtual void Pause() = 0;
    virtual void Stop() = 0;
    // Called in every frame. `time` is the number of seconds since the current loop began.
    virtual void Simulate(float /*time*/) {}

    REFLECT(EffectAbstract, Component)

  private:
    int playCount_ = 0; // tells an `EffectPlay` whether the effect has been played again since
};

// Ends early, without calling `OnComplete`, if the effect is deactivated.
class EffectPlay : public std::enable_shared_from_this<EffectPlay> {
  public:
    explicit EffectPlay(EffectAbstract& playedEffect)
        : effect(&playedEffect), playCountAtStart_(playedEffect.PlayCount()) {}

    // Call these in the frame in which the play began.
    EffectPlay& OnStart(std::function<void()> callback) { return onStart_ = std::move(callback), *this; }
    EffectPlay& OnComplete(std::function<void()> callback) {
        return onComplete_ = std::move(callback), *this;
    }
    EffectPlay& SetUpdate(bool isRealTime) { return ignoreTimeScale_ = isRealTime, *this; }
    EffectPlay& SetLoops(int loopCount) { return remainLoops_ = loopCount, *this; }

    void SetDispear(bool returnsToPoolAtEnd) { returnsToPoolAtEnd_ = returnsToPoolAtEnd; }
    void Recover(); // returns it to its pool now; does nothing if the effect has been played again since

    const Ref<EffectAbstract> effect;

  private:
    friend class EffectAbstract;
    static Routine RunLoops(std::shared_ptr<EffectPlay> self);

    const int playCountAtStart_;
    std::function<void()> onStart_, onComplete_;
    bool ignoreTimeScale_ = false, returnsToPoolAtEnd_ = false;
    int remainLoops_ = 1;
};

} // namespace game
