// What an effect's template carries, and one play of it:
//
//     if (auto blood = EffectController::Instance().Play(EffectName::PenXue02, animal))
//         blood->SetDispear(true); // it goes back to its pool by itself
//
// Otherwise it stays where it is until somebody gives it back.
#pragma once

#include <functional>
#include <memory>

#include "engine/frame/Routine.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/presentation/effects/EffectName.h"

namespace game {

class EffectPlay;

class EffectAbstract : public engine::Component {
  public:
    EffectName name{}; // which pool it belongs to
    std::shared_ptr<EffectPlay> Play();
    int Plays() const { return plays_; }

    // ---- A run: a play has one, unless it is told otherwise ----
    virtual bool isComplete() const = 0;
    virtual void Restart() = 0;
    virtual void Pause() = 0;
    virtual void Stop() = 0;
    virtual void Simulate(float /*time*/) {} // every frame of a run

    REFLECT(EffectAbstract, Component)

  private:
    int plays_ = 0;
};

// Ends with the activity of its effect, then without completing.
class EffectPlay : public std::enable_shared_from_this<EffectPlay> {
  public:
    explicit EffectPlay(EffectAbstract& played) : effect(&played), number_(played.Plays()) {}

    // To be set in the frame in which it began.
    EffectPlay& OnStart(std::function<void()> call) { return onStart_ = std::move(call), *this; }
    EffectPlay& OnComplete(std::function<void()> call) { return onComplete_ = std::move(call), *this; }
    EffectPlay& SetUpdate(bool realTime) { return ignoreTimeScale_ = realTime, *this; }
    EffectPlay& SetLoops(int loops) { return remainLoops_ = loops, *this; }

    void SetDispear(bool value) { isDispear_ = value; } // after its last run the effect goes back to its pool
    void Recover(); // now; nothing happens once somebody else plays the effect

    const Ref<EffectAbstract> effect;

  private:
    friend class EffectAbstract;
    static Routine Run(std::shared_ptr<EffectPlay> self);

    const int number_;
    std::function<void()> onStart_, onComplete_;
    bool ignoreTimeScale_ = false, isDispear_ = false;
    int remainLoops_ = 1;
};

} // namespace game
