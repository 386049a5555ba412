// Runs long work, such as downloads, from a queue: at most 20 routines run at once, the others wait.
#pragma once

#include <any>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/core/GM.h"

namespace game {

enum class CoroutinePriority { High, Queue }; // at the front of the queue, or at its end
enum class CoroutineState { Waiting, Running, Paused, Complete, Break };

class CoroutineModel {
  public:
    using Args = std::vector<std::any>;

    std::function<void()> OnStartCallBack;
    // Not called after `Break`, or if the work has failed.
    std::function<void(CoroutineModel&, const Args&)> OnCompelteCallBack;
    std::function<void(const Args&)> OnRunningCallBack; // called by the work itself
    Args outParams;                                     // results of the work

    CoroutineModel& SetOnStartCallBack(std::function<void()> callback);
    CoroutineModel& SetOnCompleteCallBack(std::function<void(CoroutineModel&, const Args&)> callback);
    CoroutineModel& SetOnRunningCallBack(std::function<void(const Args&)> callback);

    CoroutineState state() const { return state_; }
    CoroutineModel& Pause(); // still counts as one of the 20 running routines
    CoroutineModel& UnPause();
    CoroutineModel& Break(); // stops the routine, or removes it from the queue
    void Dispose();          // like `Break`, but also removes all callbacks

  private:
    friend class CoroutineMgr;
    CoroutineModel(Routine routine, Args args)
        : routine_(std::move(routine)), completionArgs_(std::move(args)) {}
    static void Start(const std::shared_ptr<CoroutineModel>& model);
    static Routine RunToCompletion(std::shared_ptr<CoroutineModel> model);
    bool DetectEnd();

    Routine routine_;
    Args completionArgs_;
    RoutineHandle handle_;
    CoroutineState state_ = CoroutineState::Waiting;
};

class CoroutineMgr : public GameSystemManager {
  public:
    AsyncProcess Init(AsyncProcess process) override;
    void Dispose() override; // stops all routines
    // Adds a routine to the queue. It starts in a later frame. The completion callback gets `args`.
    std::shared_ptr<CoroutineModel> CreatCoroutine(Routine routine, CoroutinePriority priority,
                                                   CoroutineModel::Args args = {});

  private:
    static constexpr size_t kMaxRunningRoutines = 20;
    void Update();

    std::deque<std::shared_ptr<CoroutineModel>> waitingRoutines_;
    std::vector<std::shared_ptr<CoroutineModel>> runningRoutines_;
};

// Routines that only wait.
class IEnumeratorCreator {
  public:
    static Routine WaitUntil(std::function<bool()> condition);
    static Routine WaitTime(float delay, bool ignoreTimeScale);
};

} // namespace game
