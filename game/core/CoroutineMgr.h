// Long work in a queue, such as downloads: at most 20 routines run at once, the others wait for a place.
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
    // Not after `Break`, nor when the work failed.
    std::function<void(CoroutineModel&, const Args&)> OnCompelteCallBack;
    std::function<void(const Args&)> OnRunningCallBack; // for the work itself to call
    Args outParams;                                     // what the work leaves for its callers

    CoroutineModel& SetOnStartCallBack(std::function<void()> callback);
    CoroutineModel& SetOnCompleteCallBack(std::function<void(CoroutineModel&, const Args&)> callback);
    CoroutineModel& SetOnRunningCallBack(std::function<void(const Args&)> callback);

    CoroutineState state() const { return state_; }
    CoroutineModel& Pause(); // it keeps its place
    CoroutineModel& UnPause();
    CoroutineModel& Break(); // also one that still waits
    void Dispose();          // the same, and nobody is called any more

  private:
    friend class CoroutineMgr;
    CoroutineModel(Routine body, Args args) : body_(std::move(body)), inParams_(std::move(args)) {}
    static void Start(const std::shared_ptr<CoroutineModel>& model);
    static Routine Run(std::shared_ptr<CoroutineModel> model);
    bool HasEnded();

    Routine body_;
    Args inParams_;
    RoutineHandle running_;
    CoroutineState state_ = CoroutineState::Waiting;
};

class CoroutineMgr : public GameSystemManager {
  public:
    AsyncProcess Init(AsyncProcess process) override;
    void Dispose() override; // breaks everything off
    // It begins in a later frame. The arguments come back to the completion callback.
    std::shared_ptr<CoroutineModel> CreatCoroutine(Routine body, CoroutinePriority priority,
                                                   CoroutineModel::Args args = {});

  private:
    static constexpr size_t kMaxCount = 20;
    void Update();

    std::deque<std::shared_ptr<CoroutineModel>> waiting_;
    std::vector<std::shared_ptr<CoroutineModel>> running_;
};

// Routines that only wait.
class IEnumeratorCreator {
  public:
    static Routine WaitUntil(std::function<bool()> condition);
    static Routine WaitTime(float delay, bool ignoreTimeScale);
};

} // namespace game
